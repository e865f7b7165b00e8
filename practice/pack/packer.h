#pragma once

#include "base/bytes.h"

#include <string>
#include <utility>
#include <vector>

// Writes the two storage formats that the client reads: packed files and archives.

Bytes PackFile(ByteView content);

using Members = std::vector<std::pair<std::string, Bytes>>; // by name
Bytes PackArchive(const Members& members);
