#include "session/user_files.h"

#include "base/text_edit.h"

#include <algorithm>
#include <cstdint>

namespace {

constexpr std::string_view own_dat_files[] = {"cards", "newcards", "strconst", "ctypes",
                                              "huff",  "phys",     "autoyld",  "language"};

} // namespace

std::string FileNameOfUser(std::string_view user_name)
{
    std::string name(user_name);
    for (char& letter : name)
        if (letter == '/' || letter == '\\' || letter == ':' || uint8_t(letter) < ' ')
            letter = '_';
    const bool is_taken = std::ranges::count(own_dat_files, LowerCase(name)) > 0;
    return is_taken ? "_" + name : name;
}
