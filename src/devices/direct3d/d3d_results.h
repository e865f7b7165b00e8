#pragma once

#include "base/process.h"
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

// A call that sets a state, with its own text: D3D_STATE(Render, D3DRENDERSTATE_ZENABLE, 1).
struct StateCall {
    HRESULT (*Set)(IDirect3DDevice2& device, uint32_t value);
    uint32_t Value;
    const char* Text;

    void MakeOn(IDirect3DDevice2* device) const { CheckCall(Set(*device, Value), Text); }
};

#define D3D_STATE(kind, state, value)                                                              \
    StateCall                                                                                      \
    {                                                                                              \
        [](IDirect3DDevice2& d3d, uint32_t to) { return d3d.Set##kind##State(state, to); },        \
            uint32_t(value), "Set" #kind "State(" #state "," #value ")"                            \
    }

template <class Object>
HRESULT ReleaseAndClear(Object*& object)
{
    return object ? std::exchange(object, nullptr)->Release() : DD_OK;
}
