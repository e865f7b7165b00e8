#include "preferences/skins.h"

#include "base/text_edit.h"
#include "gfx/gfx_device.h"
#include "gfx/texture_cache.h"
#include "gui/gui_object.h"
#include "preferences/preferences.h"

#include <cctype>

namespace {

constexpr const char* plain_preview = "default.png";

} // namespace

std::string SkinOfPreview(std::string_view preview)
{
    if (LowerCase(preview) == plain_preview)
        return {};
    std::string skin = "SKIN_";
    for (const unsigned char letter : preview.substr(0, preview.rfind('.')))
        skin += char(std::toupper(letter));
    return skin;
}

std::string PreviewOfSkin(std::string_view skin)
{
    if (skin.empty())
        return plain_preview;
    const size_t mark = skin.find('_');
    return mark == skin.npos ? "" : std::string(skin.substr(mark + 1)) + ".png";
}

void SetNewSkin(const std::string& skin)
{
    CurGfxDevice->SetSkinPathName(skin);
    PurgeAndReloadTextureMaps();
    GlobalPrefs.SkinName = skin;
    LayOutScreen();
}
