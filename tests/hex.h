#pragma once

#include "base/bytes.h"

#include <charconv>

// Bytes from pairs of hexadecimal digits.
inline Bytes FromHex(std::string_view digits)
{
    Bytes bytes(digits.size() / 2);
    for (size_t i = 0; i < bytes.size(); ++i)
        std::from_chars(&digits[2 * i], &digits[2 * i] + 2, bytes[i], 16);
    return bytes;
}
