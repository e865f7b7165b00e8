#include "client/duel/auto_play.h"

#include "base/log.h"
#include "net/packet_types.h"
#include "platform/os_clock.h"
#include "session/game_line.h"

void AutoPlay::Start()
{
    is_on_ = step_is_due_ = true;
    start_time_ = platform::WallTime();
}

void AutoPlay::Step()
{
    if (std::exchange(step_requested_, true))
        return;
    Stop();
    line_.Send(Packet(PacketReplayStep));
}

void AutoPlay::NextTurn(int turn, int active_player)
{
    const std::pair now(turn, active_player);
    if (step_requested_ || std::exchange(turn_left_, now) == now)
        return;
    Stop();
    step_requested_ = true;
    line_.Send(Packet(PacketReplayNextTurn));
}

void AutoPlay::NoteState(bool waits)
{
    step_requested_ = false;
    step_is_due_ |= waits;
}

void AutoPlay::SendWhatIsDue()
{
    if (is_on_ && std::exchange(step_is_due_, false))
        line_.Send(Packet(PacketReplayStep));
}

void AutoPlay::LogReplayTime() const
{
    const int seconds = is_on_ ? int(platform::WallTime() - start_time_) : 0;
    if (seconds != 0)
        Log("\nReplay Time: %d minutes  %d seconds", seconds / 60, seconds % 60);
}
