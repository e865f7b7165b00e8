#include "shell/command_line.h"

#include "base/localised_text.h"
#include "base/log.h"
#include "client/duel/game_record.h"
#include "client/game_servers/pending_handoffs.h"
#include "client/lobby/room_text_code.h"
#include "gui/fonts.h"
#include "preferences/proxy_settings.h"
#include "session/login_session.h"
#include "session/test_player.h"

#include <cstdlib>
#include <cstring>
#include <string>

namespace {

// A player whose name ends in an even number has a partner: the argument or, without one, the
// player with the number before. The others wait to be asked.
bool ChoosePartner(RobotInfo& robot, const char* argument)
{
    constexpr size_t before_number = 5;
    const std::string& name = robot.UserName;
    const int number = name.size() > before_number ? std::atoi(&name[before_number]) : 0;
    if (number % 2 != 0)
        return false;
    robot.PartnerName = argument ? argument : "stest" + std::to_string(number - 1);
    return true;
}

RobotInfo& TestPlayer()
{
    if (!Autobot)
        Autobot = std::make_unique<RobotInfo>();
    return *Autobot;
}

void UseProxy(const std::string& address)
{
    constexpr int usual_port = 1080;
    const size_t colon = address.find(':');
    const bool has_port = colon != address.npos;
    UseSocksProxy(address.substr(0, colon), has_port ? std::atoi(&address[colon + 1]) : usual_port);
}

} // namespace

void ReadCommandLine(std::span<char* const> arguments)
{
    std::string login_server;
    for (size_t i = 1; i < arguments.size() && arguments[i][0] == '-'; ++i) {
        const char letter = arguments[i][1];
        const char* value = i + 1 < arguments.size() ? arguments[i + 1] : nullptr;
        if (letter && std::strchr("MNPRTUXcnw", letter)) {
            if (!value && letter != 'c') {
                Log("switch -%c lacks its value", letter);
                continue;
            }
            ++i;
        }
        switch (letter) {
        case 'F':
            DumpFonts = true;
            break;
        case 'L':
            OpenLanguageFile("template.cat", "backwards");
            break;
        case 'M':
            login_server = value;
            break;
        case 'S':
            Session.SimulateASlowConnection = true;
            break;
        case 'X':
            UseProxy(value);
            break;
        case 'o':
            UseSetSocketOpt = true;
            break;
        case 'q':
            StartCountingRoomTexts();
            break;
        case 's':
            Session.Be_MultiThreaded = !Session.Be_MultiThreaded;
            break;
        case 'z':
            GameRecordMode = GameRecord::Armed;
            break;

        case 'A':
            TestPlayer().Flags |= RobotInfo::HasPartner;
            TestPlayer().GameNumber = -1;
            if (ChoosePartner(TestPlayer(), value) && value)
                ++i;
            break;
        case 'N':
            NAutoBotGames = std::atoi(value);
            break;
        case 'P':
            TestPlayer().Password = value;
            break;
        case 'R':
            TestPlayer().Flags |= RobotInfo::Plays;
            TestPlayer().GameNumber = std::atoi(value);
            break;
        case 'T':
            TestPlayer().Flags |= RobotInfo::Joins;
            TestPlayer().GameNumber = std::atoi(value);
            break;
        case 'U':
            TestPlayer().UserName = value;
            break;
        case 'c':
            TestPlayer().Flags |= RobotInfo::OnlySignsIn;
            TestPlayer().Command = value ? value : "";
            break;
        case 'n':
            TestPlayer().Flags |= RobotInfo::OnlySignsIn;
            TestPlayer().AttemptLimit = uint8_t(std::atoi(value));
            break;
        case 'w':
            TestPlayer().Flags |= RobotInfo::OnlySignsIn;
            TestPlayer().RetrySeconds = uint8_t(std::atoi(value));
            break;
        }
        if (Autobot)
            Autobot->Validate();
    }
    Session.ChooseServers(login_server);
}
