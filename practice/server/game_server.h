#pragma once

#include "platform/os_clock.h"
#include "practice/server/game_recording.h"
#include "practice/server/serve_handoffs.h"
#include "practice/server/state_writer.h"

namespace practice {

// One toy game on its player's line: states go out, answers come in. What he plays is recorded, and
// a replay may have a recording; otherwise the opponent plays for both. Make it with make_shared.
class GameServer : public std::enable_shared_from_this<GameServer> {
public:
    GameServer(
        Server& server, std::shared_ptr<GameLine> line, ToyGame::Player player,
        const ToyGame::Setup& setup, const GameRecording* replayed = nullptr);

    const std::shared_ptr<GameLine> Line;
    ToyGame Game;

    void SendState();
    void SendGameOver(GameEnd end);
    void Concede() { SendGameOver(End().value_or(GameEnd{GameEnd::Won, 1})); }
    bool IsOver() const { return is_over_; }

private:
    void Joined();
    void Received(ByteView packet);

    bool IsSecondClick(ByteView packet);

    // What the player does in the game itself. False when no new state follows.
    bool TakeMove(ByteView packet);
    void TakeAction(ByteReader packet);
    void TakeDamage(ByteReader packet);
    bool TakePreferences(ByteReader packet);

    void TakeAdjournment(bool wants_it);
    void LetOpponentHear(const std::string& text);
    void LetOpponentSay(std::string_view words);
    void GreetTheTurn();
    void StepToNextTurn();
    void PlanNextStep();
    void Step();
    bool GoOn();                        // false when that has brought no new state
    std::optional<GameEnd> End() const; // once it is reached
    GameClocks RunClocks();

    Server& server_;
    const bool is_replay_, is_recorded_; // a replay of a recording is both
    GameRecording recording_;
    uint32_t steps_ = 0;
    size_t moves_replayed_ = 0, lines_said_ = 0;
    std::string advice_; // for a newcomer, in the chat when he first joins
    StateSlotRing slots_;
    bool step_is_planned_ = false, is_over_ = false, adjournment_is_offered_ = false;
    GameClocks clocks_;
    platform::nanoseconds clocks_read_{}, last_move_{};
};

} // namespace practice
