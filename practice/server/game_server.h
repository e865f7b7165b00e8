#pragma once

#include "platform/os_clock.h"
#include "practice/server/serve_handoffs.h"
#include "practice/server/state_writer.h"
#include "practice/server/toy_game.h"

namespace practice {

// One toy game on its player's line: states go out, answers come in. Make it with make_shared.
class GameServer : public std::enable_shared_from_this<GameServer> {
public:
    GameServer(
        Server& server, std::shared_ptr<GameLine> line, ToyGame::Player player,
        const ToyGame::Cards& cards);

    const std::shared_ptr<GameLine> Line;
    ToyGame Game;

    void SendState();
    enum class Ending { Won, Drawn, Adjourned };
    void SendGameOver(Ending ending, int winner = 0);
    void Concede() { SendGameOver(Ending::Won, 1); }
    bool IsOver() const { return is_over_; }

private:
    void Joined();
    void Received(ByteView packet);
    void TakeAction(ByteReader packet);
    void TakeDamage(ByteReader packet);
    void TakePreferences(ByteReader packet);
    void LetOpponentHear(const std::string& text);
    void GreetTheTurn();
    void StepToNextTurn();
    void PlanNextStep();
    void Step();
    GameClocks RunClocks();

    Server& server_;
    const bool is_replay_;
    std::string advice_; // for a newcomer, in the chat when he first joins
    StateSlotRing slots_;
    bool step_is_planned_ = false, is_over_ = false;
    GameClocks clocks_;
    platform::nanoseconds clocks_read_{};
};

} // namespace practice
