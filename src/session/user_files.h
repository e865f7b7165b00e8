#pragma once

#include <string>
#include <string_view>

// A user's name as part of a file's name: it leads into no other folder, and with ".dat" behind it
// it is none of the client's own files.
std::string FileNameOfUser(std::string_view user_name);
