#include "client/lobby/lobby_packets.h"

#include "client/chat/chat_panel.h"
#include "client/chat/ignore_list.h"
#include "client/chat/user_lists.h"
#include "client/games/waiting_room.h"
#include "client/lobby/lobby_games.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "client/message_boxes.h"
#include "client/window_messages.h"
#include "gui/tab_list.h"
#include "net/packet_types.h"
#include "session/login_session.h"

namespace {

void ShowFirstTab()
{
    if (const auto& tabs = MainWindow->Tabs->SubWindows(); !tabs.empty())
        MainWindow->ShowTab(tabs.front());
}

} // namespace

void HandleRoomContentsPacket(ByteView packet)
{
    if (Session.IsLoggedIn)
        MainWindow->Room->SetDataFromPacket(packet);
}

void HandleRoomChangedPacket(ByteView packet)
{
    if (Session.IsLoggedIn)
        MainWindow->Room->ChangeRoom(ByteReader(packet).At(12).U16());
}

void MakeChatOfListedRoom(ByteView user_list)
{
    const std::optional<UserListPacket> list = ReadUserListPacket(user_list);
    if (list && list->ChannelType == CHAT_ROOM && !FindChatPanel(CHAT_ROOM, list->ChannelID))
        MainWindow->Room->ShowRoomChat(list->ChannelID);
}

void HandleGameTableStatusPacket(ByteView packet)
{
    if (!Session.IsLoggedIn)
        return;
    const GameTableStatus table = ReadGameTableStatus(packet);
    LobbyGames& games = *MainWindow->Room->Games;
    const GameStatusWindow* const room = games.FindWaitingRoom(table.GameID);
    if (!room || !room->IsTournamentQueue)
        ShowFirstTab();
    games.ShowTable(table);
}

void HandleShowFirstTabPacket(ByteView)
{
    ShowFirstTab();
}

void HandleTeamInvitePacket(ByteView packet)
{
    ByteReader reader(packet);
    const uint32_t sender = reader.At(12).U32(), event = reader.U32();
    if (IsUserOnIgnoreList(sender))
        return;
    CallAndAsk({
        .Text = reader.Text(),
        .Yes = MessageAcceptTeam,
        .No = MessageDeclineTeam,
        .P1 = sender,
        .P2 = event,
    });
}

void AnswerTeamInvite(const GUIMessage& answer)
{
    const auto sender = uint32_t(answer.P1), event = uint32_t(answer.P2);
    const bool yes = answer.Code == MessageAcceptTeam;
    Session.HandleDatagramToLoginServer(
        Packet(PacketTeamInviteAnswer).U32(event).U32(sender).U8(yes).At(24));
}
