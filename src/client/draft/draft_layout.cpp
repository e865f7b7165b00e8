#include "client/draft/draft_layout.h"

#include "card_views/card_sizes.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int face_width = 72, face_height = 68;

struct Grid {
    int Columns, Rows;
};
constexpr Grid LayoutDimensions[] = {{1, 15}, {2, 8}, {3, 5}, {4, 4}, {5, 3}, {8, 2}, {15, 1}};

// The one whose cards together have most nearly the area's shape.
Grid ChooseGrid(int width, int height)
{
    const double shape = double(width) / std::max(height, 1);
    return std::ranges::min(LayoutDimensions, {}, [shape](const Grid& grid) {
        const double across = grid.Columns * CardWidths[LargeCardSize];
        return std::abs(across / (grid.Rows * CardHeights[LargeCardSize]) - shape);
    });
}

Area Between(int x, int width, int top, int bottom)
{
    return {x, top, std::max(width, 0), std::max(bottom - top, 0)};
}

int SeatsInTopRow(int seats)
{
    return (seats + 1) / 2;
}

// Of card_sizes.h. In a low room the last picks give way to the cards on offer.
int SeatCardSize(int seating_height)
{
    constexpr int low = 530;
    return seating_height < low ? 1 : 2;
}

} // namespace

DraftRoomLayout LayOutDraftRoom(bool rochester, int width, int height)
{
    constexpr int margin = 5, gap = 10;
    const int card_size = rochester ? LargeCardSize + 1 : LargeCardSize;
    const Area card = {margin, 0, CardWidths[card_size], CardHeights[card_size]};
    const int x = card.X + card.Width + gap, right_width = width - x - margin;

    // The chat takes a share of what is left beside and below the large card.
    const int top = card.Height + (rochester ? gap : -12), rest = std::max(height - top, 0);
    const Area chat = {margin, int(top + 0.7 * rest), width - 2 * margin, int(0.3 * rest)};

    if (!rochester) {
        const int bottom = chat.Y - 2;
        return {
            .LargeCard = card,
            .OrderPanel = Between(card.X, card.Width, top + 22, bottom),
            .People = Between(x, right_width, 0, card.Height - 15),
            .PickArea = Between(x, right_width, top, bottom),
            .Chat = chat,
        };
    }
    const int bottom = chat.Y - 4;
    const int row_of_seats = CardHeights[SeatCardSize(bottom)] + face_height + 4;
    return {
        .LargeCard = card,
        .OrderPanel = Between(card.X, card.Width, top, bottom),
        .People = Between(x, right_width, 0, bottom),
        .PickArea = Between(x, right_width, row_of_seats, bottom - row_of_seats),
        .Chat = chat,
    };
}

Area PlaceInPickArea(int place, int width, int height)
{
    constexpr int gap = 8, smallest = 5;
    constexpr int across = CardWidths[1], down = CardHeights[1]; // the cards' shape

    const Grid grid = ChooseGrid(width, height);
    int card_width = (width - gap) / grid.Columns - gap;
    int card_height = card_width * down / across;
    if ((card_height + gap) * grid.Rows + gap > height) {
        card_height = (height - gap) / grid.Rows - gap;
        card_width = card_height * across / down;
    }
    card_width = std::max(card_width, smallest);
    card_height = std::max(card_height, smallest);
    return {
        (card_width + gap) * (place % grid.Columns) + gap,
        (card_height + gap) * (place / grid.Columns) + gap, card_width, card_height};
}

RochesterSeatLayout LayOutRochesterSeat(int seat, int seats, int width, int height)
{
    const int top_seats = SeatsInTopRow(seats);
    const bool on_top = seat < top_seats;
    const int column_width = width / (on_top ? top_seats : seats - top_seats);
    const int column = on_top ? seat : seats - 1 - seat;
    const int x = column * column_width + (column_width - face_width) / 2;

    const int size = SeatCardSize(height);
    const int card_width = CardWidths[size], card_height = CardHeights[size];
    const int card_x = x + std::max(face_width - card_width, 0) / 2;
    const int card_y = on_top ? 0 : height - card_height;
    return {
        .Card = {card_x, card_y, card_width, card_height},
        .Face = {x, on_top ? card_height : card_y - face_height, face_width, face_height},
    };
}

TurnArrow TurnArrowOf(int current, int next, int seats)
{
    if (current == next)
        return TurnArrow::Both;
    const auto on_top = [seats](int seat) { return seat >= 0 && seat < SeatsInTopRow(seats); };
    bool left;
    if (on_top(current) == on_top(next))
        left = on_top(current) ? next < current : next > current;
    else
        left = current == 0 || next == 0; // round the left end of the table
    return left ? TurnArrow::Left : TurnArrow::Right;
}
