#pragma once

#include <string>
#include <string_view>
#include <vector>

// The texts of the program: bytes in Windows code page 1252. For translations a text may hold wide
// sections: the bytes 01 01 switch to characters of two bytes, the low one first, and 01 00
// switches back. Any other 0x01 is an ordinary character. The size of a text is its end; a zero
// character ends it earlier.
//
// Every function here may be given any bytes and reads none past the view. A text may end inside a
// wide section, so join texts with StrAppend, not with +=.

// Takes the next character from the start of `rest`. `wide` is the mode that `rest` starts in and
// then that of the character. At the end of the text the result is 0, and stays so.
char16_t NextChar(std::string_view& rest, bool& wide);

// The counterpart: adds a character, wide or not, to a text that has reached the mode `text_wide`.
// A zero character only changes the mode; 0x01 becomes a blank.
void AddChar(std::string& text, bool& text_wide, char16_t character, bool wide);

// The start of a text that fits into a field together with its end.
struct FittingText {
    std::string_view Text; // whole characters
    size_t EndBytes;       // the zero bytes to follow: 1, in a wide section 2, in no room at all 0
};
FittingText FitText(std::string_view text, size_t size = std::string_view::npos);

// The bytes that a text takes with its end.
size_t StrBytes(std::string_view text);

// Write into a field of `size` bytes as much of the text as fits, and its end.
void StrNCpy(char* destination, std::string_view source, size_t size);
void StrNAppend(char* destination, std::string_view source, size_t size);

void StrAppend(std::string& text, std::string_view more);

// Where the first such character stands, or npos. `wide` is the mode that the text starts in and
// then the one that the search has reached.
size_t StrChr(std::string_view text, char16_t character, bool& wide);

// What stands between such characters, each part a text of its own. There is at least one.
std::vector<std::string> SplitText(std::string_view text, char16_t separator);

// -1, 0 or 1 by the first character that differs; a wide letter equals the narrow one.
int StrCmp(std::string_view a, std::string_view b);

// Ends the text before its first newline.
void KillNewLine(std::string& text);

// The number in a text of digits and signs. Anything else in it is fatal; an empty text gives 0.
int SafeAToI(std::string_view text);
