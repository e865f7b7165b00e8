#pragma once

#include "client/lobby/rich_room.h"
#include "client/lobby/room_display.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "client/player.h"
#include "client/test_server.h"
#include "practice/server/room_writer.h"

// Keeps the server from opening a duel, which would cover the lobby.
class NoSpectators : public practice::Subject {
public:
    explicit NoSpectators(practice::Server& server) : Subject(server)
    {
        On(PacketWatchGame, &NoSpectators::Swallow);
        On(PacketReplayGame, &NoSpectators::Swallow);
    }

private:
    bool Swallow(practice::User&, ByteReader) { return true; }
};

// A player in the lobby, to whom a test can show rooms of its own.
class LobbyPlayer : public Player {
public:
    explicit LobbyPlayer(const PlayerOptions& options = {}) : Player(options) { SignIn(); }

    static Bytes Written(const RoomState& state)
    {
        return practice::WriteRoomState(state, TheRoomTextCode());
    }

    std::vector<ByteWriter> Packets(const RoomState& state, size_t fragment_size = 8000)
    {
        return practice::RoomPackets(
            Written(state), {state.Head.Number, ++UpdateID, false, fragment_size});
    }

    void ShowRoom(const RoomState& state)
    {
        for (const ByteWriter& packet : Packets(state))
            ServerSends(packet);
    }

    void ToggleView() { Click(The<GUIToggleButton>(Display())); }

    static RoomDisplayWindow* Display() { return MainWindow->Room->Display; }
    static RoomBitmapsWindow* Canvas() { return Display()->Canvas; }

    uint8_t UpdateID = 100;
};

// A room with nothing in it.
inline RoomState BareRoom(uint32_t flags = RoomOpenChat, uint16_t number = 200)
{
    return {
        {.Title = "Bare", .Number = number, .Background = practice::BoardFloor, .Flags = flags}};
}
