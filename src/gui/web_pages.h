#pragma once

#include <string>

// Opens a page in the player's browser: "http:", "https:" and "mailto:" addresses, and help pages
// such as "file:webhelp/tabofc.htm", which are files of the program. Addresses also come from other
// players, so nothing else is opened. A failure is only logged. Main thread only.
void ShowURL(const std::string& address);
