#include "base/log.h"
#include "practice/server/practice_server.h"

#include <cstdio>
#include <cstdlib>
#include <map>
#include <string>

using namespace std::chrono_literals;

namespace {

constexpr char usage[] = "practice_server [OPTION VALUE]...\n"
                         "    --address A    listens on this own address instead of 127.0.0.1\n"
                         "    --port P       listens on this port instead of 9896\n"
                         "    --log FILE     writes its log there instead of here\n"
                         "To see how a client copes:\n"
                         "    --busy N       is too busy for the first N log-ins\n"
                         "    --redirect P   sends log-ins on to port P\n"
                         "    --cut S        cuts all lines every S seconds\n"
                         "    --silent 1     lets clients connect and says nothing\n";

} // namespace

int main(int count, char** arguments)
{
    LogEnabled = false;
    setenv("VALDRIN_MESSAGES", "stderr", 1);
    std::map<std::string, std::string> options = {
        {"--address", "127.0.0.1"}, {"--port", "9896"}, {"--log", ""},     {"--busy", "0"},
        {"--redirect", "0"},        {"--cut", "0"},     {"--silent", "0"},
    };
    for (int i = 1; i < count; i += 2) {
        const auto option = options.find(arguments[i]);
        if (option == options.end() || i + 1 == count) {
            std::fputs(usage, stderr);
            return 1;
        }
        option->second = arguments[i + 1];
    }
    const auto number = [&](const char* option) { return std::atoi(options[option].c_str()); };

    const std::string& log_name = options["--log"];
    std::FILE* const log = log_name.empty() ? stdout : std::fopen(log_name.c_str(), "w");
    if (!log) {
        std::perror(log_name.c_str());
        return 1;
    }
    const auto write = [log](const std::string& line) {
        std::fprintf(log, "%s\n", line.c_str());
        std::fflush(log);
    };
    PracticeServer server(
        GetAddressFromName(options["--address"]), uint16_t(number("--port")), write);
    server.BusyLogIns = number("--busy");
    server.RedirectPort = uint16_t(number("--redirect"));
    server.Silent = number("--silent");
    write("listens on port " + std::to_string(server.Port()));

    const std::chrono::seconds period(number("--cut"));
    for (auto cut = platform::MonotonicTime() + period;;) {
        server.Serve(period.count() ? cut - platform::MonotonicTime() : 1h);
        if (period.count() && platform::MonotonicTime() >= cut) {
            server.CutLines();
            cut += period;
        }
    }
}
