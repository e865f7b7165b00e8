#pragma once

#include "base/bytes.h"
#include "client/duel/seating.h"
#include "sound/continuous_sounds.h"

#include <map>

class CardWindow;
class PromptingWindow;
class TableZones;
class ValdrinPlayWindow;

// What a game server tells the player beside its states: sounds, warnings, revealed cards, and that
// his opponent wants to adjourn.
class GameNotices {
public:
    GameNotices(ValdrinPlayWindow& duel, PromptingWindow& bar, CardWindow& preview);

    // The packets
    void TakeSound(ByteView packet);
    void TakeAdjournQuestion(ByteView packet);
    void TakeInactionWarning(ByteView packet);
    void TakeRevealedCard(ByteView packet);

    void PlayWaitingSounds(); // with each state
    void EndWarning();

private:
    ValdrinPlayWindow& duel_;
    PromptingWindow& bar_;
    CardWindow& preview_;
    std::map<int, std::string> waiting_sounds_; // by their slots
    ContinuousSound tick_sound_;
    std::array<int, MostSeats> reveal_counts_{};
};
