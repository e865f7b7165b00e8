#pragma once

#include "base/bytes.h"
#include "base/hash_collections.h"
#include "base/result.h"
#include "cards/attribute_lists.h"

#include <string>

// The texts that many cards and packets share. Files and packets name them by their numbers, which
// client and servers must count the same way: by buckets, in each bucket in the order of the file.
// Main thread only.

inline uint32_t HashNonConst(SharedText text)
{
    uint32_t sum = 0;
    for (const unsigned char byte : *text)
        sum += byte;
    return sum;
}

extern HashedArrayCollection<SharedText, HashNonConst, 199> ConstantStringTable;

// Fills the table anew from the content of strconst.dat. Lists keep the texts that they have.
Result<Done> ReadStringConstants(ByteView file);
