#include "client/duel/state_store.h"

#include "base/diff_script.h"
#include "base/memory.h"
#include "base/text_format.h"

namespace {

constexpr size_t largest_state = 16 << 20;

struct StatePacket {
    uint16_t TransportChecksum;
    GameClocks Clocks;
    uint32_t CompleteSize, ElementCount, Slot, Checksum, BaseChecksum;
    bool Waits;
    uint8_t Flags;
    ByteView Fragment;
};

std::optional<StatePacket> ReadStatePacket(ByteView bytes)
{
    ByteReader reader(bytes);
    StatePacket packet;
    packet.TransportChecksum = reader.At(8).U16();
    reader.At(12);
    for (int& ticks : packet.Clocks.Ticks)
        ticks = reader.I32();
    packet.Clocks.RunningSeat = reader.I32();
    const uint32_t fragment_size = reader.At(52).U32();
    packet.CompleteSize = reader.U32();
    packet.ElementCount = reader.U32();
    packet.Slot = reader.U32();
    packet.Checksum = reader.U32();
    packet.BaseChecksum = reader.U32();
    packet.Waits = reader.U8() != 0;
    packet.Flags = reader.U8();
    packet.Fragment = reader.Raw(fragment_size);
    if (!reader.Ok())
        return {};
    return packet;
}

Result<Bytes>
ApplyDifference(const std::optional<Bytes>& base, ByteView script, const StatePacket& packet)
{
    if (!base)
        return Error{"Got a game state diff packet with no last state"};
    if (ChecksumMemory(*base) != packet.BaseChecksum)
        return Error{"ERROR: last state checksum doesn't match"};
    if (packet.CompleteSize > largest_state)
        return DamagedState("it is too large");
    std::optional<Bytes> state = ApplyDiffs2(*base, script, largest_state);
    if (!state || state->size() != packet.CompleteSize)
        return Error{StringPrintF(
            "ERROR: ApplyDiffs2 in duel.cpp: BufSize!=UndiffedBufferSize %d %d",
            state ? int(state->size()) : -1, int(packet.CompleteSize))};
    return std::move(*state);
}

} // namespace

Error DamagedState(const std::string& what)
{
    return {"ERROR: damaged game state: " + what};
}

Result<std::optional<StoredState>> StateStore::Take(ByteView bytes)
{
    const std::optional<StatePacket> packet = ReadStatePacket(bytes);
    if (!packet)
        return DamagedState("a fragment is longer than its packet");
    if (packet->Flags & StateFirstFragment)
        fragments_.clear();
    if (fragments_.size() + packet->Fragment.size() > largest_state)
        return DamagedState("it is too large");
    fragments_.insert(fragments_.end(), packet->Fragment.begin(), packet->Fragment.end());
    if (!(packet->Flags & StateLastFragment))
        return std::optional<StoredState>();

    if (packet->Slot >= slots_.size())
        return DamagedState(StringPrintF("there is no slot %u", packet->Slot));
    std::optional<Bytes>& slot = slots_[packet->Slot];
    Result<Bytes> state = packet->Flags & StateIsDifference
                              ? ApplyDifference(slot, fragments_, *packet)
                              : Result<Bytes>(fragments_);
    if (!state)
        return Error{state.Reason()};
    if (const uint32_t checksum = ChecksumMemory(*state); checksum != packet->Checksum)
        return Error{StringPrintF(
            "ERROR: game state checksum doesn't match %x %x", packet->TransportChecksum, checksum)};
    slot = std::move(*state);
    return std::optional(StoredState{*slot, packet->ElementCount, packet->Clocks, packet->Waits});
}
