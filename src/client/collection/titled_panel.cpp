#include "client/collection/titled_panel.h"

#include "gfx/font2.h"
#include "gfx/textures.h"
#include "gui/default_textures.h"
#include "gui/painting.h"
#include "gui/toolkit_messages.h"

namespace {

constexpr Colour brass = {161, 126, 58}, dark_brass = {89, 65, 25};
constexpr int edge = 1, title_indent = 7;

} // namespace

TitledPanel::TitledPanel() : GUIObject(0, 0, 0, 0)
{
    LeftBorder = RightBorder = BottomBorder = edge;
    TopBorder = edge + DefaultDragBarTexture->Height;
    Flags |= FlagTransparent;
}

void TitledPanel::SetTitle(std::string title)
{
    Title = std::move(title);
    RedrawRegion(0, 0, Width - 1, TopBorder);
}

void TitledPanel::FillWith(GUIObject& child) const
{
    child.PlaceAt(Inside());
}

void TitledPanel::Draw(int x, int y)
{
    const int left = x + X, top = y + Y, right = left + Width - 1, bottom = top + Height - 1;
    {
        const NarrowClip heading(left, top, right, top + TopBorder - 1);
        TileTexture(DefaultDragBarTexture, left, top + edge, right, top + TopBorder - 1);
        const NarrowClip title(left, top, right - TitleRoom - edge, top + TopBorder - 1);
        Font2& font = TextFont();
        font.Print(left + title_indent, top + (TopBorder - font.LineHeight) / 2, "@W@Z" + Title);
    }
    const auto line = [](const Colour& colour, int x1, int y1, int x2, int y2) {
        CurGfxDevice->ClearRegion(colour.Red, colour.Green, colour.Blue, x1, y1, x2, y2);
    };
    line(brass, left, top, right, top);
    line(brass, left, top, left, bottom);
    line(dark_brass, left, bottom, right, bottom);
    line(dark_brass, right, top, right, bottom);
    GUIObject::Draw(x, y);
}

bool TitledPanel::HandleMessage(const GUIMessage& message)
{
    return message.Code != MessageChildDestroyed && Send(Parent, message);
}
