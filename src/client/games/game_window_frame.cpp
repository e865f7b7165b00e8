#include "client/games/game_window_frame.h"

#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gui/buttons.h"
#include "gui/default_fonts.h"
#include "gui/framed_window.h"

void DressGameWindow(GUIFramedWindow& window)
{
    window.Background = CurGfxDevice->LoadTexture("backgrnd/menupop.tga");
    window.LeftBorder = window.RightBorder = 15;
    window.TopBorder = 5 + MedFont->LineHeight * 3 / 2;
    window.BottomBorder = 5;
    window.MinExtraWidth = window.Width - window.LeftBorder - window.RightBorder - 1;
    window.MinExtraHeight = window.Height - window.TopBorder - window.BottomBorder - 1;
}

void PlaceGameButtons(const GUIObject& window, int x, const std::array<GUIObject*, 3>& buttons)
{
    const int y = window.Height - 2 * window.BottomBorder - GameButtonHeight;
    for (GUIObject* button : buttons) {
        button->PlaceAt({x, y, GameButtonWidth, GameButtonHeight});
        x += GameButtonWidth + GameButtonGap;
    }
}

void LabelButton(GUIButton& button, const char* label)
{
    button.Label = label;
    button.HelpString.clear();
}
