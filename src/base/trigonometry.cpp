#include "base/trigonometry.h"

#include <array>
#include <cmath>
#include <numbers>

int16_t WORDSin(int angle)
{
    // One turn in 256 steps, each cut towards zero. What lies between two steps rounds down.
    static const auto table = [] {
        std::array<int16_t, 257> sines;
        for (int i = 0; i <= 256; ++i)
            sines[i] = static_cast<int16_t>(32767 * std::sin(i * std::numbers::pi / 128));
        return sines;
    }();
    const int step = (angle >> 8) & 255;
    const int between = angle & 255;
    return table[step] + ((between * (table[step + 1] - table[step])) >> 8);
}

int16_t WORDCos(int angle)
{
    return WORDSin((angle & 0xFFFF) + 0x4000);
}
