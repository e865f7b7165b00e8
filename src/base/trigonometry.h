#pragma once

#include <cstdint>

// Sine and cosine in whole numbers. A full turn is 65536, and any angle counts modulo one turn; the
// result 32767 stands for 1.
int16_t WORDSin(int angle);
int16_t WORDCos(int angle);
