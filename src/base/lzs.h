#pragma once

#include "base/bytes.h"

#include <optional>

// The one compression of packets, archives and textures: literal bytes and copies of 3 to 18 bytes
// out of the last 4,096, which begin as spaces.

// At worst a ninth byte for each eight.
Bytes LZSEncode(ByteView plain);

// The decoded length, or nothing when it would pass the end of `plain`.
[[nodiscard]] std::optional<size_t> LZSDecode(ByteView packed, std::span<uint8_t> plain);
