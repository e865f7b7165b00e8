#pragma once

#include <string>
#include <string_view>

// Within this library: texts in the program's code page, 1252, and in the desktop's UTF-8.
// Characters that the code page lacks are left out.
namespace platform {

std::string ToUtf8(std::string_view text);
std::string FromUtf8(std::string_view text);

} // namespace platform
