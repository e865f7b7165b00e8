#include "net/packet_types.h"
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

void ShowSignInProgress(Player& player)
{
    player.TryToSignIn();
    player.UntilShown("sending login information");
}

void ShowLostServer(Player& player)
{
    player.SignIn();
    player.StartServer();
    player.UntilShown("You have lost your connection");
    TakePicture(player);
    player.Click("OK");
    player.StopServer();
    player.TryToSignIn();
    TakePicture(player, "unreachable");
}

void ShowServersBoxes(Player& player)
{
    const struct {
        const char* Name;
        ByteWriter Packet;
        const char* Answer;
    } boxes[] = {
        {"question", Packet(PacketServerQuestion).U32(7).Text("Leave the queue?"), "No"},
        {"trade", Packet(PacketTradeRequest).Text("Pemberly").At(60).U32(904), "No"},
        {"team", Packet(PacketTeamInvite).U32(901).U32(77).Text("Join the Owls?"), "No"},
        {"resume", Packet(PacketResumeQuestion).U32(1).At(20).U32(8).Text("Torvald"), "No"},
        {"banned", Packet(PacketDeckNotLegal).U32(8).U32(1).U32(1015).U8(64).U8(1), "OK"},
        {"cancelled", Packet(PacketCancelGame).U32(8).Text("The host has left."), "Yes"},
        {"crash", Packet(PacketGameOver).U32(16).At(20).U8(1), "OK"},
        {"bye", Packet(PacketBye).U32(24), "OK"},
        {"clan", Packet(PacketClanDrop), "OK"},
    };
    player.SignIn();
    for (const auto& box : boxes) {
        player.ServerSends(box.Packet);
        TakePicture(player, box.Name);
        player.Click(box.Answer);
    }
}

void ShowVoiceChat(Player& player)
{
    player.SignIn();
    player.ServerSends(Packet(PacketVoiceChatStarted).U32(901).Text("Maribel"));
    player.PointAt("(Voice) Maribel");
    player.UntilShown("Voice Chat with Maribel");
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
    player.Click("Drop");
    TakePicture(player, "drop");
}

void ShowHandOffCountdown(Player& player)
{
    player.SignIn();
    player.ServerSends(
        practice::HandoffPacket({.Address = {127, 0, 0, 1}, .Port = 1, .GameID = 8}));
    player.ServerSends(practice::HandoffPacket({.GameID = 16})); // has no address
    player.Wait(std::chrono::seconds(61));
    player.UntilShown("Time left: 5 minutes, 59 seconds.");
    TakePicture(player);
    player.Wait(std::chrono::minutes(6));
    player.UntilShown("Failed to connect");
    TakePicture(player, "given_up");
    player.Click("OK");
    player.Wait(std::chrono::minutes(3));
    player.UntilShown("Failed to init");
    TakePicture(player, "no_socket");
}

const Station stations[] = {
    {"sign_in", ShowSignIn},
    {"refusal", ShowRefusal},
    {"signing_in", ShowSignInProgress, {.Server = {"--silent"}}},
    {"lost_server", ShowLostServer},
    {"box", ShowServersBoxes},
    {"voice_chat", ShowVoiceChat},
    {"busy_servers", ShowBusyServers, {.Server = {"--busy", "1"}}},
    {"main_window", ShowMainWindow, {.Server = {"--notices"}}},
    {"hand_off", ShowHandOffCountdown},
};

} // namespace
