#pragma once

#include <cstdint>
#include <span>

// The program's one random generator. Any thread may draw. The same seed always gives the same
// numbers, and data files are scrambled with them. Secrets come from platform::RandomBytes.

// Starts the sequence that belongs to the seed. Until the first call it is that of 0x1234567.
void Randomize(uint32_t seed);

// Each of these draws one number.
int RangeRand(int n);                 // 0 to n - 1
int RangeRand(int lo, int hi);        // lo to hi
float FRand1();                       // -1 to 1
float FRangeRand(float lo, float hi); // lo to hi

// Draws one number for each byte.
void TrueRand(std::span<unsigned char> bytes);

// The bytes that TrueRand gives after Randomize(seed). The program's own sequence stays as it is.
void SeededRand(uint32_t seed, std::span<unsigned char> bytes);
