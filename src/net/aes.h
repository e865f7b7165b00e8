#pragma once

#include "base/bytes.h"

// AES with a key of 128 bits, each block of 16 bytes by itself.
class Rijndael {
public:
    using Key = std::array<uint8_t, 16>;
    static constexpr size_t BlockSize = 16;

    explicit Rijndael(const Key& key);

    // Both change whole blocks in place.
    void Encrypt(std::span<uint8_t> blocks) const;
    void Decrypt(std::span<uint8_t> blocks) const;

private:
    using Schedule = std::array<std::array<uint32_t, 4>, 11>; // a key for each round

    Schedule encrypt_, decrypt_;
};
