#pragma once

#include <string>
#include <string_view>

// Taking apart and changing lines of settings and data files. All texts here are narrow.

// Takes the next token from the start of `rest`, up to one of the delimiters. False when none is
// left. Delimiters side by side count as one.
bool StrTok(std::string_view& rest, std::string_view delimiters, std::string& token);

// The first word of the text, up to a blank or ";", in a list such as "ONE/TWO/": its index from 0,
// or -1.
int WhichWord(std::string_view words, std::string_view text);

// Cleans a line: no blanks at either end, single ones within, nothing from the stop character on.
// What stands between double quotes is kept as it is, with them; \" doesn't end it.
void TrimString(std::string& text, char stop);

// Turns \n, \t and \r into the control characters. Before anything else the backslash just goes.
void ApplyBackSlashSequences(std::string& text);

std::string LowerCase(std::string_view text);

// These three return the text that they change.

// Inserts at the start.
std::string& StrIns(std::string& text, std::string_view insert);

// Replaces the leading token: all before the first blank, comma, bracket, parenthesis or "=".
std::string& StrRep(std::string& text, std::string_view replacement);

std::string& StrReplC(std::string& text, char from, char to);
