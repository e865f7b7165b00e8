#include "base/bit_arrays.h"

namespace {

void CopyBits(const unsigned char* source, int from, unsigned char* destination, int to, int count)
{
    for (const int end = from + count; from < end; ++from, ++to) {
        const int mask = 0x80 >> (to & 7);
        if (source[from >> 3] & (0x80 >> (from & 7)))
            destination[to >> 3] |= mask;
        else
            destination[to >> 3] &= ~mask;
    }
}

} // namespace

void PackBitArray(const unsigned char* source, unsigned char* destination, int offset, int count)
{
    CopyBits(source, 0, destination, offset, count);
}

void UnpackBitArray(const unsigned char* source, unsigned char* destination, int offset, int count)
{
    CopyBits(source, offset, destination, 0, count);
}
