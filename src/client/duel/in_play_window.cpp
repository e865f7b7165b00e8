#include "client/duel/in_play_window.h"

#include "card_views/chess_clock.h"
#include "client/duel/duel_card.h"
#include "client/duel/status_panel.h"
#include "gfx/font2.h"
#include "gfx/textures.h"
#include "gui/fonts.h"
#include "gui/painting.h"
#include "preferences/backgrounds.h"

InPlayWindow::InPlayWindow(const Zone& content, const Seating& seats, CardListener& listener)
    : PlayAreaWindow(content, seats, listener),
      StatusPanel(new PlayerStatusWindow(seats, content.Seat)), Clock(new ChessClock),
      Animations(*this)
{
    TakeDisplayPreferences();
    Clock->TickEnabled = content.Seat == seats.LocalSeat;
    Clock->Flags |= FlagFixed;
    AddChild(Clock);
    AddChild(StatusPanel);
}

void InPlayWindow::SetBackground(std::string_view name, size_t otherwise)
{
    Texture = LoadBackground(name, otherwise);
    scaled_backdrop_ = Texture->Name.starts_with('S');
}

void InPlayWindow::TakeDisplayPreferences()
{
    const bool is_own = Content.Seat == Seats.LocalSeat && !Seats.Watching;
    Prefs = is_own ? MyDuelsPrefs() : OpponantDuelsPrefs();
}

void InPlayWindow::TakeStatus(const PlayerStatus& status)
{
    const SeatStatus& seat = status.Seats[Content.Seat];
    highlighted_ = status.ActivePlayer == Content.Seat;
    StatusPanel->TakeStatus(seat, highlighted_);
    SetBackground(seat.Background);
}

void InPlayWindow::TakeClocks(const GameClocks& clocks)
{
    constexpr int ticks_a_second = 64;
    if (clocks.RunningSeat != -1)
        Clock->SetTime(
            clocks.Ticks[Content.Seat] / ticks_a_second,
            clocks.RunningSeat == Content.Seat && !Seats.Replaying);
}

void InPlayWindow::Place(const SeatLayout& layout)
{
    constexpr int margin = 4;
    PlaceAt(layout.Place);
    StatusPanel->Place(layout);
    Clock->X = Width - Clock->Width - margin;
    Clock->Y = Height - Clock->Height - margin;
}

int InPlayWindow::PanelWidth() const
{
    return StatusPanel->Width;
}

void InPlayWindow::Draw(int x, int y)
{
    PlayAreaWindow::Draw(x, y);
    const NarrowClip clip(x + X, y + Y, x + X + Width - 1, y + Y + Height - 1);
    Animations.Draw(x + X, y + Y, PanelWidth());
    if (!Label.empty())
        DrawLabel(x + X + Width, y + Y + Height);
}

void InPlayWindow::DrawLabel(int right, int bottom) const
{
    constexpr int room_for_clock = 82;
    const int width = SmallFont->TextWidth(Label), height = SmallFont->LineHeight;
    const int x = right - room_for_clock - width, y = bottom - height - 2;
    if (x < right - Width + PanelWidth()) // it would cover the life
        return;
    for (const ValdrinCardWindow* card : CardWindows()) { // or a card's power and toughness
        const Area place = PlaceOnScreen(*card);
        if (place.X < x + width && place.Right() > x && place.Y < y + height && place.Bottom() > y)
            return;
    }
    CurGfxDevice->DarkenRect25Percent(x, y, width, height);
    SmallFont->Print(x, y - 3, Label);
}

void InPlayWindow::Animate()
{
    PlayAreaWindow::Animate();
    Animations.Animate(PanelWidth());
}
