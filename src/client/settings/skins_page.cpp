#include "client/settings/skins_page.h"

#include "base/text_edit.h"
#include "gfx/textures.h"
#include "gui/buttons.h"
#include "gui/painting.h"
#include "preferences/picture_choice.h"
#include "preferences/skins.h"

namespace {

constexpr int message_next = 0x40000074, message_previous = 0x40000075;
constexpr int arrows_y = 174, preview_y = 8, shadow = 8;

} // namespace

SkinsPreferencesWindow::SkinsPreferencesWindow(std::vector<std::string> previews)
    : SettingsPageWindow("icons/iskins.tga", "file:webhelp/sound_prefs.htm"),
      previews_(std::move(previews)),
      selected_(FindPicture(previews_, PreviewOfSkin(GfxDevice::SkinDirName)))
{
    if (selected_ == previews_.size())
        selected_ = FindShowable(SkinPreviewFolder, previews_, 0);
    AddChild(NewPictureButton(2, arrows_y, "prefs/biglaro.tga", message_previous));
    AddChild(NewPictureButton(530, arrows_y, "prefs/bigraro.tga", message_next));
}

void SkinsPreferencesWindow::Apply()
{
    if (previews_.empty())
        return;
    const std::string skin = SkinOfPreview(previews_[selected_]);
    if (LowerCase(skin) != LowerCase(GfxDevice::SkinDirName) && Preview())
        SetNewSkin(skin);
}

TextureMap* SkinsPreferencesWindow::Preview() const
{
    if (previews_.empty())
        return nullptr;
    return CurGfxDevice->LoadPlayersTexture(SkinPreviewFolder + ("/" + previews_[selected_]));
}

bool SkinsPreferencesWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code != message_next && message.Code != message_previous)
        return SettingsPageWindow::HandleMessage(message);
    const Direction direction =
        message.Code == message_next ? Direction::Next : Direction::Previous;
    if (!previews_.empty()) {
        const size_t next = StepRound(selected_, direction, previews_.size());
        selected_ = FindShowable(SkinPreviewFolder, previews_, next, direction);
    }
    Redraw();
    return true;
}

// The buttons stay in front of a preview that is too large.
void SkinsPreferencesWindow::DrawChildren(int x, int y)
{
    if (TextureMap* const preview = Preview()) {
        const NarrowClip page(x, y, x + Width - 1, y + Height - 1);
        const int left = x + (Width - preview->Width - shadow) / 2;
        CurGfxDevice->CopyTMap(left, y + preview_y, preview);
        DrawShadow(left, y + preview_y, preview->Width, preview->Height, shadow);
    }
    SettingsPageWindow::DrawChildren(x, y);
}
