#include "client/shell/test_player.h"

#include "base/log.h"
#include "base/ticks.h"
#include "client/session/login_session.h"

#include <cstdlib>

std::unique_ptr<RobotInfo> Autobot;
int NAutoBotGames = 1;

bool RobotInfo::IsValid() const
{
    if (UserName.empty() || Password.empty())
        return false;
    return (Flags & Plays && GameNumber) || (Flags & OnlySignsIn && AttemptLimit && RetrySeconds);
}

void RobotInfo::StartWaiting()
{
    Attempts = 0;
    AttemptTimer = GetTimerCount();
}

int RobotInfo::SecondsToNextSignIn() const
{
    return RetrySeconds - int((GetTimerCount() - AttemptTimer) / Second);
}

bool RobotInfo::NextSignInIsDue()
{
    if (SecondsToNextSignIn() > 0)
        return false;
    AttemptTimer = GetTimerCount();
    if (++Attempts < AttemptLimit)
        return true;
    Attempts = 0;
    if (!Command.empty())
        Log("the test player's command gives %d", std::system(Command.c_str()));
    return false;
}

void RobotInfo::StartPlaying() const
{
    constexpr uint16_t playing_room = 110, joining_room = 103;
    if (!(Flags & (Plays | Joins | HasPartner)))
        return;
    const bool only_joins = Flags & Joins && !(Flags & Plays);
    const uint16_t room = only_joins ? joining_room : playing_room;
    Session.HandleDatagramToLoginServer(Packet(PacketChangeRoom).U16(room).At(16));
    if (!(Flags & Plays))
        return;
    for (int i = 0; i < NAutoBotGames; ++i)
        Session.HandleDatagramToLoginServer(Packet(PacketReplayGame).U32(uint32_t(GameNumber)));
}
