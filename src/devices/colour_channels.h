#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

// From the floats that callers give to the bytes of a board's colours. A float that no integer
// holds counts as 0.

inline uint32_t LowBitsOf(float whole)
{
    return std::abs(whole) < 0x1p31f ? uint32_t(int32_t(whole)) : 0;
}

// Without its fraction; the low 8 bits count.
inline uint32_t TruncatedChannel(float value)
{
    return LowBitsOf(value) & 255;
}

// The nearest whole number, the even one of two; the low 9 bits count, and above 255 give 255.
inline uint32_t RoundedChannel(float value)
{
    return std::min(LowBitsOf(std::nearbyint(value)) & 511, 255u);
}

constexpr uint32_t JoinChannels(uint32_t alpha, uint32_t red, uint32_t green, uint32_t blue)
{
    return alpha << 24 | red << 16 | green << 8 | blue;
}

inline uint32_t TruncatedColour(uint32_t alpha, float red, float green, float blue)
{
    return JoinChannels(
        alpha, TruncatedChannel(red), TruncatedChannel(green), TruncatedChannel(blue));
}
