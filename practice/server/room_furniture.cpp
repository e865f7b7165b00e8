#include "practice/server/room_furniture.h"

#include "gfx/text_markup.h"

namespace practice {

namespace {

constexpr uint32_t second = 64; // ticks

RoomItem Placed(RoomItem item, Spot spot)
{
    item.Flags |= ItemCentredOnCanvas;
    item.X = int16_t(spot.X);
    item.Y = int16_t(spot.Y);
    return item;
}

BitmapItem& AddPicture(RoomState& state, const RoomItem& item, Spot spot, int number)
{
    BitmapItem& picture = state.Pictures.emplace_back();
    picture.Item = Placed(item, spot);
    picture.Base = number;
    return picture;
}

// It does what its picture does.
void AddTiedText(RoomState& state, RoomItem picture, RoomItemFlag side, const std::string& text)
{
    picture.Flags = ItemCentredOnCanvas | TextCentred | side;
    state.Texts.push_back({picture, text});
}

// Everybody rests for a time of his own, so that no two keep step.
std::vector<AnimFrame> Gesture(uint32_t user_id)
{
    std::vector<AnimFrame> frames = {{RestingFrame, (14 + user_id % 9) * second}};
    for (uint8_t frame = FirstGestureFrame; frame <= LastGestureFrame; ++frame)
        frames.push_back({frame, second / 6});
    return frames;
}

void AddPerson(RoomState& state, const RoomPerson& person, const Table& table, int pose, Spot spot)
{
    const uint64_t table_id = table.Item.LowID();
    const RoomItem item = {.Flags = PictureRandomPhase, .ID = table_id << 32 | person.ID};
    const int first_frame = AvatarFrameNumber(person.Avatar, pose, RestingFrame);
    BitmapItem& figure = AddPicture(state, item, spot, first_frame / 100);
    figure.Kind = PictureOfPerson;
    figure.Frames = Gesture(person.ID);
    figure.HelpText = MarkupOf(person.Name + (person.Motto.empty() ? "" : "\n" + person.Motto));
    const bool faces_viewer = pose < 2;
    // Below the near chairs a name would run into the table's caption.
    const RoomItemFlag near_side = table.Caption.empty() ? TextAtBottom : TextAtMiddle;
    AddTiedText(
        state, figure.Item, faces_viewer ? TextAbove : near_side, "@W@z" + MarkupOf(person.Name));
}

} // namespace

BitmapItem& AddThing(RoomState& state, const RoomPicture& thing, Spot spot)
{
    BitmapItem& picture =
        AddPicture(state, {}, {spot.X - thing.FootX, spot.Y - thing.FootY}, thing.Number);
    if (thing.Frames > 1) {
        picture.Item.Flags |= PictureRandomPhase;
        picture.Frames = {{0, 25 * second}, {1, 3 * second}};
    }
    return picture;
}

void AddSignpost(RoomState& state, const Signpost& signpost, Spot spot)
{
    constexpr uint64_t signpost_ids = uint64_t(1) << 32; // no table has the id 1
    BitmapItem& picture = AddThing(state, signpost.Sign, spot);
    picture.Item.Action = signpost.Action;
    picture.Item.First = signpost.Goal;
    picture.Item.ID = signpost_ids | signpost.Goal;
    picture.HelpText = signpost.Help;
    AddTiedText(state, picture.Item, TextAtBottom, "@Y@z" + signpost.Name);
}

void AddTable(RoomState& state, const Table& table, Spot origin)
{
    const Spot top = {origin.X, origin.Y + TableYOffset(table.Seats)};
    BitmapItem& picture = AddPicture(state, table.Item, top, TableNumber(table.Seats, table.Kind));
    picture.Kind = PictureOfTable;
    picture.HelpText = table.Help;

    for (int turn = 0; turn < table.Seats; ++turn) {
        const size_t seat = SeatInDrawingOrder(turn, table.Seats);
        const int entry = SeatEntry(int(seat), table.Seats), pose = AvatarSeats[entry];
        const Spot spot = {origin.X + SeatXOffsets[entry], origin.Y + SeatYOffsets[entry]};
        if (seat < table.People.size() && table.People[seat].ID)
            AddPerson(state, table.People[seat], table, pose, spot);
        else
            AddPicture(state, table.Item, spot, ChairNumber(pose)).HelpText = table.Help;
    }
    if (!table.Caption.empty())
        AddTiedText(state, table.Item, TextAtBottom, "@Y@z" + table.Caption);
}

} // namespace practice
