#include "client/draft/test_draft.h"
#include "net/packet_types.h"
#include "tour/tour.h"

using namespace std::chrono_literals;

namespace {

void ShowBoosterDraft(Player& player)
{
    player.SignIn();
    for (int pick = 0; pick < 2; ++pick) {
        AwaitPick(player);
        player.Click(CardOnOffer(player, 0));
    }
    AwaitPick(player);
    player.Type("Who passed me this?\n");
    player.Wait(3s);
    player.Click(CardOnOffer(player, 1), platform::CtrlHeld);
    TakePicture(player, "pack");
    player.Click("Picks");
    TakePicture(player, "picks");
    player.Click("Resign");
    TakePicture(player, "resign");
    player.Click("No");
    player.ServerSends(
        Packet(PacketCancelGame).U32(TheDraft().Handoff.GameID).Text("The hall is closing."));
    player.UntilShown("The hall is closing.");
    TakePicture(player, "cancelled");
}

void ShowRochesterDraft(Player& player)
{
    player.SignIn();
    TakePicture(player, "question");
    player.Click("Yes");
    player.Wait(550ms);
    TakePicture(player, "coin");
    player.Until([&] { return !player.Boxes().empty(); });
    player.Click("Yes");
    TakePicture(player, "turn");
    player.Click(CardOnOffer(player, 3));
    player.Wait(1250ms);
    for (const int place : {7, 9, 12})
        player.Click(CardOnOffer(player, place));
    TakePicture(player, "reserves");
}

void ShowDeckBuilding(Player& player)
{
    player.SignIn();
    for (int pick = 0; pick < 3 * CardsInAPack; ++pick) {
        AwaitPick(player);
        player.Click(CardOnOffer(player, 0));
    }
    player.UntilShown("Add Lands");
}

void ShowTableOfFive(Player& player)
{
    player.SignIn();
    if (TheDraft().State().Rochester) {
        PassTheToss(player);
        player.Click(CardOnOffer(player, 0));
    }
    player.Wait(3700ms);
}

const Station stations[] = {
    {"booster_draft", ShowBoosterDraft, {.Server = {"--draft", "3"}}},
    {"booster_deck", ShowDeckBuilding, {.Server = {"--draft", "3"}}},
    {"booster_of_five", ShowTableOfFive, {.Server = {"--draft", "3", "--drafters", "5"}}},
    {"rochester_draft", ShowRochesterDraft, {.Server = {"--draft", "35", "--drafters", "8"}}},
    {"rochester_of_five", ShowTableOfFive, {.Server = {"--draft", "35", "--drafters", "5"}}},
};

} // namespace
