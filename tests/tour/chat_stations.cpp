#include "client/chat/buddy_list.h"
#include "client/chat/chat_panel.h"
#include "client/chat/clan_requests.h"
#include "client/chat/clan_window.h"
#include "client/lobby/room_canvas.h"
#include "gui/buttons.h"
#include "gui/string_gadget.h"
#include "gui/text_box.h"
#include "net/packet_types.h"
#include "tour/tour.h"

namespace {

// Gives the place of a buddy's name.
Spot OpenBuddyList(Player& player, const char* buddy)
{
    player.SignIn();
    player.Click("My buddies");
    return Spot(buddy).In(player.The<BuddyListWindow>());
}

const GUIUnFramedChatBox* OpenChatWithMaribel(Player& player)
{
    constexpr uint32_t maribel = 901;
    player.DoubleClick(OpenBuddyList(player, "Maribel"));
    player.Click(player.The<BuddyListWindow>()->DragBar->MinimiseGadget);
    return FindChatPanel(CHAT_PRIVATE, maribel);
}

void ShowPrivateChat(Player& player)
{
    const GUIUnFramedChatBox* const chat = OpenChatWithMaribel(player);
    player.Fill(chat->InputLine, "Good evening!\n");
    player.UntilShown("Well met");
    player.Type("note\n");
    player.UntilShown("Response:");
    TakePicture(player, "message");
    player.Click("Delete");
    player.RightClick(Spot("Maribel").In(chat->UserList));
    TakePicture(player);
}

void ShowSystemChat(Player& player)
{
    player.Fill(OpenChatWithMaribel(player)->InputLine, "system\n");
    player.Wait(platform::seconds(3));
}

void ShowBuddyList(Player& player)
{
    const Spot absent = OpenBuddyList(player, "Oswin");
    TakePicture(player);
    player.DoubleClick(absent);
    player.Type("Any luck with the fish?");
    TakePicture(player, "message");
}

void ShowProfile(Player& player)
{
    player.RightClick(OpenBuddyList(player, "Maribel"));
    player.Click("Information");
    player.UntilShown("RATINGS");
}

void ShowClan(Player& player)
{
    const GUIUnFramedChatBox* const chat = OpenChatWithMaribel(player);
    player.Fill(chat->InputLine, "clan\n");
    player.UntilShown("Do you accept?");
    TakePicture(player, "invitation");
    player.Click("Yes");
    player.Click(chat->Frame->DragBar->CloseGadget);
    const GUIUnFramedChatBox* const clan = player.The<ClanInfoWindow>()->Chat;
    player.Fill(clan->InputLine, "Thank you for having me. What do you play, Saffi?\n");
    player.UntilShown("Saffi: ");
    player.Click(Spot("Nerissa").In(clan->UserList));
    TakePicture(player);
}

void ShowClanRequests(Player& player)
{
    player.SignIn();
    player.ServerSends(
        Packet(PacketClanRequest).U32(902).Text("Torvald", 30).Text("The Loud Ones"));
    player.ServerSends(Packet(PacketClanRequest).U32(907).Text("Saffi", 30).Text("Acorn Guard"));
    player.Click("The Loud Ones");
}

void ShowCaptainsQuestions(Player& player)
{
    player.SignIn();
    player.Click(Spot("Clans").In(player.The<RoomBitmapsWindow>()));
    player.Click("New Clan");
    player.Fill(player.Near<GUIStringGadget>("Clan Name"), "Owls");
    player.Click(player.WithHelp("OK"));
    player.Click(Spot("Owls").In(player.The<ClanRequestWindow>()));
    player.Click("Approve");
    player.Click(Spot("Owls").Nth(1)); // on the task bar, below the list

    const struct {
        const char *Picture, *Member, *Choice;
    } questions[] = {
        {"promote", "Saffi", "Promote to captain"},
        {"kick", "Saffi", "Kick from clan"},
        {"drop", "tester", "Drop from clan"},
    };
    for (const auto& [picture, member, choice] : questions) {
        player.RightClick(Spot(member).In(player.The<ClanInfoWindow>()->Chat->UserList));
        player.Click(choice);
        TakePicture(player, picture);
        player.Click("No");
    }
}

void ShowKickWindow(Player& player)
{
    player.RightClick(OpenBuddyList(player, "Torvald"));
    player.Click("Kick user");
    player.Fill(player.Near<GUIStringGadget>("Reason for kicking"), "Attacks out of turn");
}

const Station stations[] = {
    {"private_chat", ShowPrivateChat},
    {"system_chat", ShowSystemChat},
    {"buddy_list", ShowBuddyList},
    {"profile", ShowProfile},
    {"clan", ShowClan},
    {"clan_requests", ShowClanRequests},
    {"clan_captain", ShowCaptainsQuestions},
    {"kick", ShowKickWindow, {.Server = {"--account", "0x43"}}},
};

} // namespace
