#include "client/chat/embedded_commands.h"

#include "base/text_format.h"
#include "session/game_types.h"
#include "session/server_clock.h"

#include <algorithm>
#include <cstdlib>

namespace {

constexpr std::string_view command_start = "@(";

struct Expansion {
    std::string Text;
    uint32_t Value = 0;
};

// The command is what stands between the brackets: a letter and a number.
Expansion DoEmbeddedCommand(std::string_view command)
{
    if (command.empty())
        return {};
    const auto number = int32_t(std::strtoll(std::string(command.substr(1)).c_str(), nullptr, 10));
    switch (command[0]) {
    case 'T':
        return {MakeTimeDateString(uint32_t(number)), uint32_t(number)};
    case 't':
        return {MakeTimeString(uint32_t(number)), uint32_t(number)};
    case 'f':
        return {WhichPlayFormat(number)};
    case 'p':
        return {StringPrintF("%d:%02d", number / 60, number % 60)};
    }
    return {};
}

} // namespace

ExpandedText ParseEmbeddedStringCommands(std::string_view text, size_t size)
{
    ExpandedText expanded;
    int column = 0;
    size_t at = 0, column_end = 0; // up to where the columns are counted
    while (at < text.size() && expanded.Text.size() < size) {
        if (!text.substr(at).starts_with(command_start)) {
            const size_t length = text[at] == '@' ? 2 : 1; // so that "@@(" starts nothing
            expanded.Text += text.substr(at, length);
            at += length;
            continue;
        }
        const size_t start = at + command_start.size(), end = text.find(')', start);
        if (end == text.npos)
            break;
        const Expansion expansion = DoEmbeddedCommand(text.substr(start, end - start));
        expanded.Text += expansion.Text;
        column += int(std::count(text.begin() + column_end, text.begin() + end, '&'));
        column_end = end;
        if (expansion.Value)
            expanded.Values[column] = expansion.Value;
        at = end + 1;
    }
    expanded.Text.resize(FitText(expanded.Text, size).Text.size());
    return expanded;
}
