#include "preferences/picture_choice.h"

#include "base/files.h"
#include "base/log.h"
#include "base/text_edit.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"

#include <algorithm>

std::vector<std::string> ListPictures(const std::string& folder)
{
    std::vector<std::string> names;
    for (std::string& name : FindMatchingFileNames(folder + "/*.png")) {
        if (name.size() <= LongestTextureName)
            names.push_back(std::move(name));
        else
            Log("%s/%s is left out: its name is too long", folder.c_str(), name.c_str());
    }
    return names;
}

size_t FindPicture(const std::vector<std::string>& names, std::string_view name)
{
    return std::ranges::find(names, LowerCase(name), LowerCase) - names.begin();
}

size_t FindShowable(
    const std::string& folder, const std::vector<std::string>& names, size_t place,
    Direction direction)
{
    for (size_t tried = 0; tried < names.size(); ++tried) {
        if (CurGfxDevice->LoadPlayersTexture(folder + "/" + names[place]))
            break;
        place = StepRound(place, direction, names.size());
    }
    return place;
}
