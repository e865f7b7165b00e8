#include "base/fail.h"
#include "base/log.h"
#include "base/random_numbers.h"
#include "cards/card_database.h"
#include "cards/play_formats.h"
#include "platform/os_random.h"
#include "practice/server/all_subjects.h"
#include "practice/server/practice_server.h"

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <string>

using namespace std::chrono_literals;

namespace {

volatile std::sig_atomic_t shall_end = 0;

} // namespace

int main(int count, char** arguments)
{
    LogEnabled = false;
    setenv("VALDRIN_MESSAGES", "stderr", 1);

    std::array<uint8_t, 4> seed{};
    platform::RandomBytes(seed);
    Randomize(ByteReader(seed).U32()); // another hand, and other packs, each evening

    practice::Server server({arguments + 1, arguments + count});
    practice::Options& options = server.Options;
    const std::string log_name = options.Text("--log FILE", "writes its log there, not here");
    const bool wants_help = options.Flag("--help", "shows this list");

    (void)LoadCardData();
    LoadPlayFormats();
    practice::AddAllSubjects(server);
    if (const std::string problems = options.Problems(); wants_help || !problems.empty()) {
        std::fprintf(
            wants_help ? stdout : stderr, "%spractice_server [OPTION]...\n%s", problems.c_str(),
            options.Usage().c_str());
        return wants_help ? 0 : 1;
    }

    // Its first line comes when the port is taken, so a server that runs already keeps its log.
    std::FILE* log = log_name.empty() ? stdout : nullptr;
    server.WriteLog = [&](const std::string& line) {
        if (!log && !(log = std::fopen(log_name.c_str(), "w")))
            Fail("The log %s cannot be written.", log_name.c_str());
        std::fprintf(log, "%s\n", line.c_str());
        std::fflush(log);
    };
    server.Listen();
    server.WriteLog("listens on port " + std::to_string(server.Port));

    // Asked to end, it still takes in what has come, such as the last player's sign-out.
    const auto end = [](int) { shall_end = 1; };
    std::signal(SIGTERM, end);
    if (std::signal(SIGHUP, end) == SIG_IGN) // it shall outlive its terminal
        std::signal(SIGHUP, SIG_IGN);
    while (!shall_end)
        server.Serve(1s);
    server.Serve(0s);
    server.SignAllOut();
}
