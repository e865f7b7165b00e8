#include "preferences/backgrounds.h"

#include "base/files.h"
#include "base/text_edit.h"
#include "gfx/gfx_device.h"
#include "preferences/preferences.h"

#include <algorithm>

std::vector<std::string> BackgroundImages;
std::string PlayerBackground;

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

void LoadBackgroundImages(std::string_view preferred)
{
    BackgroundImages = ListPictures(folder);
    ChooseBackground(preferred);
}

void ChooseBackground(std::string_view preferred)
{
    PlayerBackground.clear();
    SetBackgroundImage(preferred);
}

void StepBackground(Direction direction)
{
    if (BackgroundImages.empty())
        return;
    const size_t next =
        StepRound(ShownPlace(GlobalPrefs.BackgroundName, 0), direction, BackgroundImages.size());
    PlayerBackground = BackgroundImages[FindShowable(folder, BackgroundImages, next, direction)];
    GlobalPrefs.BackgroundName = PlayerBackground;
}

void SetBackgroundImage(std::string_view name)
{
    if (const size_t place = PlaceOf(name); place < BackgroundImages.size())
        PlayerBackground = BackgroundImages[place];
    else if (PlayerBackground.empty() && !BackgroundImages.empty())
        PlayerBackground = BackgroundImages[0];
}

TextureMap* LoadBackground(std::string_view name, size_t otherwise)
{
    const std::string& file = BackgroundImages[ShownPlace(name, otherwise)];
    return CurGfxDevice->LoadTexture(folder + ("/" + file));
}
