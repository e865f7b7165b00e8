#pragma once

#include "base/bytes.h"
#include "client/duel/game_state.h"
#include "client/duel/number_field.h"
#include "client/duel/question.h"

// One action of a card on its way to the server: the player gives it its targets, their shares of a
// divided amount and its extra mana, as far as it wants them. Plain data.
//
// The server lists the candidates for each group of targets. The client only narrows these lists:
// to must-targets, and to the things of one controller. A target is a thing's id or a seat.
class Targeting {
public:
    // `things` are those of the state in which the card offers the action.
    Targeting(
        int thing_id, uint32_t action_id, const AttrList& card, bool with_control_key,
        const std::vector<ValdrinThing>& things);

    enum class Step { Targets, ExtraMana, Complete };
    Step Now() const { return step_; }
    Question Asks() const;

    // Those that may be chosen next.
    std::vector<int> LegalTargets() const;
    const std::vector<int>& Targets() const { return targets_; }

    // What isn't offered now is refused, and changes nothing.
    bool AddTarget(int target);
    bool DropOn(int target); // the first target; it is the only one if that will do
    bool FinishTargetting();
    bool AddAnExtraMana(uint32_t mana_bit);

    // One for each target while an amount is being divided. A change moves one point.
    std::vector<NumberField> Shares() const;
    void ChangeShare(int target, int value);

    ManaAmounts ExtraMana() const; // as picked so far

    ByteWriter ActionPacket() const;

private:
    struct Candidate {
        int Target;
        bool IsMust;
        int Controller; // -1 for a seat, and where it isn't known or doesn't matter
    };
    struct Group {
        int Minimum, Maximum;
        std::vector<Candidate> Candidates;
    };
    struct Slot {
        size_t Group;
        int Index; // in its group
    };

    const AttrList& GroupAttributes(size_t group) const;
    std::optional<Slot> NextSlot() const;
    bool IsChosen(int target) const;
    std::vector<Candidate> MustTargets() const;
    bool LacksMustTarget() const;
    bool MustTargetIsDue(const Group& group) const;
    int64_t RunTotal() const;
    int RequiredController() const;
    std::optional<size_t> DonorFor(size_t at) const;
    bool HasRoomForATarget() const;
    std::string Prompt(const Slot& slot) const;
    void EndTargets();

    int thing_id_;
    uint32_t action_id_;
    AttrList action_;
    bool with_control_key_;
    std::vector<Group> groups_;
    bool divides_ = false;
    size_t extra_mana_needed_ = 0;

    Step step_ = Step::Complete;
    bool may_finish_ = false, last_was_dropped_ = false;
    std::vector<int> targets_, shares_;
    std::vector<int> extra_mana_; // kinds, in the order of picking
};

// Whether the action's list for this group, or for any, names the target.
bool IsCandidate(int target, const AttrList& action, std::optional<int> group = {});

// What any of a card's actions could have as its first target.
std::vector<int> GetValidTargets(const AttrList& card);
