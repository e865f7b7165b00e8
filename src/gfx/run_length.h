#pragma once

#include "base/bytes.h"

#include <optional>
#include <span>

// Pictures whose rows are kept as runs: of different 16-bit pixels, or of one that repeats.

// How far the picture could be cut at each side. Left counts only rows that begin with nothing.
struct PictureMargins {
    int TopMargin = 0, BottomMargin = 0, LeftMargin = 0, RightMargin = 0;
};

struct RunLengthPicture : PictureMargins {
    int Width, Height;
    bool HasAlpha; // pixels are 4-4-4-4, else 5-6-5
    Bytes Runs;    // every row has been checked
};

// From an .rle file, or nothing when it is damaged.
std::optional<RunLengthPicture> ReadRunLengthFile(ByteView file);

// Unpacks the next row. False when its runs don't fill it exactly.
bool ReadRow(ByteReader& runs, std::span<uint16_t> row);
