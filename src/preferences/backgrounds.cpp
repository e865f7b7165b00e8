#include "preferences/backgrounds.h"

#include "base/files.h"
#include "base/text_edit.h"
#include "gfx/gfx_device.h"
#include "preferences/preferences.h"

#include <algorithm>

std::vector<std::string> BackgroundImages;

namespace {

constexpr char folder[] = "playback";

std::string BareName(std::string_view path)
{
    const std::string_view name = BaseName(path);
    return LowerCase(name.substr(0, name.rfind('.')));
}

// Behind the last one if there is no such picture.
size_t PlaceOf(std::string_view name)
{
    return std::ranges::find(BackgroundImages, BareName(name), BareName) - BackgroundImages.begin();
}

// Of the picture that LoadBackground gives.
size_t ShownPlace(std::string_view name, size_t otherwise)
{
    const size_t count = BackgroundImages.size(), place = PlaceOf(name);
    return FindShowable(folder, BackgroundImages, place < count ? place : otherwise % count);
}

} // namespace

void LoadBackgroundImages()
{
    BackgroundImages = ListPictures(folder);
}

void StepBackground(Direction direction)
{
    if (BackgroundImages.empty())
        return;
    const size_t next =
        StepRound(ShownPlace(GlobalPrefs.BackgroundName, 0), direction, BackgroundImages.size());
    GlobalPrefs.BackgroundName =
        BackgroundImages[FindShowable(folder, BackgroundImages, next, direction)];
}

TextureMap* LoadBackground(std::string_view name, size_t otherwise)
{
    const std::string& file = BackgroundImages[ShownPlace(name, otherwise)];
    return CurGfxDevice->LoadTexture(folder + ("/" + file));
}
