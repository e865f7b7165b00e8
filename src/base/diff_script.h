#pragma once

#include "base/bytes.h"

#include <optional>

// Builds the new version of a block of bytes from the old one and a script of differences, as
// servers and patch files send them. Nothing when the script is damaged or the result would be
// longer than `most`.
[[nodiscard]] std::optional<Bytes> ApplyDiffs2(ByteView old, ByteView script, size_t most);
