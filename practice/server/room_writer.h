#pragma once

#include "client/lobby/room_state.h"

#include <string_view>

// The server's side of a room's contents: a state as bytes, and those as packets.

namespace practice {

void WriteCodedText(ByteWriter& writer, std::string_view text, const RoomTextCode& code);

// Pictures, texts, buttons, then each table with its rows.
Bytes WriteRoomState(const RoomState& state, const RoomTextCode& code);

struct RoomUpdate {
    uint16_t Room;
    uint8_t ID; // differs from that of the update before
    bool IsDifference = false;
    size_t FragmentSize = 8000;
};
std::vector<ByteWriter> RoomPackets(ByteView contents, const RoomUpdate& update);

} // namespace practice
