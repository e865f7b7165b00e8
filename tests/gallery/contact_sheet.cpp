#include "gallery/contact_sheet.h"

#include "base/files.h"
#include "base/text_edit.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"
#include "gfx/true_color_bitmap.h"

#include <algorithm>
#include <filesystem>
#include <set>

namespace {

// Behind a picture, so that one sees where it is empty.
void DrawChequers(int x, int y, int side)
{
    constexpr int square = 8;
    for (int row = 0; row < side; row += square)
        for (int column = 0; column < side; column += square) {
            const int shade = (row + column) / square % 2 ? 104 : 88;
            CurGfxDevice->ClearRegion(
                shade, shade, shade + 8, x + column, y + row,
                x + std::min(column + square, side) - 1, y + std::min(row + square, side) - 1);
        }
}

// At its own size, or as large as fits.
void DrawInCell(TextureMap* picture, int x, int y, int side)
{
    const int longer = std::max({picture->Width, picture->Height, side});
    const int width = std::max(picture->Width * side / longer, 1);
    const int height = std::max(picture->Height * side / longer, 1);
    x += (side - width) / 2;
    y += (side - height) / 2;
    CurGfxDevice->TmapBlit(x, x + width - 1, y, y + height - 1, picture);
}

} // namespace

std::vector<std::string> WorldPictures()
{
    std::set<std::string> names; // a picture may stand in both
    std::error_code no_folder;
    const std::filesystem::path folder = GetCDPath();
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, no_folder))
        if (entry.path().extension() == ".png")
            names.insert(LowerCase(entry.path().lexically_relative(folder).string()));
    for (const auto& archive : PNGPig)
        for (const std::string& name : archive->Names())
            names.insert(name);
    return {names.begin(), names.end()};
}

void DrawContactSheet()
{
    constexpr int gap = 4;
    const std::vector<std::string> names = WorldPictures();
    CurGfxDevice->ClearScreen(46, 52, 60);

    // The largest cells of which there are enough
    int cell = std::min(GfxDevice::Width, GfxDevice::Height);
    while ((GfxDevice::Width / cell) * (GfxDevice::Height / cell) < int(names.size()))
        --cell;
    const int columns = GfxDevice::Width / cell;
    for (int i = 0; i < int(names.size()); ++i) {
        const int x = i % columns * cell + gap / 2, y = i / columns * cell + gap / 2;
        DrawChequers(x, y, cell - gap);
        DrawInCell(CurGfxDevice->LoadTexture(names[i]), x, y, cell - gap);
    }
}
