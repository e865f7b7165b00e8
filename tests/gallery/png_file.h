#pragma once

#include "gfx/true_color_bitmap.h"

#include <string>

// False when it could not be written.
[[nodiscard]] bool WritePng(const TrueColorBitmap& picture, const std::string& path);
