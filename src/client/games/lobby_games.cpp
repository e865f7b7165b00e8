#include "client/games/lobby_games.h"

#include "client/games/deck_selection.h"
#include "client/games/game_options_window.h"
#include "client/games/waiting_room.h"
#include "client/lobby/lobby_messages.h"
#include "client/lobby/room_display.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "client/outer_main_window.h"
#include "client/window_messages.h"
#include "gui/form_layout.h"
#include "session/game_types.h"
#include "session/login_session.h"
#include "session/test_player.h"

bool LobbyGames::HandleMessage(const GUIMessage& message)
{
    const auto first = uint32_t(message.P1), second = uint32_t(message.P2);
    switch (message.Code) {
    case MessageNewGame:
        OpenNewGameWindow();
        return true;
    case MessageNewGameDone:
        HideNewGameWindow();
        return true;
    case MessageChallengeUser:
        OpenChallengeWindow(first, *static_cast<const std::string*>(message.P3));
        return true;
    case MessageChallengeDone:
        HideWindow(challenge_);
        return true;

    case MessageJoinByPicture:
        if (const uint32_t id = static_cast<RoomItem*>(message.P3)->LowID(); !FindWaitingRoom(id))
            Join({.GameID = id, .Type = first, .Flag = uint8_t(second)});
        return true;
    case MessageJoinByRow:
        if (!FindWaitingRoom(first))
            Join({.GameID = first, .Type = second});
        return true;
    case MessageDeckChosen:
    case MessageDeckBrowse:
        CompleteJoin(message.Code);
        return true;
    case MessageDeckSelectionClosed:
        deck_->RememberName();
        HideDeckWindow();
        return true;

    case MessageShowGameTable:
        lobby_.Display->Canvas->ScrollToTable(first);
        return true;
    case MessageDropGameTable:
        Destroy(FindWaitingRoom(first));
        std::erase_if(waiting_rooms_, std::logical_not());
        return true;
    }
    return false;
}

void LobbyGames::OpenNewGameWindow()
{
    if (!new_game_) {
        new_game_ = new NewGameWindow(lobby_);
        CentreIn(lobby_, *new_game_);
    } else if (new_game_->Flags & FlagDisabled) {
        new_game_->UpdateTypeMenu();
    }
    ShowInFront(&lobby_, new_game_);
    new_game_->TakeKeyboard();
}

void LobbyGames::HideNewGameWindow()
{
    HideWindow(new_game_);
}

void LobbyGames::OpenChallengeWindow(uint32_t user_id, const std::string& name)
{
    if (!challenge_) {
        challenge_ = new GameChallengeWindow(lobby_);
        CentreIn(lobby_, *challenge_);
    }
    challenge_->SetChallengedUser(user_id, name);
    ShowInFront(OuterMainWindow, challenge_);
    challenge_->Deck->TakeKeyboard();
    ActivateWindowAndOrBeep(&lobby_, "");
    if (Autobot && Autobot->Flags & RobotInfo::HasPartner)
        challenge_->SendSealedMatch();
}

// A limited game leaves the deck window and its join as they are.
void LobbyGames::Join(const PendingJoin& join)
{
    if (join.Type & GameTypeLimited)
        return JoinGame(join, "", [](bool) {});
    if (!deck_) {
        deck_ = new DeckSelectionWindow(DeckSelectionWindow::Alone);
        lobby_.AddChild(deck_);
    }
    deck_->OpenFor(join, lobby_);
}

void LobbyGames::CompleteJoin(int message)
{
    deck_->RememberName();
    JoinGame(deck_->Join, deck_->ChosenFile(message), [this](bool sent) {
        if (sent)
            HideDeckWindow();
        else
            deck_->TakeKeyboard();
    });
}

void LobbyGames::HideDeckWindow()
{
    HideWindow(deck_);
}

GameStatusWindow* LobbyGames::FindWaitingRoom(uint32_t game_id) const
{
    for (GameStatusWindow* room : waiting_rooms_)
        if (room && room->GameID == game_id)
            return room;
    return nullptr;
}

void LobbyGames::ShowTable(const GameTableStatus& table)
{
    GameStatusWindow* room = FindWaitingRoom(table.GameID);
    const bool is_new = !room;
    if (is_new) {
        room = waiting_rooms_.emplace_back(new GameStatusWindow(table, &lobby_));
        OuterMainWindow->AddChild(room);
        CentreIn(lobby_, *room);
        room->ClampToBorders();
        if (!(lobby_.Flags & FlagDisabled))
            lobby_.TableToMakeVisible = table.GameID;
    }
    room->ShowPlayers(table.Players);
    if (!Modal) {
        room->BringToFront();
        if (is_new)
            room->TakeKeyboard();
    } else if (is_new) {
        room->Minimize();
        room->ContentsChanged();
    }
    room->RedrawRegion();
}

void DropGameTable(uint32_t id)
{
    if (MainWindow)
        Send(MainWindow->Room, {.Code = MessageDropGameTable, .P1 = id});
}

void ChallengeByID(uint32_t user_id, std::string name)
{
    if (user_id != Session.MyUserID)
        Send(MainWindow->Room, {.Code = MessageChallengeUser, .P1 = user_id, .P3 = &name});
}
