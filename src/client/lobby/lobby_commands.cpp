#include "base/localised_text.h"
#include "client/chat/clan_name_window.h"
#include "client/lobby/lobby_games.h"
#include "client/lobby/room_display.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "client/message_boxes.h"
#include "client/settings/settings_window.h"
#include "client/tournaments/game_list_window.h"
#include "client/tournaments/tournament_options.h"
#include "client/window_messages.h"
#include "gui/form_layout.h"
#include "gui/web_pages.h"
#include "session/login_session.h"
#include "session/number_packets.h"

// What the lobby screen does at the player's word.

bool RoomWindow::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case MessageOpenSettings:
        OpenSettings(SettingsPage::Account);
        return true;
    case MessageMyGames:
        return MainWindow->GameList->Open();
    case MessageHome:
        history_.GoHome(Session.StartRoomID);
        SendNumber(PacketChangeRoom, HomeRoom);
        return true;
    case MessageBack:
        GoBack();
        return true;
    case MessageLobbyHelp:
        if (!Display->ShowHelp())
            ShowURL("file:webhelp/tabofc.htm");
        return true;
    case MessageLogOut:
        AskToLogOut();
        return true;
    case MessageLogOutConfirmed:
        Session.LogOut();
        return true;

    case MessageNewTournament:
        if (!new_tournament_)
            new_tournament_ = new StartTournamentWindow(*this, room_);
        new_tournament_->Open();
        return true;

    case MessageNewClan:
        OpenClanWindow<NewClanRequestWindow>(new_clan_);
        return true;
    case MessageClanMessage:
        OpenClanWindow<ClanInfoStringWindow>(clan_message_);
        return true;
    case MessageNewClanOkay:
        new_clan_->SendText();
        return true;
    case MessageClanMessageOkay:
        clan_message_->SendText();
        return true;

    case MessageChatUserClicked:
        Display->Canvas->ScrollToPerson(uint32_t(message.P1));
        return true;
    }
    return Games->HandleMessage(message);
}

void RoomWindow::GoBack()
{
    if (const auto room = history_.GoBack(Session.StartRoomID))
        SendNumber(PacketChangeRoom, *room);
    UpdateBackButton();
}

void RoomWindow::AskToLogOut()
{
    CallAndAsk(
        {
            .Title = GetString("Log Out Confirmation Window"),
            .Text = GetString("@WAre you sure you want to log out?"),
            .Yes = MessageLogOutConfirmed,
            .Target = this,
        },
        "sounds/announce.wav");
}

template <class Window>
void RoomWindow::OpenClanWindow(GUIRef<NewClanRequestWindow>& window)
{
    if (!window) {
        window = new Window;
        AddChild(window);
    }
    window->Enable();
    CentreIn(*this, *window);
    window->BringToFront();
    window->LayoutChildren();
    Redraw();
}
