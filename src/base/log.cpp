#include "base/log.h"

#include "platform/os_clock.h"

#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <mutex>
#include <string>

bool LogEnabled = true;

namespace {

std::mutex log_lock; // keeps lines whole

std::FILE* OpenLog()
{
    std::string name = "game.log";
    if (const char* given = std::getenv("LOGFILENAME"))
        name = given;
    else if (const char* address = std::getenv("MYIPADR"))
        name = std::string("game.log.") + address;
    return std::fopen(name.c_str(), "w");
}

void WriteLine(std::FILE* file, const char* text)
{
    using namespace std::chrono;
    const long long clock = duration_cast<milliseconds>(platform::MonotonicTime()).count();
    std::fprintf(file, "%9lld : %s\n", clock, text);
    std::fflush(file);
}

} // namespace

void Log(const char* format, ...)
{
    if (!LogEnabled)
        return;
    char text[500];
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(text, sizeof text, format, arguments);
    va_end(arguments);

    std::lock_guard lock(log_lock);
    static std::FILE* const file = [] {
        std::FILE* opened = OpenLog();
        if (opened)
            WriteLine(opened, "Log System initted");
        return opened;
    }();
    if (file)
        WriteLine(file, text);
}
