#include "session/test_player.h"

#include "base/log.h"
#include "base/random_numbers.h"
#include "base/ticks.h"
#include "session/number_packets.h"

#include <cstdlib>

std::unique_ptr<RobotInfo> Autobot;
int NAutoBotGames = 1;

void RobotInfo::Validate()
{
    const bool plays = Flags & Plays && GameNumber;
    const bool signs_in = Flags & OnlySignsIn && AttemptLimit && RetrySeconds;
    if (!UserName.empty() && !Password.empty() && (plays || signs_in))
        Valid = true;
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

void RobotInfo::AskForGame() const
{
    SendNumber(PacketReplayGame, uint32_t(GameNumber));
}

void RobotInfo::SeeUser(std::string_view name, uint32_t user_id)
{
    if (Flags & HasPartner && name == PartnerName)
        PartnerID = user_id;
}

std::optional<std::string_view> RobotInfo::ReplyTo(std::string_view line)
{
    static constexpr std::string_view responses[] = {
        "*Go away I'm busy*",
        "*Don't bother me scrub*",
        "*I have to fill my hovercraft with eels*",
        "*It's not supposed to do that*",
        "*It works like I programmed it*",
        "*It works on my machine*",
        "*It's just an isolated incident*",
        "*Reboot your computer*",
        "*It'll be fixed in the next release*",
        "*Plug it in*",
        "*It's an unlikely coincidence*",
        "*It's not a bug - it's a feature*",
        "*It worked yesterday*",
        "*Someone changed my code*",
        "*Please submit a formal request*",
        "*Talk to me again in 5 minutes*",
        "*Read the FAQ*",
        "*What kind of question is that?*",
    };
    if (line.find('*') != line.npos)
        return {};
    return responses[RangeRand(int(std::size(responses)))];
}
