#include "gui/framed_text_window.h"

#include "base/text.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"
#include "gui/buttons.h"
#include "gui/default_fonts.h"
#include "gui/toolkit_messages.h"

#include <algorithm>

namespace {
constexpr size_t text_size = 2048; // bytes, with the end
constexpr int button_width = 100;
} // namespace

GUIFramedTextWindow::GUIFramedTextWindow(
    int x, int y, std::string_view text, TextureMap* picture, std::string_view help_page)
    : GUIFramedWindow(x, y, 220, 165, "", TitleBar::Close), picture_(picture)
{
    Font = MedFont;
    ResizableEdges = 0;
    Background = CurGfxDevice->LoadTexture("backgrnd/menupop.tga");
    if (picture) {
        Width = LeftBorder + picture->Width + RightBorder;
        Height = TopBorder + picture->Height + BottomBorder;
    }

    int buttons_x = Width - RightBorder;
    const auto Add = [&](GUIButton* button) {
        buttons_x -= button_width + 2;
        button->X = buttons_x;
        button->Y = Height - BottomBorder - button->Height - 4;
        AddChild(button);
        return button;
    };
    if (!help_page.empty())
        Add(new GUIHelpButton(0, 0, button_width, help_page));
    const GUIButton* const okay =
        Add(new GUIButton(0, 0, button_width, "", MessageTextWindowOkay, ButtonStyle::Okay));

    text_ = "@W" + std::string(FitText(text, text_size).Text);
    Font->TextSizeAndWrap(text_, Width - LeftBorder - RightBorder - 6);
    const TextExtent size = Font->TextSize(text_);
    text_x_ = std::max((Width - size.Width) / 2, LeftBorder);
    text_y_ = std::max((Height - size.Height) / 2 - (Height - okay->Y - 8), TopBorder);
    GUIFramedWindow::LayoutChildren();
}

void GUIFramedTextWindow::DrawChildren(int x, int y)
{
    if (picture_)
        CurGfxDevice->CopyTMap(x + LeftBorder, y + TopBorder, picture_);
    Font->Print(x + text_x_, y + text_y_, text_);
    GUIFramedWindow::DrawChildren(x, y);
}

bool GUIFramedTextWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code != MessageCloseWindow && message.Code != MessageTextWindowOkay)
        return GUIFramedWindow::HandleMessage(message);
    Destroy(this);
    return true;
}
