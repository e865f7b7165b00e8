#include "client/duel/zone_frames.h"

#include "client/duel/question.h"
#include "client/duel/zone_window.h"
#include "gfx/font2.h"
#include "gui/buttons.h"
#include "gui/default_fonts.h"
#include "gui/toolkit_messages.h"

#include <algorithm>

FramedPlayWindow::FramedPlayWindow(PlayAreaWindow* zone, std::string_view title, TitleBar title_bar)
    : GUIFramedWindow(0, 0, 0, 0, title, title_bar), PlayArea(zone)
{
    Flags |= FlagDisabled;
    zone->Frame = this;
    AddChild(zone);
}

void FramedPlayWindow::SuggestPlace(const Area& place)
{
    if (IsMinimized() || suggested_ != Bounds())
        return;
    PlaceAt(place);
    ComeIntoSight();
    suggested_ = Bounds();
}

void FramedPlayWindow::LayoutChildren()
{
    if (DragBar) {
        DragBar->Width = Width;
        DragBar->LayoutChildren();
    }
    const Area inside = Inside();
    PlayArea->PlaceAt({inside.X, inside.Y - 1, inside.Width, inside.Height + 1});
    LayOutZone();
}

void FramedPlayWindow::LayOutZone()
{
    PlayArea->LayoutChildren();
}

void FramedPlayWindow::Disable()
{
    UnMinimize(); // or its button would stay on the task bar
    RedrawRegion();
    GUIFramedWindow::Disable();
    PlayArea->CleanGrid();
}

int FramedPlayWindow::GUIObjectType(int, int)
{
    const int number = PlayArea->Content.Number();
    return number >= ZONE_GRAVEYARD && number <= ZONE_GRAVEYARD + MostSeats ? GraveyardItem : 0;
}

bool FramedPlayWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code != MessageCloseWindow)
        return GUIFramedWindow::HandleMessage(message);
    Disable();
    return true;
}

int WidthForTitle(std::string_view title, int gadgets)
{
    constexpr int margins = 30, gadget_width = 18;
    return WindowTitleBarFont->TextWidth(title) + margins + gadgets * gadget_width;
}

PileZoneWindow::PileZoneWindow(PlayAreaWindow* zone, std::string_view title)
    : FramedPlayWindow(zone, title, TitleBar::Plain),
      SelectButton(new GUIButton(0, 0, -1, "Select", MessageSelectPile + zone->Content.Seat))
{
    SelectButton->Flags |= FlagDisabled | FlagFixed;
    zone->AddChild(SelectButton);
}

// The cards stay above the button.
void PileZoneWindow::LayOutZone()
{
    constexpr int margin = 6;
    SelectButton->X = std::max((PlayArea->Width - SelectButton->Width) / 2, margin);
    SelectButton->Y = PlayArea->Height - SelectButton->Height - margin;
    const int whole_height = std::exchange(PlayArea->Height, std::max(SelectButton->Y, 2));
    PlayArea->LayoutChildren();
    PlayArea->Height = whole_height;
}
