#pragma once

#include "client/games/game_requests.h"
#include "gui/gui_object.h"

class DeckSelectionWindow;
class GameChallengeWindow;
class GameStatusWindow;
class NewGameWindow;
class RoomWindow;
struct GameTableStatus;

// The part of the lobby screen that gets the player into games. It opens the forms, the deck window
// and the waiting rooms, which belong to their parents. The lobby owns it. Main thread only.
class LobbyGames {
public:
    explicit LobbyGames(RoomWindow& lobby) : lobby_(lobby) {}

    // The lobby's messages about games. False for any other.
    bool HandleMessage(const GUIMessage& message);

    // In the game's waiting room, which opens if need be.
    void ShowTable(const GameTableStatus& table);
    GameStatusWindow* FindWaitingRoom(uint32_t game_id) const; // or null

    void HideNewGameWindow();
    void HideDeckWindow();

private:
    void OpenNewGameWindow();
    void OpenChallengeWindow(uint32_t user_id, const std::string& name);
    void Join(const PendingJoin& join);
    void CompleteJoin(int message);

    RoomWindow& lobby_;

    // Made when first needed, and only hidden afterwards.
    GUIRef<NewGameWindow> new_game_;
    GUIRef<GameChallengeWindow> challenge_;
    GUIRef<DeckSelectionWindow> deck_;

    std::vector<GUIRef<GameStatusWindow>> waiting_rooms_;
};

// Closes the waiting room of a game or tournament, if there is one.
void DropGameTable(uint32_t id);

// Opens the form for a challenge to another user. The name is markup.
void ChallengeByID(uint32_t user_id, std::string name);
