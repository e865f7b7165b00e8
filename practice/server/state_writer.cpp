#include "practice/server/state_writer.h"

#include "base/memory.h"
#include "cards/packed_attributes.h"
#include "net/packet_types.h"

#include <algorithm>
#include <bit>

namespace practice {

namespace {

// Passes over some of the old bytes and copies the next.
void WriteCopy(ByteWriter& script, size_t passed, size_t copied)
{
    while (passed > 0 || copied > 0) {
        const size_t pass = std::min<size_t>(passed, INT16_MAX);
        const size_t copy = pass < passed ? 0 : std::min<size_t>(copied, UINT16_MAX);
        script.U8(0).U16(uint16_t(copy)).U16(uint16_t(pass));
        passed -= pass;
        copied -= copy;
    }
}

// The equal start, the new middle and the equal end.
Bytes Difference(ByteView old, ByteView now)
{
    const size_t start = size_t(std::ranges::mismatch(old, now).in1 - old.begin());
    size_t end = 0;
    while (start + end < std::min(old.size(), now.size()) && old.rbegin()[end] == now.rbegin()[end])
        ++end;
    const ByteView middle = now.subspan(start, now.size() - start - end);

    ByteWriter script;
    WriteCopy(script, 0, start);
    script.U8(0x80).U8(0).U16(uint16_t(middle.size())).U8(uint8_t(middle.size() >> 16)).Raw(middle);
    WriteCopy(script, old.size() - start - end, end);
    return script.Written();
}

} // namespace

StateWriter& StateWriter::Add(StateElement type, ByteWriter& element)
{
    const Bytes& bytes = element.At(0).U32(uint32_t(element.Written().size())).U32(type).Written();
    Elements.insert(Elements.end(), bytes.begin(), bytes.end());
    ++ElementCount;
    return *this;
}

StateWriter& StateWriter::Add(const PlayerStatus& status)
{
    ByteWriter element;
    for (size_t at = 0; const SeatStatus& seat : status.Seats) {
        element.At(8 + 2 * at).U16(uint16_t(seat.Life));
        element.At(40 + 2 * at).U16(uint16_t(seat.HandSize));
        element.At(72 + 2 * at).U16(uint16_t(seat.LibrarySize));
        element.At(104 + 2 * at).U16(uint16_t(seat.GraveyardSize));
        element.At(136 + at).U8(uint8_t(seat.DamageColour));
        element.At(153 + 13 * at++).Text(seat.Background, 13);
    }
    return Add(ElementPlayerStatus, element.At(152).U8(uint8_t(status.ActivePlayer)));
}

StateWriter& StateWriter::Add(const TurnStep& step)
{
    ByteWriter element;
    element.At(8).U32(step.Turn).U32(step.Stage).U32(step.PromptFlags);
    return Add(ElementTurnStep, element.U8(step.Minimum).U8(step.Maximum).Text(step.Text));
}

StateWriter& StateWriter::Add(const ManaPool& pool)
{
    ByteWriter element;
    element.At(8).U32(pool.Seat);
    for (const int amount : pool.Amounts)
        element.U32(amount);
    return Add(ElementMana, element);
}

StateWriter& StateWriter::Add(const SeatAnimation& animation)
{
    ByteWriter element;
    element.At(8).U32(animation.ID).Text(animation.Texture, 50).U8(uint8_t(animation.Seat));
    element.U8(uint8_t(animation.FirstFrame)).U8(uint8_t(animation.LastFrame));
    element.U8(uint8_t(animation.FrameDelay)).U8(uint8_t(animation.TicksPerFrame));
    element.At(68).U32(animation.AnimFlags);
    element.U32(std::bit_cast<uint32_t>(animation.PosX));
    element.U32(std::bit_cast<uint32_t>(animation.PosY));
    return Add(ElementAnimation, element);
}

StateWriter& StateWriter::Add(const DamageToAssign& damage)
{
    ByteWriter element;
    element.At(8).U32(damage.DamageSource).U32(damage.DamageFlags).U32(damage.DamageTotal);
    element.U32(uint32_t(damage.Damaging.size()));
    for (const DamagingInfo& info : damage.Damaging)
        element.U32(info.Recipient).U32(info.Amount).U32(info.Minimum).U32(info.Maximum);
    return Add(ElementDamage, element);
}

StateWriter& StateWriter::AddThing(const AttrList& attributes, int from_zone)
{
    ByteWriter element;
    PackAttrList(element.At(8).U32(from_zone), attributes);
    return Add(ElementThing, element);
}

std::vector<Bytes>
StatePackets(const StateWriter& state, int slot, const Bytes* base, size_t fragment_size)
{
    const Bytes all = base ? Difference(*base, state.Elements) : state.Elements;
    ByteWriter header = Packet(PacketGameState);
    for (const int ticks : state.Clocks.Ticks)
        header.U32(ticks);
    header.U32(state.Clocks.RunningSeat).At(56).U32(uint32_t(state.Elements.size()));
    header.U32(state.ElementCount).U32(slot).U32(ChecksumMemory(state.Elements));
    header.U32(base ? ChecksumMemory(*base) : 0).U8(state.Waits);

    std::vector<Bytes> packets;
    ByteView rest = all;
    do {
        const ByteView fragment = rest.first(std::min(fragment_size, rest.size()));
        rest = rest.subspan(fragment.size());
        const int flags = (base ? StateIsDifference : 0) |
                          (packets.empty() ? StateFirstFragment : 0) |
                          (rest.empty() ? StateLastFragment : 0);
        ByteWriter packet = header;
        packet.U8(uint8_t(flags)).Raw(fragment).At(52).U32(uint32_t(fragment.size()));
        packets.push_back(packet.Written());
    } while (!rest.empty());
    return packets;
}

std::vector<Bytes> StateSlotRing::PacketsOf(const StateWriter& state)
{
    Bytes& slot = slots_[next_];
    std::vector<Bytes> packets = StatePackets(state, next_, slot.empty() ? nullptr : &slot);
    slot = state.Elements;
    next_ = (next_ + 1) % StateSlots;
    return packets;
}

} // namespace practice
