#pragma once

#include "net/aes.h"

#include <optional>

// How two sides agree on a key in the open: each keeps a secret number and sends the other the
// public value that belongs to it. The other's value and the own secret give both the same key.

uint64_t NewSecret();

Bytes PublicValue(uint64_t secret);

// Nothing when the value is zero, which would give a key that anyone knows.
[[nodiscard]] std::optional<Rijndael::Key> SharedKey(ByteView peer_value, uint64_t secret);
