#include "practice/server/toy_game.h"

#include "cards/card_database.h"
#include "client/duel/question.h"
#include "practice/server/state_writer.h"

#include <algorithm>

namespace practice {

namespace {

constexpr size_t deck_size = 40, hand_size = 7, first_lands = 3, cards_a_turn = 3;
constexpr int empty_library_cost = 5;
constexpr size_t opponents_blockers = 2;

// The halves of a split card are things only for the client: their ids lie so far above the card's.
constexpr int half_id_step = 1000;

// 1 or 2; 0 for a card that is no half of the thing.
int WhichHalf(int card, const ToyThing& thing)
{
    return card == thing.Printed(ATTR_SPLIT_LEFT)    ? 1
           : card == thing.Printed(ATTR_SPLIT_RIGHT) ? 2
                                                     : 0;
}

// As the client knows it.
int ZoneNumber(const ToyThing& thing)
{
    const bool is_shared = thing.Zone == ZONE_IN_PLAY || thing.Zone == ZONE_STACK ||
                           thing.Zone == ZONE_REMOVED || thing.Zone == ZONE_SHIELDS;
    return is_shared ? thing.Zone : thing.Zone + thing.Controller;
}

} // namespace

int ToyThing::Printed(uint32_t attribute) const
{
    return GetAttrValue(attribute, 0, FindCardByTextureNumber(Card));
}

ToyGame::ToyGame(const std::vector<std::string>& names, Player player, const Setup& setup)
    : player_(player), brings_deck_(!setup.Deck.empty()), is_old_(setup.IsOld)
{
    for (const std::string& name : names)
        Seats.push_back({.Name = name, .Life = setup.Life});
    const auto or_else = [](const std::vector<int>& deck, std::vector<int> otherwise) {
        return deck.empty() ? otherwise : deck;
    };
    Deal(0, or_else(setup.Deck, PlayersCards()), setup.FirstHand);
    for (int seat = 1; seat < std::ssize(Seats); ++seat)
        Deal(seat, or_else(setup.OpponentsDeck, OpponentsCards()), {});
    if (player != Player::Watches)
        Next([this] { AskForMulligan(); });
    Run();
}

void ToyGame::Deal(int seat, std::vector<int> cards, const std::vector<int>& first_hand)
{
    const auto add = [&](const std::vector<int>& some, int zone) {
        for (const int card : some)
            Create(card, seat, zone);
    };
    cards.resize(std::max(cards.size(), deck_size), Forest);
    const auto library = cards.begin() + hand_size;
    add(std::vector<int>(first_lands, Forest), ZONE_IN_PLAY);
    add(first_hand.empty() ? std::vector(cards.begin(), library) : first_hand, ZONE_HAND);
    add({library, cards.end()}, ZONE_LIBRARY);
}

// Going on

void ToyGame::Advance()
{
    if (WaitsForPlayer() || Winner())
        return;
    if (question_)
        return LetOpponentChoose();
    text_.reset();
    Run();
}

void ToyGame::Run()
{
    while (!text_) {
        if (agenda_.empty())
            PlanTurn();
        const Step step = std::move(agenda_.front());
        agenda_.pop_front();
        step();
    }
}

void ToyGame::Show(std::string text)
{
    text_ = std::move(text);
    Animation.reset();
}

void ToyGame::Ask(
    int seat, uint32_t flags, std::string text, std::function<void(uint32_t, uint32_t)> then)
{
    question_ = {seat, flags, std::move(then), {}};
    Show(std::move(text));
}

void ToyGame::SetRange(uint8_t minimum, uint8_t maximum)
{
    question_->Minimum = minimum;
    question_->Maximum = maximum;
}

void ToyGame::Answer(uint32_t answer, uint32_t value)
{
    if (!WaitsForPlayer())
        return;
    if (answer & question_->Flags || (answer == PromptCancel && question_->Flags & PromptOkayToAll))
        Decide(answer, value);
}

void ToyGame::Decide(uint32_t answer, uint32_t value)
{
    text_.reset();
    std::exchange(question_, {})->Then(answer, value);
    Run();
}

void ToyGame::Act(int thing_id, int action, ToyChoice choice)
{
    const auto thing = std::ranges::find(things_, thing_id % half_id_step, &ToyThing::ID);
    if (!WaitsForPlayer() || !question_->AfterAction || thing == things_.end())
        return;
    std::vector<Offer> offers = OffersOf(*thing, question_->Seat);
    std::erase_if(
        offers, [&](const Offer& offer) { return offer.Half != thing_id / half_id_step; });
    thing->Chosen = std::move(choice);
    if (action >= 0 && action < std::ssize(offers))
        Take(offers[action]);
}

void ToyGame::Take(const Offer& offer)
{
    text_.reset();
    Next(std::exchange(question_, {})->AfterAction);
    offer.Take();
    Run();
}

std::optional<int> ToyGame::Winner() const
{
    const auto lives = [](const ToySeat& seat) { return seat.Life > 0; };
    if (std::ranges::count_if(Seats, lives) > 1)
        return {};
    return int(std::ranges::find_if(Seats, lives) - Seats.begin());
}

int ToyGame::NextLivingSeat() const
{
    int seat = active_;
    do
        seat = (seat + 1) % int(Seats.size());
    while (Seats[seat].Life <= 0 && seat != active_);
    return seat;
}

// The things

std::vector<ToyThing*> ToyGame::In(int zone, int seat)
{
    std::vector<ToyThing*> found;
    for (ToyThing& thing : things_)
        if (thing.Zone == zone && thing.Controller == seat)
            found.push_back(&thing);
    std::ranges::sort(found, {}, &ToyThing::Since);
    return found;
}

std::vector<ToyThing*> ToyGame::Creatures(int seat)
{
    std::vector<ToyThing*> found = In(ZONE_IN_PLAY, seat);
    std::erase_if(found, [](ToyThing* thing) { return !thing->Printed(ATTR_HAS_CREATURE_TYPES); });
    return found;
}

ToyThing* ToyGame::UntappedLand(int seat)
{
    for (ToyThing* thing : In(ZONE_IN_PLAY, seat))
        if (thing->Printed(ATTR_LAND) && !thing->Get(ATTR_TAPPED))
            return thing;
    return nullptr;
}

ToyThing& ToyGame::Create(int card, int seat, int zone)
{
    const int id = MostSeats + int(things_.size());
    return things_.emplace_back(ToyThing{id, card, seat, seat, zone, -1, ++moves_, {}});
}

void ToyGame::Move(ToyThing& thing, int zone)
{
    thing.FromZone = ZoneNumber(thing);
    thing.Zone = zone;
    thing.Since = ++moves_;
    thing.Marks.clear();
    if (zone == ZONE_IN_PLAY && thing.Printed(ATTR_HAS_CREATURE_TYPES))
        thing.Set(ATTR_SUMMONING_SICK, 1);
}

void ToyGame::Bury(ToyThing& thing)
{
    Move(thing, ZONE_GRAVEYARD);
    thing.Controller = thing.Owner;
    for (ToyThing& aura : things_)
        if (aura.Get(ATTR_LINKED_TO) == thing.ID)
            Bury(aura);
}

void ToyGame::LoseLife(int seat, int amount, int colour)
{
    Seats[seat].Life -= amount;
    Seats[seat].DamageColour = colour;
}

// A turn

void ToyGame::AskForMulligan()
{
    const auto change_hand = [this](uint32_t answer, auto) {
        if (answer != PromptYes)
            return;
        const std::vector<ToyThing*> hand = In(ZONE_HAND, 0);
        if (is_old_) {
            Move(*hand.back(), ZONE_LIBRARY);
            hand.back()->Since = 0; // on top
            return;
        }
        for (ToyThing* card : hand)
            Move(*card, ZONE_LIBRARY); // at the bottom
        DrawCards(0, hand.size() - 1);
    };
    Ask(0, PromptYes | PromptNo, "Do you want to take a mulligan?", change_hand);
}

void ToyGame::PlanTurn()
{
    if (++turn_ > 1)
        active_ = NextLivingSeat();
    const auto stop = [this](TurnStage stage) { return [this, stage] { StopAt(stage); }; };
    agenda_ = {
        [this] { Untap(); },
        stop(StageUpkeep),
        [this] { Draw(); },
        stop(StageDraw),
        [this] { OfferActions(StageMain, active_, "Play a land and cast spells."); },
        stop(StageMain),
        [this] { Seats[active_].Mana = {}; },
        stop(StageBeginCombat),
        [this] { OfferActions(StageAttackers, active_, "Choose your attackers."); },
        stop(StageAttackers),
        [this] { OfferActions(StageBlockers, NextLivingSeat(), "Choose your blockers."); },
        stop(StageBlockers),
        [this] { AskForDamage(); },
        [this] { DealDamage(); },
        stop(StageCombatDamage),
        stop(StageEndCombat),
        [this] { EndCombat(); },
        [this] { PlaySecondMain(); },
        stop(StageSecondMain),
        [this] { EndTurn(); },
        stop(StageEndOfTurn),
        stop(StageCleanup),
    };
}

void ToyGame::Untap()
{
    land_played_ = spell_cast_ = player_passes_ = false;
    player_asked_at_.reset();
    last_tap_.reset();
    for (ToyThing* thing : In(ZONE_IN_PLAY, active_)) {
        thing->Clear(ATTR_TAPPED);
        thing->Clear(ATTR_SUMMONING_SICK);
    }
    stage_ = StageUntap;
    Show("Turn " + std::to_string(turn_) + ": " + Seats[active_].Name + ".");
}

void ToyGame::Draw()
{
    stage_ = StageDraw;
    if (In(ZONE_LIBRARY, active_).empty()) {
        LoseLife(active_, empty_library_cost);
        if (Seats[active_].Life <= 0)
            agenda_.clear();
        return Show(Seats[active_].Name + " has no cards left to draw.");
    }
    DrawCards(active_, brings_deck_ ? 1 : cards_a_turn);
    Show(Seats[active_].Name + " draws.");
}

void ToyGame::DrawCards(int seat, size_t count)
{
    std::vector<ToyThing*> top = In(ZONE_LIBRARY, seat);
    top.resize(std::min(top.size(), count));
    for (ToyThing* card : top)
        Move(*card, ZONE_HAND);
}

// Asks again and again, until the seat says OK or its cards have nothing more to offer. What the
// player has chosen for a fight always waits for his OK.
void ToyGame::OfferActions(TurnStage stage, int seat, const std::string& text)
{
    stage_ = stage;
    const bool has_chosen = seat == 0 && ((stage == StageAttackers && !attackers_.empty()) ||
                                          (stage == StageBlockers && !blockers_.empty()));
    if ((!HasChoice(seat) && !has_chosen) || (seat == 0 && player_passes_))
        return;
    AskToGoOn(
        seat, !has_chosen               ? text
              : stage == StageAttackers ? "Click OK to attack."
                                        : "Click OK to block.");
    question_->AfterAction = [=, this] { OfferActions(stage, seat, text); };
}

// Mana alone is no choice, and in the second main stage only a card is one.
bool ToyGame::HasChoice(int seat)
{
    const auto counts = [&](const Offer& offer) {
        return offer.What != Offer::TakeBack &&
               (!brings_deck_ || (offer.What != Offer::Ability &&
                                  (offer.What != Offer::Activation || stage_ == StageMain)));
    };
    return std::ranges::any_of(things_, [&](ToyThing& thing) {
        return std::ranges::any_of(OffersOf(thing, seat), counts);
    });
}

void ToyGame::EndCombat()
{
    BuryTheFallen();
    for (ToyThing& thing : things_)
        for (const uint32_t mark : {ATTR_ATTACKING, ATTR_IS_BLOCKING, ATTR_BLOCKS})
            thing.Clear(mark);
}

// Without an attack nothing has changed since his OK in the first one.
void ToyGame::PlaySecondMain()
{
    if (!brings_deck_ || (attackers_.empty() && !HasStopAt(StageSecondMain)))
        return;
    OfferActions(StageSecondMain, active_, "You can still play cards.");
}

void ToyGame::BuryTheFallen()
{
    for (ToyThing& thing : things_)
        if (thing.HasLethalDamage())
            Bury(thing);
}

void ToyGame::EndTurn()
{
    BuryTheFallen();
    for (ToyThing& thing : things_)
        thing.Clear(ATTR_DAMAGE);
    Seats[active_].Mana = {};
    attackers_.clear();
    blockers_.clear();
    stage_ = StageEndOfTurn;
    Show("The turn ends.");
}

// What cards offer

std::vector<ToyGame::Offer> ToyGame::OffersOf(ToyThing& thing, int seat)
{
    const bool fights = thing.Get(ATTR_ATTACKING) || thing.Get(ATTR_IS_BLOCKING);
    if (thing.Controller != seat || (fights && is_old_))
        return {};
    if (stage_ == StageAttackers && thing.Get(ATTR_ATTACKING))
        return {{Offer::TakeBack, "Don't attack", [this, &thing] {
                     thing.Clear(ATTR_TAPPED);
                     thing.Clear(ATTR_ATTACKING);
                     std::erase(attackers_, &thing);
                 }}};
    if (stage_ == StageBlockers && thing.Get(ATTR_IS_BLOCKING))
        return {{Offer::TakeBack, "Don't block", [this, &thing] {
                     thing.Clear(ATTR_IS_BLOCKING);
                     thing.Clear(ATTR_BLOCKS);
                     std::erase(blockers_, &thing);
                 }}};
    if (thing.Get(ATTR_TAPPED))
        return {};
    if (stage_ == StageMain || stage_ == StageSecondMain)
        return MainOffersOf(thing);
    if (thing.Zone != ZONE_IN_PLAY || !thing.Printed(ATTR_HAS_CREATURE_TYPES))
        return {};
    if (stage_ == StageAttackers && !thing.Get(ATTR_SUMMONING_SICK))
        return {{Offer::Attack, "Attack", [this, &thing] {
                     thing.Set(ATTR_TAPPED, 1);
                     thing.Set(ATTR_ATTACKING, 1);
                     attackers_.push_back(&thing);
                 }}};
    if (stage_ == StageBlockers && !attackers_.empty())
        return {{Offer::Block, "Block", [this, &thing] {
                     thing.Set(ATTR_IS_BLOCKING, 1);
                     thing.Set(ATTR_BLOCKS, attackers_.front()->ID);
                     blockers_.push_back(&thing);
                 }}};
    return {};
}

std::vector<ToyGame::Offer> ToyGame::MainOffersOf(ToyThing& thing)
{
    std::vector<Offer> offers;
    if (thing.Zone == ZONE_HAND && thing.Printed(ATTR_LAND) && !land_played_)
        offers.push_back({Offer::Land, "Play this land", [this, &thing] {
                              land_played_ = true;
                              Move(thing, ZONE_IN_PLAY);
                          }});
    for (const ToyAction& action : ToyActions()) {
        const int half = WhichHalf(action.Card, thing);
        if (action.Card != thing.Card && half == 0)
            continue;
        std::optional<Offer> offer = OfferFor(thing, action);
        if (!offer || (action.Asks && !action.Asks(*this)))
            continue;
        offer->Half = half;
        offer->Row = &action;
        offers.push_back(std::move(*offer));
    }
    if (const ToyAction* const action = PlainActionOf(thing))
        if (std::optional<Offer> offer = OfferFor(thing, *action))
            offers.push_back(std::move(*offer));
    return offers;
}

std::optional<ToyGame::Offer> ToyGame::OfferFor(ToyThing& thing, const ToyAction& action)
{
    const bool from_play = action.How == ToyAction::Tap || action.How == ToyAction::Activate;
    if (thing.Zone != (from_play ? ZONE_IN_PLAY : ZONE_HAND))
        return {};
    switch (action.How) {
    case ToyAction::Tap:
        return Offer{Offer::Ability, action.Text, [&] { TapForMana(thing, action); }};
    case ToyAction::Activate:
        return Offer{Offer::Activation, action.Text, [&] { Activate(thing, action); }};
    case ToyAction::Discard:
        return Offer{Offer::Discard, action.Text, [&] {
                         Bury(thing);
                         action.Does(*this, thing);
                     }};
    case ToyAction::Cast:
        if (Seats[thing.Controller].Mana != ManaAmounts{} || UntappedLand(thing.Controller))
            return Offer{Offer::Spell, action.Text, [&] {
                             Pay(thing.Controller, [&] { Cast(thing, action); });
                         }};
    }
    return {};
}

AttrList ToyGame::AskedBy(const Offer& offer)
{
    return offer.Row && offer.Row->Asks ? *offer.Row->Asks(*this) : AttrList();
}

void ToyGame::Cast(ToyThing& spell, const ToyAction& action)
{
    const ToySeat& caster = Seats[spell.Controller];
    spell_cast_ = true;
    Move(spell, ZONE_STACK);
    const AttrList& card = FindCardByTextureNumber(spell.Card);
    ShowOnStack(
        spell,
        caster.Name + " casts " + std::string(GetAttrValueString(ATTR_CARD_NAME, card)) + ".");
    Next([this, &spell, &action] {
        action.Does(*this, spell);
        if (spell.Zone == ZONE_STACK)
            Bury(spell);
    });
}

// The built-in opponent

void ToyGame::LetOpponentChoose()
{
    if (question_->AfterAction) {
        for (ToyThing& thing : things_) {
            for (const Offer& offer : OffersOf(thing, question_->Seat)) {
                if (!OpponentWants(offer, thing))
                    continue;
                thing.Chosen = FirstChoice(AskedBy(offer));
                return Take(offer);
            }
        }
    }
    const bool is_mulligan = turn_ == 0; // in the player's place he keeps the hand
    const uint32_t first_choice = question_->Flags & -question_->Flags;
    Decide(is_mulligan ? PromptNo : first_choice, 1); // as a number, a pile and a seat alike
}

// His oldest creature attacks, and never blocks. Against a deck it must have strength.
bool ToyGame::IsChampion(const ToyThing& creature)
{
    std::vector<ToyThing*> creatures = Creatures(creature.Controller);
    if (brings_deck_)
        std::erase_if(creatures, [](ToyThing* thing) { return thing->Printed(ATTR_POWER) <= 0; });
    return !creatures.empty() && creatures.front() == &creature;
}

bool ToyGame::OpponentWants(const Offer& offer, const ToyThing& thing)
{
    switch (offer.What) {
    case Offer::Land:
        return true;
    case Offer::Ability: // in the player's place he taps the new land first, to show its mana
        return player_ == Player::IsReplayed && thing.Controller == 0 && land_played_ &&
               !spell_cast_ && In(ZONE_IN_PLAY, 0).back() == &thing;
    case Offer::Spell:
        return brings_deck_ || !spell_cast_;
    case Offer::Attack:
        return IsChampion(thing);
    case Offer::Block:
        return !IsChampion(thing) && blockers_.size() < opponents_blockers;
    default:
        return false;
    }
}

// What the player sees

void ToyGame::Write(StateWriter& state)
{
    PlayerStatus status = {.ActivePlayer = active_};
    for (int at = 0; const ToySeat& seat : Seats) {
        const auto count = [&](int zone) { return int(In(zone, at).size()); };
        status.Seats[at] = {seat.Life,           seat.DamageColour,     count(ZONE_HAND),
                            count(ZONE_LIBRARY), count(ZONE_GRAVEYARD), seat.Background};
        state.Add(ManaPool{at++, seat.Mana});
    }
    state.Add(status);

    const bool has_seat = player_ != Player::Watches;
    const bool is_asked = has_seat && question_ && question_->Seat == 0;
    TurnStep step = {.Turn = turn_, .Stage = stage_, .Text = *text_};
    if (is_asked) {
        step.PromptFlags = question_->Flags;
        step.Minimum = question_->Minimum;
        step.Maximum = question_->Maximum;
    } else if (question_) {
        step.Text = "Waiting for " + Seats[question_->Seat].Name + ".";
    }
    state.Add(step);
    if (is_asked && question_->Flags & PromptDamageOkay)
        state.Add(damage_);
    if (Animation)
        state.Add(*Animation);

    for (ToyThing& thing : things_) {
        const bool is_hidden = thing.Zone == ZONE_HAND || thing.Zone == ZONE_LIBRARY;
        const bool he_may_look =
            has_seat && thing.Controller == 0 && (thing.Zone == ZONE_HAND || thing.IsLookedAt);
        if (thing.Zone == Nowhere || (is_hidden && !he_may_look))
            continue;
        const int halves = thing.Zone == ZONE_HAND && thing.Printed(ATTR_SPLIT_LEFT) ? 2 : 0;
        for (int half = 0; half <= halves; ++half)
            state.AddThing(
                AttributesOf(thing, is_asked && question_->AfterAction, half), thing.FromZone);
    }
}

AttrList ToyGame::AttributesOf(ToyThing& thing, bool with_actions, int half)
{
    AttrList attributes = MKALIST({
        {ATTR_THING_ID, thing.ID},
        {ATTR_CARD_ID, thing.Card},
        {ATTR_ZONE, ZoneNumber(thing)},
        {ATTR_OWNER, thing.Owner},
        {ATTR_CONTROLLER, thing.Controller},
    });
    AddAttributes(attributes, thing.Marks);
    if (half != 0)
        AddAttributes(
            attributes,
            MKALIST({
                {ATTR_THING_ID, thing.ID + half * half_id_step},
                {ATTR_CARD_ID, thing.Printed(half == 1 ? ATTR_SPLIT_LEFT : ATTR_SPLIT_RIGHT)},
                {ATTR_ATTACHED_TO, thing.ID},
                {ATTR_SHOWN_UNDER, thing.ID},
            }));
    if (!with_actions)
        return attributes;
    for (uint32_t id = ATTR_ACTION; const Offer& offer : OffersOf(thing, 0)) {
        if (offer.Half != half)
            continue;
        AttrList action = AskedBy(offer);
        if (offer.What == Offer::Land || offer.What == Offer::Spell)
            SetAttrValue(ATTR_DRAG_TO_PLAY, 1, action);
        if (offer.What == Offer::Discard)
            SetAttrValue(ATTR_DRAG_TO_GRAVEYARD, 1, action);
        if (offer.Row && offer.Row->IsHidden)
            SetAttrValue(ATTR_ACTION_HIDDEN, 1, action);
        SetAttrValue(ATTR_ACTION_TEXT, offer.Text, action);
        if (offer.What == Offer::Spell)
            SetAttrValue(ATTR_ACTION_CAST, 1, action);
        if (offer.What == Offer::Ability || offer.What == Offer::Attack)
            SetAttrValue(ATTR_ACTION_TAPS, 1, action);
        SetAttrValue(id++, std::move(action), attributes);
    }
    return attributes;
}

} // namespace practice
