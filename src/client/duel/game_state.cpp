#include "client/duel/game_state.h"

#include "base/files.h"
#include "base/log.h"
#include "cards/attribute_families.h"
#include "cards/card_database.h"
#include "cards/packed_attributes.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace {

constexpr size_t element_header_size = 8;

// These get the whole element, behind its header. What lies beyond its end reads as 0.

PlayerStatus ReadPlayerStatus(ByteReader& element)
{
    PlayerStatus status;
    for (size_t seat = 0; seat < MostSeats; ++seat) {
        status.Seats[seat] = {
            .Life = element.At(8 + 2 * seat).I16(),
            .DamageColour = element.At(136 + seat).U8(),
            .HandSize = element.At(40 + 2 * seat).U16(),
            .LibrarySize = element.At(72 + 2 * seat).U16(),
            .GraveyardSize = element.At(104 + 2 * seat).U16(),
            .Background = element.At(153 + 13 * seat).Text(12),
        };
    }
    status.ActivePlayer = element.At(152).U8();
    return status;
}

TurnStep ReadTurnStep(ByteReader& element)
{
    return {
        .Turn = element.I32(),
        .Stage = element.I32(),
        .PromptFlags = element.U32(),
        .Minimum = element.U8(),
        .Maximum = element.U8(),
        .Text = element.Text(),
    };
}

ManaPool ReadManaPool(ByteReader& element)
{
    ManaPool pool = {.Seat = element.I32()};
    for (int& amount : pool.Amounts)
        amount = element.I32();
    return pool;
}

Result<ValdrinThing> ReadThing(ByteReader& element)
{
    const int from_zone = element.I32();
    Result<AttrList> sent = UnpackAttrList(element, "attribute list");
    if (!sent)
        return Error{sent.Reason()};

    const int card_id = GetAttrValue(ATTR_CARD_ID, -1, *sent);
    AttrList attributes;
    if (card_id != -1)
        attributes = CloneAttributeList(FindCardByTextureNumber(card_id));
    if (FindAttr(ATTR_CREATURE_TYPE, *sent)) // they replace all the printed ones
        for (uint32_t type = ATTR_CREATURE_TYPE; DeleteAttr(type, attributes);)
            ++type;
    AddAttributes(attributes, *sent);
    return ValdrinThing{
        .ThingId = GetAttrValue(ATTR_THING_ID, 0, attributes),
        .Attributes = std::make_shared<const AttrList>(std::move(attributes)),
        .FromZone = from_zone,
    };
}

float ReadFraction(ByteReader& element)
{
    const float fraction = std::bit_cast<float>(element.U32());
    return std::isnan(fraction) ? 0 : std::clamp(fraction, 0.f, 1.f);
}

SeatAnimation ReadAnimation(ByteReader& element)
{
    SeatAnimation animation = {
        .ID = element.I32(),
        .Texture = element.Text(50),
        .Seat = element.At(62).U8(),
        .FirstFrame = element.U8(),
        .LastFrame = element.U8(),
        .FrameDelay = element.U8(),
        .TicksPerFrame = std::max<int>(element.U8(), 1),
        .AnimFlags = element.At(68).U32(),
        .PosX = ReadFraction(element),
        .PosY = ReadFraction(element),
    };
    animation.LastFrame = std::max(animation.LastFrame, animation.FirstFrame);
    return animation;
}

void ReadDamage(ByteReader& element, DamageToAssign& damage)
{
    constexpr size_t record_size = 16;
    damage.DamageSource = element.I32();
    damage.DamageFlags = element.U32();
    damage.DamageTotal = element.I32();
    const uint32_t records = element.U32();
    for (int left = element.Count(records, record_size); left > 0; --left)
        damage.Damaging.push_back({element.I32(), element.I32(), element.I32(), element.I32()});
}

bool IsAtTable(int seat, int seats)
{
    const bool is_there = seat >= 0 && seat < seats;
    if (!is_there)
        Log("game state: there is no seat %d", seat);
    return is_there;
}

Result<Done> ReadElement(ByteReader element, int seats, GameState& state)
{
    switch (element.At(4).U32()) {
    case ElementPlayerStatus:
        state.Progress.emplace_back(ReadPlayerStatus(element));
        break;
    case ElementTurnStep:
        state.Progress.emplace_back(ReadTurnStep(element));
        break;
    case ElementMana:
        if (const ManaPool pool = ReadManaPool(element); IsAtTable(pool.Seat, seats))
            state.Mana.push_back(pool);
        break;
    case ElementThing: {
        Result<ValdrinThing> thing = ReadThing(element);
        if (!thing)
            return Error{thing.Reason()};
        state.Things.push_back(std::move(*thing));
        break;
    }
    case ElementAnimation: {
        const SeatAnimation animation = ReadAnimation(element);
        if (!IsSafeRelativePath(animation.Texture))
            Log("game state: an animation may not show \"%s\"", animation.Texture.c_str());
        else if (IsAtTable(animation.Seat, seats))
            state.Animations.push_back(animation);
        break;
    }
    case ElementDamage:
        ReadDamage(element, state.Damage);
        break;
    }
    return Done{};
}

} // namespace

const ValdrinThing* FindThing(int thing_id, const std::vector<ValdrinThing>& things)
{
    const auto thing =
        std::ranges::lower_bound(things, thing_id, std::greater(), &ValdrinThing::ThingId);
    return thing != things.end() && thing->ThingId == thing_id ? &*thing : nullptr;
}

std::vector<int> TargetsIn(const AttrList& list)
{
    std::vector<int> targets;
    for (const AttributeElement& target : AttrFamily(ATTR_TARGET, list)) {
        if (target.Value == -1)
            break;
        targets.push_back(target.Value);
    }
    return targets;
}

std::optional<int> SeatAnimation::FrameAfter(uint32_t ticks) const
{
    if (ticks < uint32_t(FrameDelay))
        return {};
    const uint32_t steps = (ticks - uint32_t(FrameDelay)) / uint32_t(TicksPerFrame);
    const uint32_t frames = uint32_t(LastFrame - FirstFrame + 1);
    return FirstFrame + int(AnimFlags & Loops ? steps % frames : std::min(steps, frames - 1));
}

Result<GameState> ReadGameState(const StoredState& stored, int seats)
{
    GameState state = {.Clocks = stored.Clocks, .Waits = stored.Waits};
    ByteView rest = stored.Elements;
    for (uint32_t read = 0; read < stored.ElementCount; ++read) {
        const size_t size = ByteReader(rest).U32();
        if (size < element_header_size || size > rest.size())
            return DamagedState("an element has a wrong size");
        if (auto done = ReadElement(ByteReader(rest.first(size)), seats, state); !done)
            return DamagedState(done.Reason());
        rest = rest.subspan(size);
    }
    std::ranges::reverse(state.Things); // of equal ids the later one comes first
    std::ranges::stable_sort(state.Things, std::greater(), &ValdrinThing::ThingId);
    return state;
}
