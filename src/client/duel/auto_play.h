#pragma once

#include <cstdint>

class GameLine;

// A replay that goes on by itself: at the first tick after each state that waits, it asks for the
// next.
class AutoPlay {
public:
    explicit AutoPlay(GameLine& line) : line_(line) {}

    void Start();
    void Stop() { is_on_ = false; }

    void NoteWaitingState() { step_is_due_ = true; }
    void SendWhatIsDue();

    // When the game is over.
    void LogReplayTime() const;

private:
    GameLine& line_;
    bool is_on_ = false, step_is_due_ = false;
    int64_t start_time_ = 0; // on the wall clock
};
