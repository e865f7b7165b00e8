#include "client/game_servers/game_connection_status.h"

#include "base/localised_text.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gui/default_fonts.h"
#include "gui/fonts.h"
#include "gui/form_layout.h"

#include <algorithm>
#include <utility>

GameConnectionStatusWindow::GameConnectionStatusWindow(
    GUIObject* parent, std::string address, uint32_t port)
    : GUIFramedWindow(0, 0, 220, 120, GetString("Game Server Connection Status")),
      address_(std::move(address)), port_(port)
{
    Background = CurGfxDevice->LoadTexture("backgrnd/menupop.tga");
    Font = CardTextRenderingFonts[3];
    const TextExtent text = Font->TextSize(Text());
    constexpr int beside_title = 32;
    const int title_width = MedFont->TextWidth(Title) + beside_title;
    Width = std::max({Width, title_width, LeftBorder + text.Width + RightBorder + 2});
    Height = std::max(Height, TopBorder + text.Height + BottomBorder + 2);
    CentreIn(*parent, *this);
    ShowInFront(parent, this);
}

void GameConnectionStatusWindow::SetSecondsLeft(int seconds)
{
    if (std::exchange(seconds_left_, seconds) != seconds)
        RedrawRegion();
}

void GameConnectionStatusWindow::DrawChildren(int x, int y)
{
    GUIFramedWindow::DrawChildren(x, y);
    Font->Print(x + LeftBorder + 1, y + TopBorder + 1, "@W@Z" + Text());
}

std::string GameConnectionStatusWindow::Text() const
{
    return SPrintF(
        GetFormat("Attempting to connect to game server...\nIP %s.\nPort %d.\nTime left: %d "
                  "minutes, %d seconds."),
        address_, port_, seconds_left_ / 60, seconds_left_ % 60);
}
