#include "preferences/backgrounds.h"

#include "base/files.h"
#include "base/text_edit.h"
#include "preferences/preferences.h"

#include <algorithm>

std::vector<std::string> BackgroundImages;
std::string PlayerBackground;

namespace {

std::string BareName(std::string_view path)
{
    const std::string_view name = BaseName(path);
    return LowerCase(name.substr(0, name.rfind('.')));
}

} // namespace

void LoadBackgroundImages(std::string_view preferred)
{
    BackgroundImages = ListPictures("playback");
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
    const size_t place = FindPicture(BackgroundImages, PlayerBackground);
    PlayerBackground = BackgroundImages[StepRound(place, direction, BackgroundImages.size())];
    GlobalPrefs.BackgroundName = PlayerBackground;
}

std::optional<std::string> FindBackground(std::string_view name)
{
    const auto found = std::ranges::find(BackgroundImages, BareName(name), BareName);
    return found != BackgroundImages.end() ? std::optional(*found) : std::nullopt;
}

void SetBackgroundImage(std::string_view name)
{
    if (const std::optional<std::string> found = FindBackground(name))
        PlayerBackground = *found;
    else if (PlayerBackground.empty() && !BackgroundImages.empty())
        PlayerBackground = BackgroundImages[0];
}
