#pragma once

// The program's one log file, game.log in the running folder, made anew at each start. Any thread
// may write; each line stands in the file when the call returns.

// Cleared by a program that wants no log.
extern bool LogEnabled;

// Writes a line: the milliseconds since the program's start, then the text. The format is always
// the program's own, never a text from outside.
[[gnu::format(printf, 1, 2)]] void Log(const char* format, ...);
