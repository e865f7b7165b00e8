#pragma once

#include "base/bytes.h"
#include "base/result.h"

#include <optional>

// Puts together the state of the player's room (room_state.h) from the fragments in which the
// server sends it, whole or as differences from the last one. It knows no windows.

struct RoomFragment {
    enum { Difference = 1, Head = 2, Tail = 4 };

    uint32_t ServerTime = 0;
    uint16_t Room = 0;
    uint8_t Flags = 0;
    uint8_t UpdateID = 0;         // the same in all fragments of an update
    std::optional<ByteView> Data; // nothing when the packet is shorter than it says
};

// The fragment's data are part of the packet.
RoomFragment ReadRoomFragment(ByteView packet);

class RoomIntake {
public:
    static constexpr size_t LargestState = 700'000;

    // Whether the fragment was accepted. The head of another room's state changes `my_room`. `now`
    // is the wall clock.
    Result<bool> Take(const RoomFragment& fragment, uint16_t& my_room, int64_t now);

    // The last state, and whether it has yet to be shown. One that takes longer than two seconds to
    // come is ready every two seconds as far as it has come.
    const Bytes& LastState() const { return last_state_; }
    bool IsPartial() const { return partial_; }
    bool StateWaits() const { return states_waiting_ > 0; }

    // Around showing it.
    void BeginProcessing();
    void EndProcessing(uint16_t room, int64_t now);

    // What has come and what has been shown, for whoever has to find out why a state didn't fit.
    void LogLastState(bool was_hidden) const;

private:
    bool BelongsHere(const RoomFragment& fragment, uint16_t my_room);
    void DropUpdate(const RoomFragment& fragment);
    void KeepState(Bytes state, bool partial);

    Bytes contents_; // of the update that is coming
    int64_t head_time_ = 0;
    int last_update_id_ = -1;
    std::optional<std::pair<uint16_t, uint8_t>> ignored_; // the room and id of a dropped update

    Bytes last_state_;
    bool has_state_ = false, partial_ = false;
    int states_waiting_ = 0;
    int64_t last_process_time_ = 0;

    struct Diagnosis {
        int Count = 0, Room = 0, Size = 0;
        uint32_t Checksum = 0;
    } received_, processed_;
    uint8_t flags_received_ = 0, id_received_ = 0, id_received_before_ = 0;
};
