#include "practice/world/sounds/wav_file.h"

Bytes WavFile(const WavFormat& format, ByteView samples)
{
    constexpr uint32_t riff = 0x46464952, wave = 0x45564157, fmt = 0x20746D66, data = 0x61746164;
    const auto size = uint32_t(samples.size());
    const auto frame_size = uint16_t(format.Bits / 8 * format.Channels);
    ByteWriter file;
    file.U32(riff).U32(36 + size).U32(wave);
    file.U32(fmt).U32(16).U16(1).U16(format.Channels).U32(format.Rate);
    file.U32(format.Rate * frame_size).U16(frame_size).U16(format.Bits);
    file.U32(data).U32(size).Raw(samples);
    return file.Written();
}
