#include "client/settings/backgrounds.h"

#include "client/settings/preferences.h"

std::vector<std::string> BackgroundImages;
std::string PlayerBackground;

void LoadBackgroundImages(std::string_view preferred)
{
    BackgroundImages = ListPictures("playback");
    ChooseBackground(preferred);
}

void ChooseBackground(std::string_view preferred)
{
    const size_t place = FindPicture(BackgroundImages, preferred);
    if (place < BackgroundImages.size())
        PlayerBackground = BackgroundImages[place];
    else
        PlayerBackground = BackgroundImages.empty() ? "" : BackgroundImages[0];
}

void StepBackground(Direction direction)
{
    if (BackgroundImages.empty())
        return;
    const size_t place = FindPicture(BackgroundImages, PlayerBackground);
    PlayerBackground = BackgroundImages[StepRound(place, direction, BackgroundImages.size())];
    GlobalPrefs.BackgroundName = PlayerBackground;
}
