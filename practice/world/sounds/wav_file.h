#pragma once

#include "base/bytes.h"

// A sound file from samples as the format has them: of 8 bits without a sign, or of 16 with one;
// side by side for two channels.
struct WavFormat {
    uint16_t Bits = 16;
    uint16_t Channels = 1;
    uint32_t Rate = 22'050;
};
Bytes WavFile(const WavFormat& format, ByteView samples);
