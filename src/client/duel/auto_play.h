#pragma once

#include <cstdint>
#include <utility>

class GameLine;

// How a replay goes on: a step or a turn at a time, or by itself. Then it asks for the next state
// at the first tick after each one that waits.
class AutoPlay {
public:
    explicit AutoPlay(GameLine& line) : line_(line) {}

    void Start();
    void Stop() { is_on_ = false; }

    // Both stop it, and are not asked again before the next state.
    void Step();
    void NextTurn(int turn, int active_player); // once in each turn

    void NoteState(bool waits);
    void SendWhatIsDue();

    // When the game is over.
    void LogReplayTime() const;

private:
    GameLine& line_;
    bool is_on_ = false, step_is_due_ = false, step_requested_ = false;
    std::pair<int, int> turn_left_ = {-1, -1}; // by NextTurn
    int64_t start_time_ = 0;                   // on the wall clock
};
