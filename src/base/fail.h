#pragma once

// A fatal error: logs the message, shows it and ends the program with status 1. Any thread may call
// it: the main thread then does so, and the caller sleeps for good.
[[noreturn, gnu::format(printf, 1, 2)]] void Fail(const char* format, ...);
