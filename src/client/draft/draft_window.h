#pragma once

#include "client/draft/draft_state.h"
#include "gui/backdrop_window.h"
#include "session/game_line.h"
#include "session/game_server_handoff.h"
#include "sound/continuous_sounds.h"

#include <memory>

class CardPopupWindow;
class CardSelectionWindow;
class CoinTossWindow;
class DraftCardWindow;
class DraftOrderWindow;
class DraftPeopleWindow;
class FlyingCardWindow;
class GUIUnFramedChatBox;

// The room of one draft, a tab of the main window. It owns the line to the draft server and the
// state, passes packets and clicks to the state, and has its parts show it. Main thread only.
class DraftWindow : public GUIGroupWindow {
public:
    // What it hears from its parts and boxes.
    enum Message {
        MessageDraftCardClicked = 0x40000064,  // P1 its place in the pick area, P2 with Ctrl
        MessageDraftTableClicked = 0x40000065, // beside the cards
        MessageDraftResign = 0x40000066,
        MessageDraftResignYes = 0x40000068,
        MessageDraftShowPicks = 0x4000006A, // P1 by the button, not by the stack
        MessageCallHeads = 0x4000006B,
        MessageCallTails = 0x4000006C,
        MessagePickFirst = 0x4000006D,
        MessagePickSecond = 0x4000006E,
        MessageDraftCancellationSeen = 0x400F4277,
    };

    DraftWindow(
        const GameServerHandoffPacket& handoff, std::unique_ptr<RealTCPConnection> connection);

    const GameServerHandoffPacket Handoff;

    const DraftState& State() const { return state_; }
    GUIUnFramedChatBox& ChatBox() const { return *chat_; }

    // In each pass of the main loop. A room whose line is lost makes way for a new hand-off.
    void ReadLine();

    // Takes any bytes, and may destroy the room.
    void HandlePacketFromGameServer(ByteView packet);

    void CloseLine();

    // The room stays until the player has read why.
    void ShowCancellation(const std::string& reason);

    void LayoutChildren() override;
    void HandleTimerTick() override;
    bool HandleKey(unsigned key, unsigned modifiers) override;
    void Enable() override;
    void Disable() override;

protected:
    ~DraftWindow() override;
    void Leaving() override;
    bool HandleMessage(const GUIMessage& message) override;

private:
    // The line, in draft_protocol.cpp
    void Rejoin();
    void AnnouncePack(ByteView packet);
    void Close();

    // Shows the state as it is now, and does what follows from its change.
    void Follow(const DraftSequel& sequel = {});
    void FollowPicks();
    void FollowCountdown();

    bool ShowsMotion() const;
    bool IsMoving() const;
    void Fly(const DraftSequel::Flight& flight);
    void TossCoin(bool heads);

    void ShowPicks(bool over_people);
    void Ask(std::string_view question, int yes, int no, std::optional<std::string> help = {});

    DraftState state_;
    GameLine line_;
    bool is_cancelled_ = false;
    ContinuousSound tick_;

    DraftCardWindow* const large_card_;
    DraftPeopleWindow* const people_;
    CardSelectionWindow* const pick_area_;
    DraftOrderWindow* const order_panel_;
    GUIUnFramedChatBox* const chat_;
    FlyingCardWindow* const flying_card_;
    CoinTossWindow* const coin_;
    CardPopupWindow* const picks_;
    std::vector<int> shown_picks_;
    std::vector<GUIRef<GUIObject>> questions_; // they go with the room
};

// All rooms, the oldest first.
extern std::vector<DraftWindow*> DraftWindows;
