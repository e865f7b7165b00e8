#include "practice/server/serve_handoffs.h"
#include "tour/tour.h"

namespace {

void ShowSignIn(Player& player)
{
    player.UntilShown("User Name");
    player.Type("tester\tsecret");
}

void ShowRefusal(Player& player)
{
    player.TryToSignIn("tester", "wrong");
    player.UntilShown("This is not your password.");
}

void ShowBusyServers(Player& player)
{
    player.TryToSignIn();
    player.UntilShown("Will try to reconnect in 25 seconds.");
}

void ShowMainWindow(Player& player)
{
    player.SignIn();
    TakePicture(player, "greeting");
    player.Click("OK");
    player.RightClick("Starts in:");
    TakePicture(player);
}

void ShowHandOffCountdown(Player& player)
{
    player.SignIn();
    player.ServerSends(
        practice::HandoffPacket({.Address = {127, 0, 0, 1}, .Port = 1, .GameID = 8}));
    player.Wait(std::chrono::seconds(61));
    player.UntilShown("Time left: 5 minutes, 59 seconds.");
}

const Station stations[] = {
    {"sign_in", ShowSignIn},
    {"refusal", ShowRefusal},
    {"busy_servers", ShowBusyServers, {.Server = {"--busy", "1"}}},
    {"main_window", ShowMainWindow, {.Server = {"--notices"}}},
    {"hand_off", ShowHandOffCountdown},
};

} // namespace
