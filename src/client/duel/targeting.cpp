#include "client/duel/targeting.h"

#include "base/localised_text.h"
#include "base/text_format.h"
#include "cards/attribute_families.h"
#include "net/packet_types.h"

#include <algorithm>

namespace {

// What the packet has room for: its counts are bytes, and 256 numbers follow them.
constexpr size_t most_of_a_kind = 255, most_numbers = 256;
constexpr uint8_t without_control_key = 0x1, with_amounts = 0x2;

constexpr int nobody = -1;
constexpr uint32_t all_colours = 0x1F; // of ATTR_EXTRA_MANA_COLOURS, from black on

bool Contains(const std::vector<int>& targets, int target)
{
    return std::ranges::find(targets, target) != targets.end();
}

bool IsPlayer(int target)
{
    return target >= 0 && target < MostSeats;
}

int ControllerOf(int target, const std::vector<ValdrinThing>& things)
{
    const ValdrinThing* const thing = IsPlayer(target) ? nullptr : FindThing(target, things);
    return thing ? thing->Value(ATTR_CONTROLLER, nobody) : nobody;
}

std::string ChooseTargetsString(size_t chosen)
{
    constexpr const char* ordinalstrs[] = {
        "Choose first target.",   "Choose second target.", "Choose third target.",
        "Choose fourth target.",  "Choose fifth target.",  "Choose sixth target.",
        "Choose seventh target.",
    };
    if (chosen < std::size(ordinalstrs))
        return std::string(GetString(ordinalstrs[chosen]));
    return SPrintF(GetFormat("Choose target #%d."), int(chosen + 1));
}

} // namespace

Targeting::Targeting(
    int thing_id, uint32_t action_id, const AttrList& card, bool with_control_key,
    const std::vector<ValdrinThing>& things)
    : thing_id_(thing_id), action_id_(action_id),
      action_(CloneAttributeList(GetAttrValueList(action_id, card))),
      with_control_key_(with_control_key)
{
    const bool same_controller = GetAttrValue(ATTR_SAME_CONTROLLER, 0, GroupAttributes(0));
    for (uint32_t number = 0; !GroupAttributes(number).empty(); ++number) {
        Group group = {
            .Minimum = GetAttrValue(ATTR_GROUP_MIN, 0, GroupAttributes(number)),
            .Maximum = std::max(GetAttrValue(ATTR_GROUP_MAX, 0, GroupAttributes(number)), 0),
        };
        const AttrList& list = GetAttrValueList(ATTR_TARGET_CANDIDATES + number, action_);
        for (uint32_t must_id = ATTR_MUST_TARGET; const int target : TargetsIn(list)) {
            const int must = GetAttrValue(must_id++, 0, list);
            group.Candidates.push_back(
                {target, must != 0 && must == target,
                 same_controller ? ControllerOf(target, things) : nobody});
        }
        groups_.push_back(std::move(group));
    }

    const int extra_mana = std::max(GetAttrValue(ATTR_EXTRA_MANA, 0, action_), 0);
    if (groups_.empty() ? extra_mana == 0 : groups_[0].Maximum == 0)
        return;
    extra_mana_needed_ = std::min(size_t(extra_mana), most_of_a_kind);
    divides_ = GetAttrValue(ATTR_DIVIDED, 0, action_);
    step_ = groups_.empty() ? Step::ExtraMana : Step::Targets;
    may_finish_ = !groups_.empty() && groups_[0].Minimum == 0 && !LacksMustTarget();
}

// Which targets are legal

const AttrList& Targeting::GroupAttributes(size_t group) const
{
    return GetAttrValueList(ATTR_TARGET_GROUP + uint32_t(group), action_);
}

// The groups are filled one after the other, each up to its maximum.
std::optional<Targeting::Slot> Targeting::NextSlot() const
{
    int index = int(targets_.size());
    for (size_t group = 0; group < groups_.size(); ++group) {
        if (index < groups_[group].Maximum)
            return Slot{group, index};
        index -= groups_[group].Maximum;
    }
    return {};
}

bool Targeting::IsChosen(int target) const
{
    return Contains(targets_, target);
}

// The action has must-targets, and none of them is chosen.
bool Targeting::LacksMustTarget() const
{
    const std::vector<Candidate> musts = MustTargets();
    const auto is_chosen = [this](const Candidate& must) { return IsChosen(must.Target); };
    return !musts.empty() && std::ranges::none_of(musts, is_chosen);
}

std::vector<Targeting::Candidate> Targeting::MustTargets() const
{
    std::vector<Candidate> musts;
    for (const Group& group : groups_)
        std::ranges::copy_if(group.Candidates, std::back_inserter(musts), &Candidate::IsMust);
    return musts;
}

// The last free place of the run belongs to a must-target.
bool Targeting::MustTargetIsDue(const Group& group) const
{
    const auto is_chosen = [this](const Candidate& each) { return IsChosen(each.Target); };
    return LacksMustTarget() && std::ranges::any_of(group.Candidates, &Candidate::IsMust) &&
           std::ranges::count_if(group.Candidates, is_chosen) == RunTotal() - 1;
}

// The run is the first group with those right after it that target the same kind of thing.
int64_t Targeting::RunTotal() const
{
    const auto kind = [this](size_t group) -> const AttrList& {
        return GetAttrValueList(ATTR_GROUP_KIND, GroupAttributes(group));
    };
    int64_t total = groups_[0].Maximum;
    for (size_t next = 1; next < groups_.size() && AttributeMatch(kind(next - 1), kind(next));
         ++next)
        total += groups_[next].Maximum;
    return total;
}

// The seat that must control all further targets, if any.
int Targeting::RequiredController() const
{
    if (targets_.empty() || !GetAttrValue(ATTR_SAME_CONTROLLER, 0, GroupAttributes(0)))
        return nobody;
    if (IsPlayer(targets_[0]))
        return targets_[0];
    for (const Group& group : groups_)
        for (const Candidate& candidate : group.Candidates)
            if (candidate.Target == targets_[0])
                return candidate.Controller;
    return nobody;
}

std::vector<int> Targeting::LegalTargets() const
{
    if (step_ != Step::Targets)
        return {};
    const Group& group = groups_[NextSlot()->Group];
    const int controller = RequiredController();
    std::vector<int> legal;
    for (const Candidate& each : MustTargetIsDue(group) ? MustTargets() : group.Candidates)
        if (!IsChosen(each.Target) && (controller == nobody || each.Controller == controller))
            legal.push_back(each.Target);
    return legal;
}

bool IsCandidate(int target, const AttrList& action, std::optional<int> group)
{
    for (const AttributeElement& list : AttrFamily(ATTR_TARGET_CANDIDATES, action)) {
        const bool counts = !group || list.AttrType == ATTR_TARGET_CANDIDATES + uint32_t(*group);
        if (counts && Contains(TargetsIn(list.ListValue), target))
            return true;
    }
    return false;
}

std::vector<int> GetValidTargets(const AttrList& card)
{
    std::vector<int> targets;
    for (const AttributeElement& action : AttrFamily(ATTR_ACTION, card))
        for (const int target : Targeting(0, action.AttrType, card, false, {}).LegalTargets())
            targets.push_back(target);
    return targets;
}

// The question

Question Targeting::Asks() const
{
    if (step_ == Step::Targets)
        return {
            .Mode = PromptMode::Targeting,
            .Flags = may_finish_ ? PromptOkay | PromptCancel : PromptCancel,
            .Text = Prompt(*NextSlot()),
        };
    if (step_ == Step::ExtraMana) {
        const uint32_t colours = uint32_t(GetAttrValue(ATTR_EXTRA_MANA_COLOURS, 0, action_));
        return {
            .Mode = PromptMode::ExtraMana,
            .Flags = (colours & all_colours) * ManaBit(1) | PromptCancel,
            .Text = std::string(GetString("Choose a color to add one mana of that color.")),
        };
    }
    return {};
}

std::string Targeting::Prompt(const Slot& slot) const
{
    const Group& group = groups_[slot.Group];
    const AttrList& attributes = GroupAttributes(slot.Group);
    const std::string_view hint =
        GetAttrValueString(ATTR_TARGET_HINT + uint32_t(slot.Index), attributes);
    std::string text;
    if (FindAttr(ATTR_GROUP_PROMPT, attributes))
        text = GetAttrValueString(ATTR_GROUP_PROMPT, attributes);
    else if (last_was_dropped_ && (!hint.empty() || group.Minimum <= 2))
        text = GetString("Choose other target");
    else if (last_was_dropped_)
        text = GetString("Choose other targets");
    else if (group.Maximum <= 1 && (!hint.empty() || group.Minimum <= 1))
        text = GetString("Choose target");
    else
        text = ChooseTargetsString(targets_.size());
    return hint.empty() ? text : text + SPrintF("\n@i(%s)@i", hint);
}

// The player's choices

bool Targeting::HasRoomForATarget() const
{
    const size_t count = targets_.size() + 1;
    return count <= most_of_a_kind &&
           count * (divides_ ? 2 : 1) + extra_mana_needed_ <= most_numbers;
}

bool Targeting::AddTarget(int target)
{
    if (!Contains(LegalTargets(), target) || !HasRoomForATarget())
        return false;
    targets_.push_back(target);
    last_was_dropped_ = false;
    if (shares_.empty()) {
        shares_.push_back(groups_[0].Maximum);
    } else {
        --*std::ranges::max_element(shares_);
        shares_.push_back(1);
    }

    const std::optional<Slot> next = NextSlot();
    if (!next)
        EndTargets();
    else if (next->Group + 1 == groups_.size() && next->Index >= groups_.back().Minimum)
        may_finish_ |= !LacksMustTarget();
    return true;
}

bool Targeting::DropOn(int target)
{
    if (!AddTarget(target))
        return false;
    last_was_dropped_ = true;
    if (groups_.size() == 1 && groups_[0].Minimum <= 1 && extra_mana_needed_ == 0 &&
        !LacksMustTarget())
        EndTargets();
    return true;
}

bool Targeting::FinishTargetting()
{
    if (step_ != Step::Targets || !may_finish_)
        return false;
    EndTargets();
    return true;
}

void Targeting::EndTargets()
{
    step_ = extra_mana_needed_ > 0 ? Step::ExtraMana : Step::Complete;
}

bool Targeting::AddAnExtraMana(uint32_t mana_bit)
{
    for (int kind = 0; kind < int(ManaAmounts().size()); ++kind) {
        if (mana_bit != ManaBit(kind) || !(Asks().Flags & mana_bit))
            continue;
        extra_mana_.push_back(kind);
        if (extra_mana_.size() == extra_mana_needed_)
            step_ = Step::Complete;
        return true;
    }
    return false;
}

ManaAmounts Targeting::ExtraMana() const
{
    ManaAmounts amounts{};
    for (const int kind : extra_mana_)
        ++amounts[kind];
    return amounts;
}

// The first target after this one, counted round, that has a point to spare.
std::optional<size_t> Targeting::DonorFor(size_t at) const
{
    for (size_t step = 1; step < shares_.size(); ++step)
        if (const size_t other = (at + step) % shares_.size(); shares_[other] > 1)
            return other;
    return {};
}

std::vector<NumberField> Targeting::Shares() const
{
    std::vector<NumberField> fields;
    if (!divides_ || step_ != Step::Targets)
        return fields;
    for (size_t at = 0; at < targets_.size(); ++at) {
        const int share = shares_[at];
        fields.push_back(
            {targets_[at], share, targets_.size() == 1 ? share : 1,
             DonorFor(at) ? share + 1 : share});
    }
    return fields;
}

void Targeting::ChangeShare(int target, int value)
{
    const size_t count = targets_.size();
    const size_t at = size_t(std::ranges::find(targets_, target) - targets_.begin());
    if (at == count)
        return;
    if (value < shares_[at] && shares_[at] > 1) {
        --shares_[at];
        ++shares_[(at + count - 1) % count];
    } else if (const std::optional<size_t> donor = DonorFor(at); donor && value > shares_[at]) {
        --shares_[*donor];
        ++shares_[at];
    }
}

ByteWriter Targeting::ActionPacket() const
{
    ByteWriter packet = Packet(PacketCardAction);
    packet.U32(uint32_t(thing_id_)).U32(action_id_);
    packet.U8(uint8_t(targets_.size())).U8(uint8_t(extra_mana_.size()));
    packet.U8((with_control_key_ ? 0 : without_control_key) | (divides_ ? with_amounts : 0)).U8(0);
    const auto write = [&](const std::vector<int>& numbers) {
        for (const int number : numbers)
            packet.U32(uint32_t(number));
    };
    write(targets_);
    if (divides_)
        write(shares_);
    write(extra_mana_);
    return packet;
}
