#include "base/memory.h"

#include "base/fail.h"

#include <algorithm>
#include <cstdlib>
#include <new>

namespace {

// More than any file or packet holds: such a size is a damaged length.
constexpr size_t largest_block = 0x7FFFFFFF;

} // namespace

void MemInit()
{
    std::set_new_handler([] { Fail("Out of memory"); });
}

void* ZTSAlloc(size_t size)
{
    return size > largest_block ? nullptr : std::malloc(std::max<size_t>(size, 1));
}

void* MustAlloc(size_t size)
{
    void* block = ZTSAlloc(size);
    if (!block)
        Fail("Failed to allocate %zu bytes\n", size);
    return block;
}

void ZTSFree(void* block)
{
    std::free(block);
}

uint32_t ChecksumMemory(std::span<const unsigned char> bytes)
{
    uint32_t sum = 0x6D2B83F1;
    for (const unsigned char byte : bytes)
        sum = sum * 2 + byte;
    return sum;
}
