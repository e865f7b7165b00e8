#include "client/duel/prompt_bar.h"
#include "client/duel/table_overlay.h"
#include "client/duel/test_duel.h"
#include "client/settings/preferences.h"
#include "gui/buttons.h"
#include "gui/number_gadget.h"
#include "tour/tour.h"

using namespace std::chrono_literals;
using namespace practice;

namespace {

// Of the first card with this id in a zone; no link copy.
ValdrinCardWindow* Find(int card_id, ZoneKind kind, int seat = 0)
{
    for (const ValdrinThing& thing : TheDuel().ZoneWindows().Window(kind, seat).Content.Things)
        if (thing.Value(ATTR_CARD_ID) == card_id && !thing.LinkCopy)
            return CardOfThing(thing.ThingId);
    return nullptr;
}

ValdrinCardWindow* Theirs(int card_id)
{
    return Find(card_id, ZoneKind::InPlay, 1);
}

ValdrinCardWindow* InHand(int card_id)
{
    return Find(card_id, ZoneKind::Hand);
}

// Says OK to all else.
void GoOnUntilAsked(Player& player, std::string_view text)
{
    constexpr int most_questions = 100;
    for (int questions = 0; questions < most_questions; ++questions) {
        LetCardsLand(player);
        if (player.The<PromptingWindow>()->Shown().Text.starts_with(text))
            return;
        player.Click("OK");
    }
    player.GiveUp("the game never asks that");
}

void Resolve(Player& player)
{
    GoOnUntilAsked(player, "Play a land");
}

void GoToNextTurn(Player& player)
{
    player.Click("OK");
    Resolve(player);
}

void Begin(Player& player)
{
    GlobalPrefs.OthersCardSize = 2;
    player.SignIn();
    player.Click("No");
    Resolve(player);
}

void Play(Player& player, int card_id)
{
    const GUIObject* const area = TheDuel().ZoneWindows().InPlayAreas()[0];
    player.Drag(InHand(card_id), {area, area->Width - 120, 40});
    Resolve(player);
}

void Expect(Player& player, bool holds, Caller caller = Caller::current())
{
    if (!holds)
        player.GiveUp("the card has not done what it should", caller);
}

void AimSpells(Player& player)
{
    Begin(player);
    GoToNextTurn(player);
    GoToNextTurn(player);

    player.Click(InHand(UnscheduledFireworks));
    TakePicture(player, "dark");
    player.Click(Theirs(QueueWarden));
    player.Click(Theirs(MunicipalHedge));
    TakePicture(player, "shares");
    player.Click("OK");
    player.Wait(200ms);
    TakePicture(player, "flight");
    LetCardsLand(player);
    player.PointAt(CardsIn(ZoneKind::Stack).at(0));
    TakePicture(player, "arrows");
    Resolve(player);

    player.Press(InHand(Ballast));
    player.PointAt(Theirs(MunicipalHedge));
    TakePicture(player, "drag");
    player.Release();
    Resolve(player);
    Expect(player, Theirs(MunicipalHedge)->LiesSideways());

    player.Drag(InHand(FinalNotice), Theirs(MunicipalHedge));
    LetCardsLand(player);
    player.PointAt(CardsIn(ZoneKind::Stack).at(0));
    TakePicture(player, "black_arrow");
    Resolve(player);
    Expect(player, !Theirs(MunicipalHedge));
}

void UseAbilities(Player& player)
{
    Begin(player);
    Play(player, MossOnTheSteps);
    player.Click(Find(MossOnTheSteps, ZoneKind::InPlay));
    player.Click(OwnMana(3));
    TakePicture(player, "extra_mana");
    player.Click(OwnMana(3));
    Resolve(player);
    player.Drag(InHand(PaperclipOfHolding), GraveyardOf(0));
    Resolve(player);
    player.Click(InHand(StampOfUndo));
    Resolve(player);

    player.Drag(Find(StampOfUndo, ZoneKind::InPlay), Find(Pigeon, ZoneKind::InPlay));
    TakePicture(player, "menu");
    player.Click("Deal 1 damage");
    LetCardsLand(player);
    player.PointAt(CardsIn(ZoneKind::Stack).at(0));
    TakePicture(player, "ability");
    Resolve(player);

    player.Click(InHand(PosthumousPromotion));
    TakePicture(player, "graveyard");
    player.Click(Find(Pigeon, ZoneKind::Graveyard));
    Resolve(player);
    player.Drag(InHand(TheOriginalStapler), Find(Pigeon, ZoneKind::InPlay));
    TakePicture(player, "same_controller");
    player.Click(Find(StampOfUndo, ZoneKind::InPlay));
    Resolve(player);
    Expect(player, Find(Pigeon, ZoneKind::InPlay)->LiesSideways());
}

// The opponent gets one more blocker with each turn after his first.
void AttackWith(Player& player, int card_id, int blockers)
{
    Begin(player);
    Play(player, card_id);
    for (int turn = 0; turn <= blockers; ++turn)
        GoToNextTurn(player);
    GoOnUntilAsked(player, "Choose your attackers");
    player.Click(Find(card_id, ZoneKind::InPlay));
    GoOnUntilAsked(player, "Divide");
}

void HitThePlayer(Player& player, int card_id, int blockers)
{
    AttackWith(player, card_id, blockers);
    player.Click(FieldOf(1)->Up);
    TakePicture(player);
    player.Click("OK");
    player.Until([] { return PanelOf(1)->ShownLife() == 19; });
}

void DivideBetweenBlockers(Player& player)
{
    AttackWith(player, FoundryDragon, 2);
    for (int points = 0; points < 2; ++points)
        player.Click(FieldOf(Theirs(Lamplighter)->ThingID)->Up);
    TakePicture(player);
    player.Click("OK");
    Resolve(player);
    Expect(player, !Theirs(Lamplighter) && Theirs(MunicipalHedge));
}

PlayerOptions Holding(std::initializer_list<ToyCard> cards)
{
    std::string hand;
    for (const ToyCard card : cards)
        hand += (hand.empty() ? "" : ",") + std::to_string(card);
    return {.Server = {"--duel", "play", "--hand", hand}, .Width = 1280, .Height = 800};
}

const Station stations[] = {
    {"aiming", AimSpells, Holding({UnscheduledFireworks, Ballast, FinalNotice})},
    {"aiming_abilities", UseAbilities,
     Holding(
         {MossOnTheSteps, PaperclipOfHolding, StampOfUndo, PosthumousPromotion,
          TheOriginalStapler})},
    {"damage", DivideBetweenBlockers, Holding({FoundryDragon})},
    {"damage_trample", [](Player& player) { HitThePlayer(player, GoatOfCivicPride, 2); },
     Holding({GoatOfCivicPride})},
    {"damage_unblocked", [](Player& player) { HitThePlayer(player, RetiredGhost, 1); },
     Holding({RetiredGhost})},
};

} // namespace
