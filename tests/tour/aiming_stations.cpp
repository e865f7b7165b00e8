#include "client/duel/table_overlay.h"
#include "client/duel/toy_duel.h"
#include "gui/buttons.h"
#include "gui/number_gadget.h"
#include "tour/tour.h"

using namespace std::chrono_literals;
using namespace practice;

namespace {

void Play(Player& player, int card_id)
{
    player.Drag(InHand(card_id), OwnArea());
    Resolve(player);
}

void Expect(Player& player, bool holds, Caller caller = Caller::current())
{
    if (!holds)
        player.GiveUp("the card has not done what it should", caller);
}

void AimSpells(Player& player)
{
    BeginToyGame(player);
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
    BeginToyGame(player);
    Play(player, MossOnTheSteps);
    player.Click(CardIn(MossOnTheSteps, ZoneKind::InPlay));
    player.Click(OwnMana(3));
    TakePicture(player, "extra_mana");
    player.Click(OwnMana(3));
    Resolve(player);
    player.Drag(InHand(PaperclipOfHolding), GraveyardOf(0));
    Resolve(player);
    player.Click(InHand(StampOfUndo));
    Resolve(player);

    player.Drag(CardIn(StampOfUndo, ZoneKind::InPlay), CardIn(Pigeon, ZoneKind::InPlay));
    TakePicture(player, "menu");
    player.Click("Deal 1 damage");
    LetCardsLand(player);
    player.PointAt(CardsIn(ZoneKind::Stack).at(0));
    TakePicture(player, "ability");
    Resolve(player);

    player.Click(InHand(PosthumousPromotion));
    TakePicture(player, "graveyard");
    player.Click(CardIn(Pigeon, ZoneKind::Graveyard));
    Resolve(player);
    player.Drag(InHand(TheOriginalStapler), CardIn(Pigeon, ZoneKind::InPlay));
    TakePicture(player, "same_controller");
    player.Click(CardIn(StampOfUndo, ZoneKind::InPlay));
    Resolve(player);
    Expect(player, CardIn(Pigeon, ZoneKind::InPlay)->LiesSideways());
}

// The opponent gets one more blocker with each turn after his first.
void AttackWith(Player& player, int card_id, int blockers)
{
    BeginToyGame(player);
    Play(player, card_id);
    for (int turn = 0; turn <= blockers; ++turn)
        GoToNextTurn(player);
    GoOnUntilAsked(player, "Choose your attackers");
    player.Click(CardIn(card_id, ZoneKind::InPlay));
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
