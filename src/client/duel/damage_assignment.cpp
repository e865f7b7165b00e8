#include "client/duel/damage_assignment.h"

#include "net/packet_types.h"

#include <algorithm>

DamageAssignment::DamageAssignment(
    const DamageToAssign& damage, const std::vector<ValdrinThing>& things, int seats)
    : source_(damage.DamageSource), flags_(damage.DamageFlags), total_(damage.DamageTotal)
{
    const ValdrinThing* const source = FindThing(source_, things);
    const bool as_unblocked = source && source->Value(ATTR_ASSIGN_AS_UNBLOCKED);
    const bool may_pass_blockers = as_unblocked && source->Value(ATTR_EXTRA_HIGHLIGHT);

    for (const DamagingInfo& info : damage.Damaging) {
        NumberField field = {info.Recipient, info.Amount, info.Minimum, info.Maximum};
        if (std::ranges::find(recorded_, field.Thing, &NumberField::Thing) != recorded_.end())
            continue;
        if (field.Thing >= 0 && field.Thing < seats) {
            if (may_pass_blockers && source->Value(ATTR_POWER) > field.Maximum)
                field.PlayerStop = source->Value(ATTR_POWER);
            recorded_.insert(recorded_.begin() + ptrdiff_t(players_++), field);
        } else if (FindThing(field.Thing, things)) {
            field.Locked = as_unblocked && damage.Damaging.size() == 2 && !Tramples();
            recorded_.push_back(field);
        }
    }
    shown_ = recorded_;
}

void DamageAssignment::Change(int recipient, int value)
{
    const auto field = std::ranges::find(shown_, recipient, &NumberField::Thing);
    if (field == shown_.end() || field->Value == value)
        return;
    const size_t at = size_t(field - shown_.begin());
    const bool at_stop = field->PlayerStop == value,
               was_at_stop = field->PlayerStop == field->Value;
    const int players_amount = shown_[0].Value;
    if (at_stop)
        GiveAllTo(at);
    else if (was_at_stop)
        LeaveStop(at, value);
    else
        ShiftDifference(at, value);

    if (Tramples() && (at_stop || was_at_stop))
        return; // the records keep the division that he can come back to
    if (Tramples() && IsPlayer(0) && shown_[0].Value != players_amount)
        FollowPlayersAmount(players_amount);
    Record();
}

// To the next one, counted round, who has room for it.
void DamageAssignment::ShiftDifference(size_t at, int value)
{
    const int64_t difference = int64_t(shown_[at].Value) - value;
    for (size_t step = 1; step < shown_.size(); ++step) {
        const size_t next = (at + step) % shown_.size();
        NumberField& other = shown_[next];
        // Damage doesn't begin to trample over by itself while another blocker could take it.
        if (Tramples() && IsPlayer(next) && other.Value == 0 && shown_.size() != 2)
            continue;
        const int64_t amount = other.Value + difference;
        if (amount >= other.Minimum && amount <= other.Maximum) {
            other.Value = int(amount);
            shown_[at].Value = value;
            return;
        }
    }
}

void DamageAssignment::GiveAllTo(size_t at)
{
    for (size_t other = 0; other < shown_.size(); ++other)
        if (other != at)
            shown_[other].Value = shown_[other].Minimum = shown_[other].Maximum = 0;
    shown_[at].Value = *shown_[at].PlayerStop;
}

void DamageAssignment::LeaveStop(size_t at, int value)
{
    const int all = shown_[at].Value;
    shown_ = recorded_;
    shown_[at].Value = value;
    const std::span cards = std::span(shown_).subspan(players_);
    const auto is_empty = [](const NumberField& card) { return card.Value == 0; };
    if (!Tramples() && value == 0 && at == 0 && !cards.empty() &&
        std::ranges::all_of(cards, is_empty))
        cards[0].Value = all;
}

// Each blocker must have its minimum only as long as some damage tramples over.
void DamageAssignment::FollowPlayersAmount(int before)
{
    const int amount = shown_[0].Value;
    const bool divides_anew = before == 0 && shown_.size() > 2;
    int64_t rest = int64_t(total_) - amount;
    for (size_t at = 1; at < shown_.size(); ++at) {
        shown_[at].Minimum = amount == 0 ? 0 : recorded_[at].Minimum;
        shown_[at].Maximum = amount == 0 ? total_ : recorded_[at].Maximum;
        if (divides_anew)
            shown_[at].Value = recorded_[at].Minimum;
        rest -= shown_[at].Value;
    }
    if (divides_anew)
        HandOut(rest);
}

// Point by point round the cards that have room, but as many whole rounds at once as will fit.
void DamageAssignment::HandOut(int64_t rest)
{
    while (rest > 0) {
        std::vector<NumberField*> open;
        int64_t least_room = rest;
        for (NumberField& card : std::span(shown_).subspan(players_)) {
            if (card.Value >= card.Maximum)
                continue;
            open.push_back(&card);
            least_room = std::min(least_room, int64_t(card.Maximum) - card.Value);
        }
        if (open.empty())
            return;
        const int64_t rounds = std::clamp<int64_t>(rest / std::ssize(open), 1, least_room);
        for (NumberField* card : open) {
            const int64_t points = std::min(rounds, rest);
            card->Value = int(card->Value + points);
            rest -= points;
        }
    }
}

void DamageAssignment::Record()
{
    for (size_t at = 0; at < shown_.size(); ++at)
        recorded_[at].Value = shown_[at].Value;
}

ByteWriter DamageAssignment::AssignmentPacket() const
{
    ByteWriter packet = Packet(PacketDamageAssignment);
    packet.U32(uint32_t(source_)).U32(uint32_t(shown_.size()));
    for (const NumberField& field : shown_)
        packet.U32(uint32_t(field.Thing)).U32(uint32_t(field.Value));
    return packet;
}
