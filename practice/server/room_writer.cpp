#include "practice/server/room_writer.h"

#include "client/lobby/room_intake.h"
#include "client/lobby/room_text_code.h"
#include "net/packet_types.h"
#include "platform/os_clock.h"

#include <algorithm>

namespace practice {

namespace {

ByteWriter& WriteID(ByteWriter& writer, uint64_t id)
{
    return writer.U32(uint32_t(id)).U32(uint32_t(id >> 32));
}

void WriteHead(ByteWriter& writer, const RoomHead& head)
{
    writer.Text(head.Title).Text(head.HelpPage).U16(head.Number).U32(head.Background);
    writer.U32(head.Flags).U32(head.Capabilities).U16(head.MinPlayers).U16(head.MaxPlayers);
    writer.U16(uint16_t(head.GameTypes.size()));
    for (const uint16_t code : head.GameTypes)
        writer.U16(code);
}

ByteWriter& WriteItem(ByteWriter& writer, RoomContentType type, const RoomItem& item)
{
    writer.U8(type).U32(item.Flags).U8(item.Action).U16(uint16_t(item.X)).U16(uint16_t(item.Y));
    writer.U32(item.First).U32(item.Second);
    return WriteID(writer, item.ID).Text(item.Link);
}

void WritePicture(ByteWriter& writer, const BitmapItem& picture)
{
    WriteItem(writer, ROOMCONTENT_BITMAP, picture.Item);
    writer.U32(picture.Base).U8(picture.Kind).U8(uint8_t(picture.Frames.size()));
    for (const AnimFrame& frame : picture.Frames)
        writer.U8(frame.Offset);
    for (const AnimFrame& frame : picture.Frames)
        writer.U16(uint16_t(frame.Duration));
    writer.U8(picture.WaitsFor != 0);
    if (picture.WaitsFor)
        WriteID(writer, picture.WaitsFor);
    writer.Text(picture.HelpText);
}

} // namespace

void WriteCodedText(ByteWriter& writer, std::string_view text, const RoomTextCode& code)
{
    uint64_t bits = 0;
    int count = 1; // the top bit of the first word is not used
    for (const char character : std::string(text) + '\0') {
        const RoomTextCode::Word word = code.WordOf(uint8_t(character));
        bits = bits << word.Length | word.Bits;
        count += word.Length;
        if (count >= 32) {
            count -= 32;
            writer.U32(uint32_t(bits >> count));
        }
    }
    if (count > 0)
        writer.U32(uint32_t(bits << (32 - count)));
    writer.U8(0);
}

Bytes WriteRoomState(const RoomState& state, const RoomTextCode& code)
{
    ByteWriter writer;
    WriteHead(writer, state.Head);
    for (const BitmapItem& picture : state.Pictures)
        WritePicture(writer, picture);
    for (const auto& [item, text] : state.Texts)
        WriteItem(writer, ROOMCONTENT_TEXT, item).Text(text);
    for (const auto& [item, label] : state.Buttons)
        WriteItem(writer, ROOMCONTENT_BUTTON, item).Text(label);
    for (const SpreadSheetHeaderItem& table : state.Tables) {
        WriteItem(writer, ROOMCONTENT_SPREADSHEET_HEADER, table.Item).U8(0);
        WriteCodedText(writer, table.Titles, code);
        for (const auto& [item, cells] : table.Rows)
            WriteCodedText(WriteItem(writer, ROOMCONTENT_SPREADSHEET_ENTRY, item), cells, code);
    }
    return writer.Written();
}

std::vector<ByteWriter> RoomPackets(ByteView contents, const RoomUpdate& update)
{
    std::vector<ByteWriter> packets;
    do {
        const size_t size = std::min(contents.size(), update.FragmentSize);
        const int flags = (update.IsDifference ? RoomFragment::Difference : 0) |
                          (packets.empty() ? RoomFragment::Head : 0) |
                          (size == contents.size() ? RoomFragment::Tail : 0);
        ByteWriter& packet = packets.emplace_back(Packet(PacketRoomContents));
        packet.U32(uint32_t(size)).U32(uint32_t(platform::WallTime())).U16(update.Room);
        packet.U8(uint8_t(flags)).U8(update.ID).Raw(contents.first(size));
        contents = contents.subspan(size);
    } while (!contents.empty());
    return packets;
}

} // namespace practice
