#pragma once

#include "client/unsent_line.h"
#include "gui/gui_object.h"

class DeckSelectionWindow;
class GameChallengeWindow;
class GameStatusWindow;
class NewGameWindow;
class RoomWindow;
struct GameTableStatus;
struct PendingJoin;

// The part of the lobby screen that gets the player into games. It opens the forms, the deck window
// and the waiting rooms, which belong to their parents. The lobby owns it. Main thread only.
class LobbyGames {
public:
    explicit LobbyGames(RoomWindow& lobby) : lobby_(lobby) {}

    // From the room, to the lobby screen.
    enum Message {
        MessageNewGame = 0x40000006,
        MessageJoinByPicture = 2,      // P1 the game's type, P2 the join flag, P3 the RoomItem
        MessageJoinByRow = 0x4000045E, // P1 the game, P2 its type
    };

    // These, and those of the windows that it has opened. False for any other.
    bool HandleMessage(const GUIMessage& message);

    void OpenChallengeWindow(uint32_t user_id, const std::string& name);

    // In the game's waiting room, which opens if need be.
    void ShowTable(const GameTableStatus& table);
    GameStatusWindow* FindWaitingRoom(uint32_t game_id) const; // or null
    UnsentLine CloseWaitingRoom(uint32_t game_id);

    void HideNewGameWindow();
    void HideDeckWindow();

private:
    void OpenNewGameWindow();
    void Join(const PendingJoin& join);
    void CompleteJoin(int message);

    RoomWindow& lobby_;

    // Made when first needed, and only hidden afterwards.
    GUIRef<NewGameWindow> new_game_;
    GUIRef<GameChallengeWindow> challenge_;
    GUIRef<DeckSelectionWindow> deck_;

    std::vector<GUIRef<GameStatusWindow>> waiting_rooms_;
};

// Closes the waiting room of a game or tournament, if there is one. Gives what the player was
// typing there.
UnsentLine DropGameTable(uint32_t id);

// The server has started it: its waiting room stays until the game's window opens.
void ShowThatGameBegins(uint32_t id);

// What the main window does at these messages (client/window_messages.h).
void ChallengeUser(const GUIMessage& request);
void RetryWithOtherDeck(const GUIMessage& answer);
