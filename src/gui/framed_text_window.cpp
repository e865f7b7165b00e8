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
    if (!help_page.empty())
        buttons_.push_back(new GUIHelpButton(0, 0, button_width, help_page));
    buttons_.push_back(
        new GUIButton(0, 0, button_width, "", MessageTextWindowOkay, ButtonStyle::Okay));
    for (GUIButton* button : buttons_)
        AddChild(button);
    if (!text.empty()) {
        text_ = "@W" + std::string(FitText(text, text_size).Text);
        Font->TextSizeAndWrap(text_, Width - LeftBorder - RightBorder - 6);
    }
    GUIFramedTextWindow::LayoutChildren();
}

void GUIFramedTextWindow::LayoutChildren()
{
    int x = Width - RightBorder;
    for (GUIButton* button : buttons_) {
        x -= button->Width + 2;
        button->X = x;
        button->Y = Height - BottomBorder - button->Height - 4;
    }
    GUIFramedWindow::LayoutChildren();
    if (Parent)
        ClampToBorders();
}

void GUIFramedTextWindow::DrawChildren(int x, int y)
{
    if (picture_)
        CurGfxDevice->CopyTMap(x + LeftBorder, y + TopBorder, picture_);
    const TextExtent size = Font->TextSize(text_);
    const int below = Height - buttons_[0]->Y - 8;
    Font->Print(
        x + std::max((Width - size.Width) / 2, LeftBorder),
        y + std::max((Height - size.Height) / 2 - below, TopBorder), text_);
    GUIFramedWindow::DrawChildren(x, y);
}

bool GUIFramedTextWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code != MessageCloseWindow && message.Code != MessageTextWindowOkay)
        return GUIFramedWindow::HandleMessage(message);
    Destroy(this);
    return true;
}
