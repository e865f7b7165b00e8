#include "client/settings/backgrounds.h"

#include "base/files.h"
#include "base/text_edit.h"

#include <algorithm>

std::vector<std::string> BackgroundImages;
std::string PlayerBackground;

void LoadBackgroundImages(std::string_view preferred)
{
    BackgroundImages = FindMatchingFileNames("playback/*.png");
    const auto chosen = std::ranges::find(BackgroundImages, LowerCase(preferred), LowerCase);
    if (chosen != BackgroundImages.end())
        PlayerBackground = *chosen;
    else if (PlayerBackground.empty() && !BackgroundImages.empty())
        PlayerBackground = BackgroundImages[0];
}
