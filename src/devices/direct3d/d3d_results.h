#pragma once

#include "base/fail.h"
#include "devices/direct_draw/direct3d_objects.h"

#include <string>
#include <utility>

// How the Direct3D device ends the program when a call has failed.

constexpr int LowHalf(HRESULT result)
{
    return result & 0xFFFF;
}

// Drivers differ in the upper half.
constexpr bool IsLike(HRESULT result, HRESULT failure)
{
    return result < 0 && LowHalf(result) == LowHalf(failure);
}

constexpr bool IsOutOfMemory(HRESULT result)
{
    return result == DDERR_OUTOFVIDEOMEMORY || result == E_OUTOFMEMORY;
}

inline void MustSucceed(HRESULT result, const char* message)
{
    if (result < 0)
        Fail("%s", message);
}

// The result follows the message.
inline void CheckResult(HRESULT result, const std::string& message)
{
    if (result < 0)
        Fail("%s %x %d", message.c_str(), result, LowHalf(result));
}

inline void CheckCall(HRESULT result, const char* call)
{
    if (result < 0)
        Fail("D3D failure in %s (%d) (%x)", call, result, result);
}

// Makes a call. The message of its failure quotes it as it is written here, spaces and all.
#define D3D_CALL(object, call) CheckCall((object)->call, #call)

template <class Object>
HRESULT ReleaseAndClear(Object*& object)
{
    return object ? std::exchange(object, nullptr)->Release() : DD_OK;
}
