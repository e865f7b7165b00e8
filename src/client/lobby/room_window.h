#pragma once

#include "client/lobby/news_ticker.h"
#include "client/lobby/room_history.h"
#include "client/lobby/room_intake.h"
#include "client/lobby/room_state.h"

class GUIButton;
class GUIFramedChatBox;
class LobbyGames;
class NewClanRequestWindow;
class RoomDisplayWindow;
class StartTournamentWindow;

// The lobby screen, the first tab of a player who is signed in: at the left a menu and the news, at
// the right the room and below it the room's chat. It belongs to the main window, and what it knows
// of rooms ends with the session. Main thread only.
//
// How it is put together is in room_window.cpp, the way from a packet to the screen in
// room_rebuild.cpp, and its commands are in lobby_commands.cpp.
class RoomWindow : public GUIGroupWindow {
public:
    // What it gets from its menu and from the room. What concerns games is in lobby_games.h.
    enum Message {
        MessageOpenSettings = 0x4000006B,
        MessageMyGames = 0x40000451,
        MessageHome = 0x400F426E,
        MessageBack = 0x400F426F,
        MessageLobbyHelp = 0x400F4243,
        MessageLogOut = 0x40000467,
        MessageLogOutConfirmed = 0x40000468,

        MessageNewTournament = 0x4000000B,
        MessageNewClan = 13,
        MessageClanMessage = 14,
    };

    // Hidden, as a child of the main window.
    explicit RoomWindow(GUIObject* parent);

    RoomDisplayWindow* const Display;
    const std::unique_ptr<LobbyGames> Games;

    // Of the room that it shows, with only the game types that are open to the player.
    const RoomHead& Room() const { return room_; }

    // The server has let the player in, to Session.MyRoomID.
    void LoggedIn();

    // The packets of the room's contents and of a change of room.
    void SetDataFromPacket(ByteView packet);
    void ChangeRoom(uint16_t room);

    // In each pass of the main loop. A state waits while the lobby is hidden, and while the player
    // holds the mouse on something that it would replace.
    void ShowWaitingState();

    // Shows the chat of this room alone, which is made if need be.
    void ShowRoomChat(uint32_t room);

    uint32_t TableToMakeVisible = 0; // the game to scroll to after the next state, or 0

    void Enable() override;
    void LayoutChildren() override;
    bool HandleKey(unsigned key, unsigned modifiers) override;
    void HandleTimerTick() override;

protected:
    ~RoomWindow() override;
    bool HandleMessage(const GUIMessage& message) override;

private:
    void LayOutMenu();
    int DisplayHeight() const;
    GUIFramedChatBox* AddRoomChat();
    void UpdateBackButton();

    void ProcessRoomState(bool was_hidden);

    void GoBack();
    void AskToLogOut();
    template <class Window>
    void OpenClanWindow(GUIRef<NewClanRequestWindow>& window);

    std::vector<GUIButton*> menu_; // from the top
    GUIButton* back_button_ = nullptr;
    NewsTicker ticker_{*this};

    std::vector<GUIFramedChatBox*> chats_; // of all rooms so far, from the first one on
    GUIFramedChatBox* chat_ = nullptr;     // the one that is shown

    // Made when first asked for.
    GUIRef<NewClanRequestWindow> new_clan_, clan_message_;
    GUIRef<StartTournamentWindow> new_tournament_;

    RoomIntake intake_;
    RoomHead room_;
    bool room_changed_ = true; // since the last state that was shown
    RoomHistory history_;
};
