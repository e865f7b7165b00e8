#pragma once

#include "base/bytes.h"
#include "base/result.h"

// The program's packed files: a header that names the content's length, then blocks of up to 16,384
// bytes of content, each compressed by itself.

constexpr size_t PackedHeaderSize = 32; // all that IsPackedFile looks at

bool IsPackedFile(ByteView content);
Result<Bytes> UnpackFile(ByteView packed);
