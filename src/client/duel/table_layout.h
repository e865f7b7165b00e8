#pragma once

#include "client/duel/seating.h"
#include "gfx/area.h"

#include <array>
#include <optional>

// Where the parts of a duel's table stand in a window of some size. Plain data.
//
// On the left stand the large card, the prompt bar and the turn bar with the stack; at the bottom
// the chat; the rest is shared by the seats, in two rows.

struct PictureSize {
    int Width = 0, Height = 0;
};

// A status panel is large or, in a low area, small.
enum PanelSize { LargePanel, SmallPanel };
constexpr std::array<int, 2> FaceWidths = {72, 39}, FaceHeight = {68, 36};
constexpr std::array<int, 2> StatusTexBorderWidths = {3, 2};

// In a smaller window the turn bar folds the steps of combat away.
constexpr bool IsCompactTable(int width, int height)
{
    return width < 950 || height < 630;
}

struct TableRequest {
    int Width = 0, Height = 0;
    Seating Seats;
    std::array<std::optional<int>, MostSeats> HandCards; // to fit; nothing for a hidden hand
    int HandCardSize = 0;                                // the largest that is wanted
    float PreviewScale = 1;
    int ChatLineHeight = 0;
    int PromptButtonsWidth = 0; // with their gaps
    PictureSize StepIcon;
    std::array<PictureSize, 2> PanelPictures; // by PanelSize
};

struct SeatLayout {
    bool InTopRow = false; // its panel and hand are above its cards, not below
    Area Place, Hand;
    PanelSize PanelKind = LargePanel;
    Area Panel; // in the area
    Area GraveyardPile;
    bool PileShown = false;
};

struct TableLayout {
    Area Preview, Prompt, Turnbar, Stack, Chat;
    bool PreviewShown = true;
    int HandCardSize = 0;
    std::array<SeatLayout, MostSeats> Seats;
};

TableLayout LayOutTable(const TableRequest& request);

// The turn bar keeps the room to the left of the stack.
constexpr int StackXofs(int icon_width)
{
    return 2 * icon_width + 4;
}
