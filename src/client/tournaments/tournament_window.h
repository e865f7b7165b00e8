#pragma once

#include "base/bytes.h"
#include "gui/backdrop_window.h"
#include "sound/continuous_sounds.h"

#include <string>

struct TournamentStatus {
    uint32_t TournamentID, RoomID, State;
    uint32_t EndTime; // of this state, in seconds since 1970; 0 takes the window away
    uint8_t Round;
};

void HandleTournamentStatusPacket(ByteView packet);

// The player is sure. The window that asked may have been replaced meanwhile.
void DropFromTournament(const GUIMessage& answer);

// What happens in a tournament, on the task bar's line: it counts down to the end of the present
// phase. Its menu leads to the tournament's room or out of the tournament.
class TournMessageWindow : public GUIBackdropWindow {
public:
    explicit TournMessageWindow(const TournamentStatus& status);

    const TournamentStatus Status;

    void Draw(int x, int y) override;
    void HandleTimerTick() override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    std::string HelpText() const override;

protected:
    ~TournMessageWindow() override = default;
    void Leaving() override;
    bool HandleMessage(const GUIMessage& message) override;

private:
    bool HasCountdown() const;
    int SecondsLeft() const; // 0 when the phase should have ended
    std::string Title() const;
    std::string Countdown() const;
    void GoToRoom() const;
    void AskToDrop();

    ContinuousSound tick_sound_; // of the last seconds for building a deck
    int last_second_shown_ = -1;
};

// A time that is left, such as "2 h 5 m" or "3:05", in a colour of the text markup. It begins with
// the colour and mostly ends with a blank.
std::string ConvertTimeInSecondsToEnglish(unsigned seconds, char colour);
