#include "client/settings/settings_page.h"

#include "gfx/gfx_device.h"
#include "gui/buttons.h"
#include "gui/toolkit_messages.h"

SettingsPageWindow::SettingsPageWindow(
    std::string_view icon, std::string_view help_page, GUIButton* in_place_of_cancel)
    : GUIBackdropWindow(CurGfxDevice->LoadTexture(Tile), 0, 0),
      okay_(AddAButton(0, 0, ButtonWidth, MessageOkay, StandardOkay))
{
    Icon = CurGfxDevice->LoadTexture(icon);
    AddButton(AddAHelpButton(0, 0, ButtonWidth, help_page));
    AddButton(
        in_place_of_cancel ? in_place_of_cancel
                           : AddAButton(0, 0, ButtonWidth, MessageCloseWindow, StandardCancel));
    AddButton(okay_);
}

void SettingsPageWindow::AddButton(GUIButton* button)
{
    AddChild(buttons_.emplace_back(button));
}

void SettingsPageWindow::LayoutChildren()
{
    constexpr int gap = 4;
    int right = Width;
    for (GUIButton* button : buttons_) {
        button->X = right - gap - button->Width;
        button->Y = Height - gap - button->Height;
        right = button->X;
    }
    GUIBackdropWindow::LayoutChildren();
}

void SettingsPageWindow::DrawChildren(int x, int y)
{
    GUIBackdropWindow::DrawChildren(x, y);
    DrawTexts(x, y);
}

bool SettingsPageWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code != MessageOkay && message.Code != MessageCloseWindow)
        return false;
    Send(Parent, {.Code = message.Code});
    return true;
}

GUIButton* NewPictureButton(int x, int y, std::string_view picture, int message)
{
    TextureMap* const texture = CurGfxDevice->LoadTexture(picture);
    return new GUIButton(x, y, -1, -1, "", ButtonDrawMode::Texture, message, texture);
}
