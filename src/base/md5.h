#pragma once

#include "base/bytes.h"

#include <string>
#include <string_view>

// The MD5 digest, by which files and lists are compared.

using MD5Digest = std::array<uint8_t, 16>;

// Takes the bytes in pieces of any size.
class MD5 {
public:
    MD5& Update(ByteView bytes);
    MD5Digest Final(); // the last call

private:
    void TakeBlock(const uint8_t* block);

    std::array<uint32_t, 4> state_ = {0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476};
    std::array<uint8_t, 64> block_; // filled up to size_ % 64
    uint64_t size_ = 0;
};

MD5Digest DigestOf(ByteView bytes);

// The digest of a text, in lower-case hexadecimal digits.
std::string ConvertStringToMD5(std::string_view text);
