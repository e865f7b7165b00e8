#include "practice/server/toy_questions.h"

#include "cards/card_database.h"
#include "client/duel/question.h"
#include "net/packet_types.h"
#include "practice/server/toy_game.h"

#include <algorithm>

namespace practice {

namespace {

// It comes into play, and keeps the answer as an attribute.
void EnterAndAsk(ToyGame& game, ToyThing& card, uint32_t flags, const char* text, uint32_t mark)
{
    game.Move(card, ZONE_IN_PLAY);
    game.Ask(card.Controller, flags, text, [&card, flags, mark](auto, uint32_t value) {
        const AttrList& named = FindCardByTextureNumber(int(value));
        card.Set(
            mark, flags & PromptAnyName ? GetAttrValue(ATTR_NAME_TOKEN, 0, named) : int(value));
    });
}

void LoseLifeToCoins(ToyGame& game, int seat)
{
    constexpr uint32_t sound_slot = 5;
    game.LoseLife(seat, 2, COLOR_BLACK);
    game.Outbox.push_back(Packet(PacketGameSound).U32(0).U32(sound_slot).Text("sounds/bell.wav"));
    game.Show(game.Seats[seat].Name + " pays the interest.");
    game.Animation = {
        .ID = 1,
        .Texture = "playarea/coins0.tga",
        .Seat = seat,
        .LastFrame = 15,
        .TicksPerFrame = 5,
        .AnimFlags = SeatAnimation::Holds,
        .PosX = 0.3f,
        .PosY = 0.4f,
    };
}

} // namespace

void AddManaOfAColour(ToyGame& game, ToyThing& spell)
{
    constexpr uint32_t colours = PromptAnyMana & ~ManaBit(0);
    const int seat = spell.Controller;
    game.Ask(seat, colours, "Choose a color for three mana.", [&game, seat](uint32_t answer, auto) {
        game.Seats[seat].Mana[KindOfMana(answer)] += 3;
    });
}

void EnterAndLookAtTopCard(ToyGame& game, ToyThing& creature)
{
    game.Move(creature, ZONE_IN_PLAY);
    const int seat = creature.Controller;
    const std::vector<ToyThing*> library = game.In(ZONE_LIBRARY, seat);
    if (library.empty())
        return;
    ToyThing& top = *library.front();
    ToyThing& trigger = game.Create(creature.Card, seat, ZONE_TRIGGERS);
    top.IsLookedAt = true;
    game.Ask(
        seat, PromptYes | PromptNo, "Put the top card of your library on the bottom?",
        [&game, &top, &trigger](uint32_t answer, auto) {
            top.IsLookedAt = false;
            game.Move(trigger, Nowhere);
            if (answer == PromptYes)
                game.Move(top, ZONE_LIBRARY);
        });
}

void EnterWithCounters(ToyGame& game, ToyThing& card)
{
    constexpr uint8_t least = 1, most = 5;
    game.Move(card, ZONE_IN_PLAY);
    game.Ask(
        card.Controller, PromptOkay | PromptNumber | PromptStartAtMaximum, "How large is the tip?",
        [&game, &card](auto, uint32_t value) {
            const int tip = int(std::clamp<uint32_t>(value, least, most));
            SetAttrValue(ATTR_COUNTERS, MKALIST({{ATTR_BLUE_COUNTERS, tip}}), card.Marks);
            ToyThing& effect = game.Create(0, card.Controller, ZONE_SHIELDS);
            effect.Set(ATTR_EFFECT_CARD, card.Card);
            SetAttrValue(ATTR_EFFECT_TEXT, "The staff think well of you.", effect.Marks);
        });
    game.SetRange(least, most);
}

void EnterAndNameACard(ToyGame& game, ToyThing& card)
{
    EnterAndAsk(game, card, PromptNonlandName, "Name a nonland card.", ATTR_CHOSEN_CARD);
}

void EnterAndNameALand(ToyGame& game, ToyThing& card)
{
    EnterAndAsk(game, card, PromptLandName, "Name a land.", ATTR_CHOSEN_LAND_TYPE);
}

void EnterAndNameACreatureType(ToyGame& game, ToyThing& card)
{
    EnterAndAsk(game, card, PromptCreatureType, "Name a creature type.", ATTR_CHOSEN_CREATURE_TYPE);
}

void ChooseAPileOfLands(ToyGame& game, ToyThing& spell)
{
    std::vector<ToyThing*> lands;
    for (const auto& [card, pile] :
         {std::pair(Forest, 1), {Plains, 1}, {Island, 2}, {Mountain, 2}}) {
        lands.push_back(&game.Create(card, spell.Controller, ZONE_LIBRARY));
        lands.back()->Set(ATTR_SELECT_ZONE, pile);
        lands.back()->IsLookedAt = true;
    }
    game.Ask(
        spell.Controller, PromptPile, "Choose the pile that goes to your hand.",
        [&game, lands](auto, uint32_t pile) {
            for (ToyThing* land : lands) {
                land->IsLookedAt = false;
                game.Move(
                    *land, land->Get(ATTR_SELECT_ZONE) == int(pile) ? ZONE_HAND : ZONE_REMOVED);
            }
        });
}

void ChargeInterest(ToyGame& game, ToyThing& spell)
{
    const int caster = spell.Controller;
    game.Ask(
        caster, PromptPlayer, "Click the face of the player who pays.",
        [&game, caster](auto, uint32_t face) {
            const int seat = int(face % game.Seats.size());
            game.Ask(
                caster, PromptOkay | PromptOkayToAll, game.Seats[seat].Name + " will lose 2 life.",
                [&game, seat](auto, auto) { LoseLifeToCoins(game, seat); });
        });
}

void GainThreeLife(ToyGame& game, ToyThing& spell)
{
    game.Seats[spell.Controller].Life += 3;
}

void LetOpponentReveal(ToyGame& game, ToyThing& spell)
{
    const int seat = (spell.Controller + 1) % int(game.Seats.size());
    if (const std::vector<ToyThing*> hand = game.In(ZONE_HAND, seat); !hand.empty())
        game.Outbox.push_back(
            Packet(PacketRevealCard).U32(uint32_t(seat)).U32(uint32_t(hand.front()->Card)));
}

} // namespace practice
