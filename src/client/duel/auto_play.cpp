#include "client/duel/auto_play.h"

#include "base/log.h"
#include "client/duel/game_line.h"
#include "net/packet_types.h"
#include "platform/os_clock.h"

#include <utility>

void AutoPlay::Start()
{
    is_on_ = step_is_due_ = true;
    start_time_ = platform::WallTime();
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
