#include "client/lobby/room_state.h"

#include "base/text.h"
#include "base/text_format.h"
#include "client/lobby/room_text_code.h"

namespace {

constexpr const char* support_address = "support@brakken.example";

constexpr const char* type_names[] = {
    "ROOMCONTENT_BITMAP", "ROOMCONTENT_TEXT", "ROOMCONTENT_SPREADSHEET_HEADER",
    "ROOMCONTENT_SPREADSHEET_ENTRY", "ROOMCONTENT_BUTTON"};

// Unlike a packet's text, this one must have its end.
std::string ReadText(ByteReader& reader)
{
    const size_t start = reader.Position();
    std::string text = reader.Text();
    reader.At(start + StrBytes(text));
    return text;
}

std::string ReadCodedText(ByteReader& reader, const RoomTextCode& code)
{
    std::string text = code.Decode(reader);
    if (CalcFreq && reader.Ok())
        CountText(*CalcFreq, text);
    return text;
}

uint64_t ReadID(ByteReader& reader)
{
    const uint64_t low = reader.U32();
    return low | uint64_t(reader.U32()) << 32;
}

RoomHead ReadHead(ByteReader& reader)
{
    RoomHead head;
    head.Title = ReadText(reader);
    head.HelpPage = ReadText(reader);
    head.Number = reader.U16();
    head.Background = reader.U32();
    head.Flags = reader.U32();
    head.Capabilities = reader.U32();
    head.MinPlayers = reader.U16();
    head.MaxPlayers = reader.U16();
    for (int count = reader.U16(); count > 0 && reader.Ok(); --count)
        head.GameTypes.push_back(reader.U16());
    return head;
}

RoomItem ReadItem(ByteReader& reader)
{
    RoomItem item;
    item.Flags = reader.U32();
    item.Action = reader.U8();
    item.X = reader.I16();
    item.Y = reader.I16();
    item.First = reader.U32();
    item.Second = reader.U32();
    item.ID = ReadID(reader);
    item.Link = ReadText(reader);
    return item;
}

BitmapItem ReadPicture(ByteReader& reader, RoomItem item)
{
    BitmapItem picture;
    picture.Item = std::move(item);
    picture.Base = reader.U32();
    picture.Kind = reader.U8();
    picture.Frames.resize(reader.U8());
    for (AnimFrame& frame : picture.Frames)
        frame.Offset = reader.U8();
    for (AnimFrame& frame : picture.Frames)
        frame.Duration = reader.U16();
    if (reader.U8())
        picture.WaitsFor = ReadID(reader);
    picture.HelpText = ReadText(reader);
    return picture;
}

// Adds the item to the state if it is whole.
void ReadContent(ByteReader& reader, uint8_t type, const RoomTextCode& code, RoomState& state)
{
    const auto keep = [&]<class Item>(std::vector<Item>& items, Item item) {
        if (reader.Ok())
            items.push_back(std::move(item));
    };
    RoomItem item = ReadItem(reader);
    switch (type) {
    case ROOMCONTENT_BITMAP:
        keep(state.Pictures, ReadPicture(reader, std::move(item)));
        break;
    case ROOMCONTENT_TEXT:
        keep(state.Texts, {std::move(item), ReadText(reader)});
        break;
    case ROOMCONTENT_SPREADSHEET_HEADER:
        reader.Skip(1); // a byte that means nothing to the client
        keep(state.Tables, {std::move(item), ReadCodedText(reader, code), {}});
        break;
    case ROOMCONTENT_SPREADSHEET_ENTRY: {
        std::string cells = ReadCodedText(reader, code);
        if (!state.Tables.empty())
            keep(state.Tables.back().Rows, {std::move(item), std::move(cells)});
        break;
    }
    case ROOMCONTENT_BUTTON:
        keep(state.Buttons, {std::move(item), ReadText(reader)});
        break;
    }
}

} // namespace

uint32_t BitmapItem::PictureNumber(size_t frame) const
{
    const uint32_t base = Kind == PictureOfPerson ? Base * 100 : Base;
    return base + (frame < Frames.size() ? Frames[frame].Offset : 0);
}

Result<RoomState> ReadRoomState(ByteView bytes, bool partial, const RoomTextCode& code)
{
    ByteReader reader(bytes);
    RoomState state;
    state.Head = ReadHead(reader);
    if (!reader.Ok())
        return Error{"RoomContents - statesize mismatch- last content type is 0"};

    while (reader.Ok() && reader.Left() > 0) {
        const uint8_t type = reader.U8();
        if (type < ROOMCONTENT_BITMAP || type > ROOMCONTENT_BUTTON)
            return Error{SPrintF(
                "unknown roomcontent type %d - please copy current game.log file and email it to "
                "%s",
                type, support_address)};
        ReadContent(reader, type, code, state);
        if (!reader.Ok() && !partial)
            return Error{SPrintF("RoomContents - statesize mismatch- %s", type_names[type - 1])};
    }
    if (partial)
        state.Buttons.clear();
    return state;
}
