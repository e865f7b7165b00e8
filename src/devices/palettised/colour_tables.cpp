#include "devices/palettised/colour_tables.h"

#include "gfx/pixel_formats.h"

#include <limits>

bool ColourTables::Read(ByteView file)
{
    if (file.size() < FileSize)
        return false;
    ByteReader reader(file);
    for (uint8_t& index : Map565ToByte)
        index = uint8_t(reader.U16());
    for (IndexTable& level : LightingTables)
        level = reader.Array<256>();
    for (int i = 0; i < 256 * Tints; ++i) // all tints of one colour, then of the next
        TintingTables[i % Tints][i / Tints] = reader.U8();
    for (PairTable& blend : BlendTable)
        for (IndexTable& row : blend)
            row = reader.Array<256>();
    for (IndexTable& row : AddTable)
        row = reader.Array<256>();
    return true;
}

uint8_t ColourTables::IndexOf(int red, int green, int blue) const
{
    return Map565ToByte[Format565::Pack(red, green, blue)];
}

const IndexTable* ColourTables::TintFor(int red, int green, int blue) const
{
    const int tint = 4 * (red > 127) + 2 * (green > 127) + (blue > 127);
    return tint < Tints ? &TintingTables[tint] : nullptr;
}

uint8_t FindColor1(int red, int green, int blue, const uint8_t* palette)
{
    int nearest = 1;
    int64_t least = std::numeric_limits<int64_t>::max();
    for (int index = 1; index < 256; ++index) {
        const uint8_t* colour = palette + 3 * index;
        const double r = double(red) - colour[0];
        const double g = double(green) - colour[1];
        const double b = double(blue) - colour[2];
        const auto distance = int64_t(0.59 * (g * g) + 0.30 * (r * r) + 0.11 * (b * b));
        if (distance < least) {
            least = distance;
            nearest = index;
        }
    }
    return uint8_t(nearest);
}
