#include "base/log.h"
#include "platform/os_clock.h"
#include "temp_folder.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

// The log opens once in a process, so each case has a process of its own.
void LogTwoLines(const std::string& folder)
{
    std::filesystem::current_path(folder);
    platform::StopClocks();
    platform::AdvanceClocks(1500ms - platform::MonotonicTime());
    Log("duel %d begins", 7);
    LogEnabled = false;
    Log("unseen");
    std::exit(0);
}

TEST(LogTest, LinesCarryTheClockAndTheFileItsName)
{
    const struct {
        const char *log_file_name, *address, *expected;
    } cases[] = {
        {nullptr, nullptr, "game.log"},
        {nullptr, "abc", "game.log.abc"},
        {"other.txt", "abc", "other.txt"},
    };
    for (const auto& [log_file_name, address, expected] : cases) {
        const TempFolder folder;
        folder.Write(expected, "an old log");
        log_file_name ? setenv("LOGFILENAME", log_file_name, 1) : unsetenv("LOGFILENAME");
        address ? setenv("MYIPADR", address, 1) : unsetenv("MYIPADR");
        EXPECT_EXIT(LogTwoLines(folder.Path()), testing::ExitedWithCode(0), "");
        EXPECT_EQ(
            folder.Read(expected), "     1500 : Log System initted\n     1500 : duel 7 begins\n");
    }
}

} // namespace
