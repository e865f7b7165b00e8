#include "client/duel/table_layout.h"

#include "card_views/card_sizes.h"

#include <algorithm>

namespace {

constexpr int prompt_height = 75;
constexpr int lowest_area = 119; // for which hands get smaller cards
constexpr int lowest_pile = 60;
constexpr int lowest_preview = 152, highest_preview = 375, narrowest_preview = 70;
constexpr int turn_bar_x = 3, turn_bar_rows = 11, compact_turn_bar_rows = 8;

Area PreviewOfHeight(int height)
{
    return {0, 1, height * 196 / 280, height};
}

Area LargestPreview(int field_bottom, float scale)
{
    const int half_field = int(float(field_bottom) * scale) / 2;
    return PreviewOfHeight(
        std::min(std::max(half_field, lowest_preview), int(highest_preview * scale)));
}

// The left edge of a column, as a part of the field's width.
float ColumnEdge(int column, int columns)
{
    constexpr float thirds[] = {0, 0.33f, 0.67f, 1};
    return columns == 3 ? thirds[column] : float(column) / float(columns);
}

// The part of a stretch between two fractions of it: its start and its length.
std::pair<int, int> PartOf(int start, int length, float from, float to)
{
    const int part_start = int(float(start) + float(length) * from);
    return {part_start, int(std::max(float(start) + float(length) * to - float(part_start), 1.f))};
}

Area AreaOf(int seat, const Seating& seating, const Area& field)
{
    const int position = seating.PositionOf(seat);
    const bool on_top = seating.IsInTopRow(seat);
    const int columns = on_top ? seating.TopRowSize() : seating.NSeats - seating.TopRowSize();
    const int column = on_top ? position - 1 : (seating.NSeats - position) % seating.NSeats;
    const float middle = seating.NSeats == 1 ? 0 : 0.5f;

    const auto [x, width] =
        PartOf(field.X, field.Width, ColumnEdge(column, columns), ColumnEdge(column + 1, columns));
    const auto [y, height] = on_top ? PartOf(field.Y, field.Height, 0, middle)
                                    : PartOf(field.Y, field.Height, middle, 1);
    return {x, y, width, height};
}

void PlaceSeats(const TableRequest& request, Area field, int hand_row, TableLayout& layout)
{
    const Seating& seating = request.Seats;
    bool hand_above = false, other_hand_below = false;
    for (int seat = 0; seat < seating.NSeats; ++seat) {
        if (request.HandCards[seat] && seating.IsInTopRow(seat))
            hand_above = true;
        else if (request.HandCards[seat] && seat != seating.LocalSeat)
            other_hand_below = true;
    }
    if (hand_above) {
        field.Y += hand_row;
        field.Height -= hand_row;
    }

    for (int seat = 0; seat < seating.NSeats; ++seat) {
        SeatLayout& places = layout.Seats[seat];
        Area& area = places.Place = AreaOf(seat, seating, field);
        places.InTopRow = seating.IsInTopRow(seat);
        places.Hand = {area.X, places.InTopRow ? 0 : area.Bottom() + 2, area.Width, hand_row};
        if (request.HandCards[seat])
            continue;
        places.Hand.Height = 0;
        if (places.InTopRow)
            area = {area.X, 0, area.Width, area.Bottom()};
    }
    if (!other_hand_below) {
        layout.Seats[seating.LocalSeat].Hand.X = field.X;
        layout.Seats[seating.LocalSeat].Hand.Width = field.Width;
    }
}

bool EverythingFits(const TableRequest& request, const TableLayout& layout)
{
    for (int seat = 0; seat < request.Seats.NSeats; ++seat) {
        const std::optional<int> cards = request.HandCards[seat];
        if (cards &&
            layout.Seats[seat].Hand.Width < (CardWidths[layout.HandCardSize] + 6) * *cards + 4)
            return false;
    }
    return layout.Seats[request.Seats.LocalSeat].Place.Height >= lowest_area;
}

// The graveyard pile takes what the panel leaves of the area's left edge.
void PlacePanel(const TableRequest& request, SeatLayout& seat)
{
    const Area& area = seat.Place;
    const int large = FaceHeight[LargePanel] + request.PanelPictures[LargePanel].Height;
    seat.PanelKind = large <= area.Height - 8 ? LargePanel : SmallPanel;
    const PictureSize picture = request.PanelPictures[seat.PanelKind];
    const int border = StatusTexBorderWidths[seat.PanelKind];
    const int height = picture.Height + FaceHeight[seat.PanelKind] + border + 4;
    seat.Panel = {0, seat.InTopRow ? 0 : area.Height - height, picture.Width, height};

    const int rest = area.Height - height + border + 4;
    seat.GraveyardPile =
        seat.InTopRow ? Area{area.X, area.Y + height - 2 * border - 4, picture.Width, rest + 1}
                      : Area{area.X, area.Y + 1, picture.Width, rest};
    seat.PileShown = seat.GraveyardPile.Height >= lowest_pile;
}

// From the bottom up: the turn bar has its rows, and the large card shrinks to what is left.
void PlaceLeftStrip(
    const TableRequest& request, int width, Area preview, int bar_rows, TableLayout& layout)
{
    const int bar_height = bar_rows * request.StepIcon.Height;
    const int prompt_y =
        std::min(int(request.Height * 0.55), request.Height - prompt_height - bar_height);
    layout.Prompt = {0, prompt_y, width, prompt_height};
    const int y = layout.Prompt.Bottom(), stack_x = StackXofs(request.StepIcon.Width);
    layout.Turnbar = {turn_bar_x, y, preview.Width, bar_height};
    layout.Stack = {stack_x, y, width - stack_x - 2, request.Height - y};

    layout.PreviewShown = true;
    while (layout.PreviewShown && preview.Bottom() > prompt_y) {
        preview = PreviewOfHeight(preview.Height - 2);
        layout.PreviewShown = preview.Width >= narrowest_preview;
    }
    layout.Preview = preview;
}

} // namespace

TableLayout LayOutTable(const TableRequest& request)
{
    const int chat_height = request.ChatLineHeight * (request.Seats.IsPlaying() ? 6 : 7) - 4;
    TableLayout layout = {.HandCardSize = request.HandCardSize};
    Area preview;
    int strip_width = 0;
    for (;; --layout.HandCardSize) {
        const int hand_row = request.Seats.HasHandRow() ? CardHeights[layout.HandCardSize] + 14 : 0;
        const int field_bottom = request.Height - (chat_height + hand_row + 4);
        preview = LargestPreview(field_bottom, request.PreviewScale);
        strip_width = std::max(preview.Width, request.PromptButtonsWidth);
        const int left = strip_width + 4;
        layout.Chat = {left, request.Height - chat_height - 1, request.Width - left, chat_height};
        PlaceSeats(request, {left, 0, request.Width - left, field_bottom}, hand_row, layout);
        if (layout.HandCardSize == 0 || EverythingFits(request, layout))
            break;
    }
    for (int seat = 0; seat < request.Seats.NSeats; ++seat)
        PlacePanel(request, layout.Seats[seat]);

    PlaceLeftStrip(request, strip_width, preview, turn_bar_rows, layout);
    if (IsCompactTable(request.Width, request.Height) || layout.Preview.Bottom() > layout.Prompt.Y)
        PlaceLeftStrip(request, strip_width, preview, compact_turn_bar_rows, layout);
    return layout;
}
