#include "client/lobby/lobby_games.h"

#include "client/chat/chat_panel.h"
#include "client/games/deck_selection.h"
#include "client/games/game_options_window.h"
#include "client/games/game_requests.h"
#include "client/games/waiting_room.h"
#include "client/lobby/room_display.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "client/outer_main_window.h"
#include "client/window_messages.h"
#include "gui/focus.h"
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
    }
    return false;
}

void LobbyGames::OpenNewGameWindow()
{
    if (!new_game_) {
        new_game_ = new NewGameWindow(lobby_.Room());
        CentreIn(lobby_, *new_game_);
    } else if (new_game_->Flags & FlagDisabled) {
        new_game_->UpdateTypeMenu();
    }
    ShowInFront(&lobby_, new_game_);
    OfferKeyboard(new_game_->MainField); // the comment, wherever he was last time
}

void LobbyGames::HideNewGameWindow()
{
    HideWindow(new_game_);
}

void LobbyGames::OpenChallengeWindow(uint32_t user_id, const std::string& name)
{
    if (!challenge_) {
        challenge_ = new GameChallengeWindow;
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

UnsentLine LobbyGames::CloseWaitingRoom(uint32_t game_id)
{
    GameStatusWindow* const room = FindWaitingRoom(game_id);
    if (!room)
        return {};
    UnsentLine typed = room->ChatBox().Unsent();
    Destroy(room);
    std::erase_if(waiting_rooms_, std::logical_not());
    return typed;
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
        if (is_new) {
            ReleaseKeyboardAfterClick();
            room->ChatBox().TakeKeyboard();
        }
    } else if (is_new) {
        room->Minimize();
        room->ContentsChanged();
    }
    room->RedrawRegion();
}

UnsentLine DropGameTable(uint32_t id)
{
    if (!MainWindow || !MainWindow->Room)
        return {};
    return MainWindow->Room->Games->CloseWaitingRoom(id);
}

void ShowThatGameBegins(uint32_t id)
{
    if (GameStatusWindow* const room = MainWindow->Room->Games->FindWaitingRoom(id))
        room->GameBegins();
}

void ChallengeUser(const GUIMessage& request)
{
    const auto user_id = uint32_t(request.P1);
    if (user_id != Session.MyUserID)
        MainWindow->Room->Games->OpenChallengeWindow(
            user_id, *static_cast<const std::string*>(request.P3));
}

void RetryWithOtherDeck(const GUIMessage& answer)
{
    const PendingJoin join = {
        .GameID = uint32_t(answer.P1),
        .Type = uint32_t(answer.P2),
        .Flag = uint8_t(uintptr_t(answer.P3)),
    };
    JoinGame(join, "", [join](bool sent) {
        if (sent)
            MainWindow->Room->Games->HideDeckWindow();
        else
            SendCancelGame(join.GameID);
    });
}
