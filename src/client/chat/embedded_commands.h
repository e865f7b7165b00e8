#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

// A server's texts carry numbers that only the client can put into words:
//     @(T1700000000)  date and time, by the player's clock
//     @(t1700000000)  the time of day
//     @(f3)           the name of a play format
//     @(p125)         seconds as minutes, 2:05
// A command with another letter gives nothing.

struct ExpandedText {
    std::string Text;
    std::map<int, uint32_t> Values; // the times that are not 0, by the column that they stand in
};

// The text is cut to what fits into `size` bytes with its end. Columns have an & between them.
ExpandedText ParseEmbeddedStringCommands(std::string_view text, size_t size = 1024);
