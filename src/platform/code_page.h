#pragma once

#include <string>
#include <string_view>

// Texts in the program's code page, 1252, and in the UTF-8 of the desktop and of files.
namespace platform {

// The byte for a character of Unicode; a question mark when the code page lacks it.
unsigned char ToCodePage(char32_t character);

std::string ToUtf8(std::string_view text);
std::string FromUtf8(std::string_view text);

} // namespace platform
