#pragma once

// Copies a run of bits between byte arrays. Bits count from the highest of the first byte. Those
// around the run keep their values.

// From the start of the source to an offset in the destination.
void PackBitArray(const unsigned char* source, unsigned char* destination, int offset, int count);

// From an offset in the source to the start of the destination.
void UnpackBitArray(const unsigned char* source, unsigned char* destination, int offset, int count);
