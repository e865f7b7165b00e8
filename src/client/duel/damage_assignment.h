#pragma once

#include "base/bytes.h"
#include "client/duel/game_state.h"
#include "client/duel/number_field.h"

// How the player divides a creature's combat damage among its blockers and the attacked player.
// Plain data.
class DamageAssignment {
public:
    // A recipient that is neither a seat nor one of the things is left out.
    DamageAssignment(
        const DamageToAssign& damage, const std::vector<ValdrinThing>& things, int seats);

    // The players first, then the cards.
    const std::vector<NumberField>& Fields() const { return shown_; }

    // An arrow of a field was clicked. The others make up for it, or it stays as it was.
    void Change(int recipient, int value);

    ByteWriter AssignmentPacket() const;

private:
    bool IsPlayer(size_t at) const { return at < players_; }
    bool Tramples() const { return flags_ & DamageToAssign::Tramples; }

    void ShiftDifference(size_t at, int value);
    void GiveAllTo(size_t at);
    void LeaveStop(size_t at, int value);
    void FollowPlayersAmount(int before);
    void HandOut(int64_t rest);
    void Record();

    int source_;
    uint32_t flags_;
    int total_;
    size_t players_ = 0;

    // What is shown departs from the records while the rules widen or close the ranges, and while
    // a trampling creature deals all its damage as if it weren't blocked.
    std::vector<NumberField> recorded_, shown_;
};
