#pragma once

#include "client/duel/answering.h"
#include "client/duel/auto_play.h"
#include "client/duel/card_actions.h"
#include "client/duel/card_drag.h"
#include "client/duel/card_input.h"
#include "client/duel/choosers.h"
#include "client/duel/choosing.h"
#include "client/duel/draw_offers.h"
#include "client/duel/duel_commands.h"
#include "client/duel/game_notices.h"
#include "client/duel/table_marks.h"
#include "client/duel/table_zones.h"
#include "gui/backdrop_window.h"
#include "session/game_line.h"
#include "session/game_server_handoff.h"

class GameScript;
class GUIUnFramedChatBox;
class TurnbarWindow;

// The table of one game, behind a tab of the main window. It owns the pieces of the duel and knows
// in which order they work; each piece keeps its own data.
//
// A state goes one way: from the line through the store into a GameState, with TakeState to the
// panels, bars and zones, and with LayoutChildren to the windows of the cards.
class ValdrinPlayWindow : public GUIGroupWindow {
public:
    // What the parts of the table tell it. The commands stand in duel_commands.h.
    enum Message {
        // From the prompt bar and the lists of names: P1 the answer (question.h), P2 its value.
        MessagePromptAnswered = 0x400F4240,
        // From the prompt bar: it has other buttons. P1 the question's flags.
        MessageQuestionChanged = 0x400F4290,
        // From the prompt bar's buttons for a replay.
        MessageReplayPlay = 0x400F42D6,
        MessageReplayStop = 0x400F42D7,
        MessageReplayStep = 0x400F42D8,
        MessageReplayNextTurn = 0x400F42D9,
        // From a status panel: P1 the PanelItem or the bit of a kind of mana, P2 the seat.
        MessagePanelPressed = 0x400F4241,
        MessagePanelRightPressed = 0x400F4243,
        // P1 the zone's number.
        MessageOpenGraveyard = 0x400F4253,
        // From the last box of a game.
        MessageResultsSeen = 0x400F4268,
        MessageCancellationSeen = 0x400F4277,
    };

    // The hand-off has from 1 to MostSeats seats. The window sends nothing while it is built.
    ValdrinPlayWindow(
        const GameServerHandoffPacket& handoff, std::unique_ptr<RealTCPConnection> connection);

    const GameServerHandoffPacket Handoff;
    PendingDrawOffer DrawOffer;

    const Seating& Seats() const { return seats_; }
    const TableZones& ZoneWindows() const { return zones_; }
    GUIUnFramedChatBox& ChatBox() const { return *chat_; }
    GameScript& Script() const { return *script_; }
    bool DragsCard() const { return drag_.IsOn(); }

    int ActivePlayer() const { return active_player_; }

    // In each pass of the main loop. The first may destroy the window.
    void HandleGameStatusUpdates();
    void UpdateLifeAnimsAndSounds();

    // One from its game server, now. It may destroy the window.
    void HandlePacketFromGameServer(ByteView packet);

    // The login server has ended the game.
    void NoteCancelled() { cancelled_ = true; }

    // It has a result or was called off: only its last box is still to be read.
    bool IsOver() const { return cancelled_ || game_is_over_; }
    void CloseLine();

    // Takes over how cards in play are to look, and the player's background.
    void ApplyDisplayPreferences();

    void Draw(int x, int y) override;
    void LayoutChildren() override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    void HandleTimerTick() override;
    void Animate() override;
    bool HandleKey(unsigned key, unsigned modifiers) override;

protected:
    ~ValdrinPlayWindow() override;
    void Leaving() override;
    bool HandleMessage(const GUIMessage& message) override;

private:
    bool CanGetStatusUpdates() const;
    bool AnimationHolds() const;
    void EndHolds();
    void UpdatePromptBar();
    void ConnectAgain();

    void TakeStatePacket(ByteView packet);
    void TakeCancellation(ByteView packet);
    void TakeGameOver(ByteView packet);
    void TakeLeftGame(ByteView packet);

    void TakeState(const GameState& state);
    void FollowReplay(bool waits);
    void TakeProgress(const PlayerStatus& status, bool waits);
    void TakeProgress(const TurnStep& step, bool waits);

    void SendPreferences();

    Seating seats_;
    GameLine line_;
    StateStore store_;
    AutoPlay auto_play_;

    // Children
    PromptingWindow* const prompt_;
    CardPreviewWindow* const preview_;
    TurnbarWindow* const turn_bar_;
    GUIUnFramedChatBox* const chat_;
    InvisibleWindow* const overlay_;

    // Each is built after those that it works with, but for zones_, whose cards report to
    // card_input_: those before it only keep the reference until it is there.
    const std::unique_ptr<GameScript> script_;
    TableMarks marks_;
    Answering answering_;
    Choosing choosing_;
    CardActions actions_;
    CardDrag drag_;
    CardInput card_input_;
    TableZones zones_;
    Choosers choosers_;
    DuelCommands commands_;
    GameNotices notices_;

    int turn_number_ = 0, active_player_ = 0;
    bool cancelled_ = false, game_is_over_ = false;
};

// All there are, the oldest first.
extern std::vector<ValdrinPlayWindow*> PlayWindows;
