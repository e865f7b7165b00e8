#include "client/chat/chat_panel.h"
#include "client/duel/test_duel.h"
#include "gui/string_gadget.h"
#include "tour/tour.h"

using namespace std::chrono_literals;
using enum practice::ToyCard;

namespace {

void Play(Player& player, int card)
{
    player.WaitUntilNothingMoves();
    player.Click(CardToClick(card, ZoneKind::Hand));
    player.WaitUntilNothingMoves();
}

// One Petty Cash after the other pays for all.
void MeetEveryQuestion(Player& player)
{
    player.SignIn();
    player.Click("No");
    Play(player, CustomsHouse);
    player.Click(CardToClick(CustomsHouse, ZoneKind::InPlay), platform::ShiftHeld);
    TakePicture(player, "card_menu");
    player.Click(Spot::OnScreen(1, 1));
    for (int times = 0; times < 3; ++times) {
        Play(player, PettyCash);
        player.Click(OwnMana(4));
    }

    Play(player, ZoningDispute);
    TakePicture(player, "card_chooser");
    player.Click("Select");
    Play(player, BrassUsher);
    TakePicture(player, "type_chooser");
    player.Click("Select");
    Play(player, QueueWarden);
    TakePicture(player, "top_card");
    player.Click("No");
    Play(player, BottomlessTipJar);
    TakePicture(player, "number");
    player.Click("OK");
    player.WaitUntilNothingMoves();
    TakePicture(player, "shield");
    Play(player, GrassOnTheAgenda);
    TakePicture(player, "piles");
    player.Click(Spot("Select").Nth(0));
    Play(player, InterestAccrues);
    player.Click(FaceOf(1));
    player.Click("OK to all");
    player.Wait(400ms);
    TakePicture(player, "coins");

    player.WaitUntilNothingMoves();
    player.Click(CardsIn(ZoneKind::Hand).front()->SecondHalf);
    player.WaitUntilNothingMoves();
    player.Fill(TheDuel().ChatBox().InputLine, "hurry\n");
    TakePicture(player, "reveal");
    OpenGameMenu(player);
    TakePicture(player, "game_menu");
    player.Click("Draw?");
    TakePicture(player, "draw");
}

void StepThroughAReplay(Player& player)
{
    player.SignIn();
    for (int turn = 0; turn < 4; ++turn) {
        player.Click(player.WithHelp("Next Turn"));
        player.WaitUntilNothingMoves();
    }
    TakePicture(player);
}

constexpr const char* asking_hand = "2016,1030,2012,2012,2012,2001,1021,1001,1024,1018,1011";

const Station stations[] = {
    {"duel_questions", MeetEveryQuestion, {.Server = {"--duel", "play", "--hand", asking_hand}}},
    {"duel_replay", StepThroughAReplay, {.Server = {"--duel", "replay"}}},
};

} // namespace
