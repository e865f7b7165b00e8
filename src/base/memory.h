#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

// Raw blocks, for the few places that hand memory on as it is. Everything else uses `new` and
// containers, which end the program the same way when memory runs out. Any thread may call.

// Start step: makes every way of running out of memory end the program with a message.
void MemInit();

void* MustAlloc(size_t size); // never null: running out ends the program
void* ZTSAlloc(size_t size);  // null when there is no memory
void ZTSFree(void* block);

// The sum over a game state by which client and servers see that they agree.
uint32_t ChecksumMemory(std::span<const unsigned char> bytes);
