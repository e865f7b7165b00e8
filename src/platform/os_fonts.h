#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Raster fonts, drawn as they are: never scaled and never smoothed. Main thread only.
namespace platform {

enum FontStyle : unsigned { Bold = 1, Italic = 2, Underlined = 4, StruckOut = 8 };

// A font in the strike that comes nearest to the height asked for.
class RasterFont {
public:
    // Null when the file is no font. Fonts stand in the data folder or come with the system.
    static std::unique_ptr<RasterFont> Open(const std::string& file, unsigned style, int height);

    int Height() const { return height_; }

    // A run is a text of one mode: bytes, or 16-bit characters in little-endian order.
    int Width(std::string_view run, bool wide) const;

    // Draws a run into a mask of rows of `pitch` bytes: 255 under a glyph, else 0. What lies beyond
    // a row's end or the mask's last row is left out; a few bytes behind the run may change. Gives
    // the run's whole width.
    int Draw(std::string_view run, bool wide, std::span<uint8_t> mask, int pitch) const;

private:
    struct Glyph {
        int Width = 0;
        std::vector<uint8_t> Mask; // rows of glyph_pitch bytes
    };

    const Glyph& Find(std::string_view& run, bool wide) const;

    int height_ = 0;
    Glyph glyphs_[256];
};

} // namespace platform
