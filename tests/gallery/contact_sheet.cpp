#include "gallery/contact_sheet.h"

#include "base/files.h"
#include "gfx/draw_target.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"

#include <algorithm>
#include <filesystem>
#include <utility>

namespace {

constexpr int gap = 4;

// Behind a picture, so that one sees where it is empty.
void DrawChequers(int x, int y, int width, int height)
{
    constexpr int square = 8;
    CurGfxDevice->ClearRegion(88, 88, 96, x, y, x + width - 1, y + height - 1);
    for (int row = 0; row < height; row += square)
        for (int column = row % (2 * square); column < width; column += 2 * square)
            CurGfxDevice->ClearRegion(
                104, 104, 112, x + column, y + row, x + std::min(column + square, width) - 1,
                y + std::min(row + square, height) - 1);
}

// Puts the pictures in rows, each at its own size or with its longer side cut down to `longest`.
std::vector<Area> Arrange(const std::vector<TextureMap*>& pictures, int longest)
{
    std::vector<Area> places;
    int x = gap, y = gap, row_height = 0;
    for (const TextureMap* picture : pictures) {
        const int side = std::max({picture->Width, picture->Height, longest});
        const int width = std::max(picture->Width * longest / side, 1);
        const int height = std::max(picture->Height * longest / side, 1);
        if (x + width + gap > GfxDevice::Width) {
            x = gap;
            y += std::exchange(row_height, 0) + gap;
        }
        places.push_back({x, y, width, height});
        x += width + gap;
        row_height = std::max(row_height, height);
    }
    return places;
}

bool IsOnPage(const Area& place)
{
    return place.Y + place.Height + gap <= GfxDevice::Height;
}

} // namespace

const std::vector<std::string>& WorldPictures()
{
    static const std::vector<std::string> names = [] {
        std::vector<std::string> found;
        const std::filesystem::path folder = GetCDPath();
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (entry.path().extension() == ".png")
                found.push_back(entry.path().lexically_relative(folder));
        std::ranges::sort(found);
        return found;
    }();
    return names;
}

void DrawContactSheet()
{
    std::vector<TextureMap*> pictures;
    for (const std::string& name : WorldPictures())
        pictures.push_back(CurGfxDevice->LoadTexture(name));
    int longest = GfxDevice::Height;
    while (longest > 1 && !std::ranges::all_of(Arrange(pictures, longest), IsOnPage))
        longest = longest * 7 / 8;

    CurGfxDevice->ClearScreen(46, 52, 60);
    const std::vector<Area> places = Arrange(pictures, longest);
    for (size_t i = 0; i < places.size(); ++i) {
        const auto [x, y, width, height] = places[i];
        DrawChequers(x, y, width, height);
        CurGfxDevice->TmapBlit(x, x + width - 1, y, y + height - 1, pictures[i]);
    }
}
