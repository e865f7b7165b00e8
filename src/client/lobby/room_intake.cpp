#include "client/lobby/room_intake.h"

#include "base/diff_script.h"
#include "base/log.h"
#include "base/memory.h"
#include "base/text_format.h"

#include <utility>

namespace {

// A clock that was set back makes it long ago.
bool IsTwoSecondsAgo(int64_t time, int64_t now)
{
    return uint64_t(now - time) >= 2;
}

} // namespace

RoomFragment ReadRoomFragment(ByteView packet)
{
    ByteReader reader(packet);
    const uint32_t size = reader.At(12).U32();
    RoomFragment fragment;
    fragment.ServerTime = reader.U32();
    fragment.Room = reader.U16();
    fragment.Flags = reader.U8();
    fragment.UpdateID = reader.U8();
    const ByteView data = reader.Raw(size);
    if (reader.Ok())
        fragment.Data = data;
    return fragment;
}

Result<bool> RoomIntake::Take(const RoomFragment& fragment, uint16_t& my_room, int64_t now)
{
    ++received_.Count;
    received_.Room = fragment.Room;
    flags_received_ = fragment.Flags;
    id_received_before_ = std::exchange(id_received_, fragment.UpdateID);

    if (!BelongsHere(fragment, my_room))
        return false;
    if (fragment.Flags & RoomFragment::Head) {
        my_room = fragment.Room;
        head_time_ = now;
        contents_.clear();
        ignored_.reset();
    }
    if (!fragment.Data || contents_.size() + fragment.Data->size() > LargestState) {
        Log("The contents of room %d are longer than they can be", fragment.Room);
        DropUpdate(fragment);
        return false;
    }
    last_update_id_ = fragment.UpdateID;
    contents_.insert(contents_.end(), fragment.Data->begin(), fragment.Data->end());

    const bool difference = fragment.Flags & RoomFragment::Difference;
    if (!(fragment.Flags & RoomFragment::Tail)) {
        const bool whole_one_waits = StateWaits() && !partial_;
        if (!difference && !whole_one_waits && IsTwoSecondsAgo(head_time_, now) &&
            IsTwoSecondsAgo(last_process_time_, now))
            KeepState(contents_, true);
        return true;
    }
    Bytes contents = std::exchange(contents_, {});
    if (!difference)
        KeepState(std::move(contents), false);
    else if (!has_state_)
        return Error{SPrintF("Got a diff packet for room %d with no last state!", fragment.Room)};
    else if (auto state = ApplyDiffs2(last_state_, contents, LargestState))
        KeepState(std::move(*state), false);
    else
        Log("The differences for room %d are damaged", fragment.Room);
    return true;
}

bool RoomIntake::BelongsHere(const RoomFragment& fragment, uint16_t my_room)
{
    const bool head = fragment.Flags & RoomFragment::Head;
    const bool tail = fragment.Flags & RoomFragment::Tail;
    if (fragment.Room != my_room) {
        if (!head && !tail)
            Log("WARNING: Recieved Non-Head, Non-Tail portion of room contents first!!!");
        return head;
    }
    if (head && fragment.UpdateID == last_update_id_) {
        Log("Already Recieved RoomContents Header for room %d", fragment.Room);
        DropUpdate(fragment);
        return false;
    }
    if (!head && ignored_ == std::pair(fragment.Room, fragment.UpdateID)) {
        DropUpdate(fragment);
        return false;
    }
    return true;
}

// Up to its tail.
void RoomIntake::DropUpdate(const RoomFragment& fragment)
{
    contents_.clear();
    ignored_ = {fragment.Room, fragment.UpdateID};
    if (fragment.Flags & RoomFragment::Tail)
        ignored_.reset();
}

void RoomIntake::KeepState(Bytes state, bool partial)
{
    last_state_ = std::move(state);
    has_state_ = true;
    partial_ = partial;
    ++states_waiting_;
    received_.Size = int(last_state_.size());
    received_.Checksum = ChecksumMemory(last_state_);
}

void RoomIntake::BeginProcessing()
{
    ++processed_.Count;
    processed_.Size = int(last_state_.size());
    processed_.Checksum = ChecksumMemory(last_state_);
    if (processed_.Checksum != received_.Checksum)
        Log("Checksum Mismatch in ProcessRoomState !!!");
}

void RoomIntake::EndProcessing(uint16_t room, int64_t now)
{
    processed_.Room = room;
    states_waiting_ = 0;
    last_process_time_ = now;
}

void RoomIntake::LogLastState(bool was_hidden) const
{
    Log("ROOMCONTENT ERROR LOGS");
    Log("Num Packets received while disabled = %d", was_hidden ? states_waiting_ : 0);
    Log("ncontentsreceived = %d,   ncontentsprocessed = %d", received_.Count, processed_.Count);
    Log("RoomID for last pkt received = %d,  RoomID for last pkt processed = %d", received_.Room,
        processed_.Room);
    Log("LastStateSize received = %d, LastStateSize processed = %d", received_.Size,
        processed_.Size);
    if (flags_received_ & RoomFragment::Difference)
        Log("Last Pkt Received contains diffs");
    else
        Log("Last Pkt Received DOES NOT contain diffs");
    if (flags_received_ & RoomFragment::Head)
        Log("Last Pkt Received contains HEAD");
    if (flags_received_ & RoomFragment::Tail)
        Log("Last Pkt Received contains TAIL");
    Log("LastChecksumReceived = %d -   LastChecksumProcessed = %d", int(received_.Checksum),
        int(processed_.Checksum));
    Log("LogLastUpdateIDReceived = %d,  LogPreviousUpdateIDReceived = %d", id_received_,
        id_received_before_);
}
