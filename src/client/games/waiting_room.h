#pragma once

#include "client/games/table_status.h"
#include "gui/framed_window.h"

class AvatarRoom;
class GUIButton;
class GUIUnFramedChatBox;

// The waiting room of a game or tournament: its table, its chat, and the buttons with which the
// host starts and anybody leaves. It stays until the server starts the game or calls it off. Main
// thread only.
class GameStatusWindow : public GUIFramedWindow {
public:
    // Of the table it takes all but the players. The lobby hears of clicks on the picture.
    GameStatusWindow(const GameTableStatus& table, GUIObject* lobby);

    const uint32_t GameID;
    const bool IsTournamentQueue;

    // In place of those who were there.
    void ShowPlayers(std::vector<SeatedPlayer> players);

    // The client connects to the game. Leaving ends that, and what he types waits for the game's
    // chat.
    void GameBegins();

    GUIUnFramedChatBox& ChatBox() const { return *chat_; }

    void LayoutChildren() override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;

protected:
    ~GameStatusWindow() override = default;
    void Leaving() override;
    bool HandleMessage(const GUIMessage& message) override;

private:
    enum Message {
        MessageStart = 0x40000001,
        MessageLeave = 0x40000004,
        MessageStartWithFewer = 0x40000010,
    };

    void OfferToStart();
    void AskToStartWithFewer();

    const int play_format_;
    const bool is_host_;
    const GUIRef<GUIObject> lobby_;
    AvatarRoom* const table_;
    GUIUnFramedChatBox* const chat_;
    GUIButton *const start_, *const leave_, *const help_;
    GUIRef<GUIObject> question_; // while it is open
    bool game_begins_ = false;
    int player_count_ = 0;
};
