#include "session/game_types.h"

#include "base/files.h"
#include "base/plain_text.h"
#include "base/text.h"
#include "cards/play_formats.h"
#include "session/login_session.h"

#include <algorithm>

const std::vector<StringPlusInt> GameTypes = {
    {"Constructed", GameTypeConstructed},
    {"Sealed", GameTypeSealed},
    {"Booster Draft", GameTypeBoosterDraft},
    {"Rochester Draft", GameTypeRochesterDraft},
};

const std::vector<StringPlusInt> MatchFormats = {
    {"Any", MatchFormatAny},
    {"Duel", MatchFormatDuel},
    {"Match", MatchFormatMatch},
};

std::vector<StringPlusInt> PlayFormats;

namespace {

std::optional<std::string> NameOf(const std::vector<StringPlusInt>& table, int value)
{
    const auto row = std::ranges::find(table, value, &StringPlusInt::Value);
    if (row == table.end())
        return std::nullopt;
    return row->Name;
}

} // namespace

void ReadTypesFromDisk()
{
    PlayFormats = ReadPlayFormatNames(ReadRequiredFile("playfmts.txt"));
}

std::vector<StringPlusInt> ReadPlayFormatNames(ByteView file)
{
    std::vector<StringPlusInt> formats;
    for (const std::string& line : SplitLines(file)) {
        const auto separator = std::ranges::find_if_not(line, IsDigit);
        if (separator == line.begin())
            break;
        const auto rest = separator == line.end() ? separator : separator + 1;
        const auto name = std::find_if(rest, line.end(), IsLetter);
        formats.push_back({{name, line.end()}, SafeAToI(std::string(line.begin(), separator))});
    }
    return formats;
}

std::string WhichGameType(int code)
{
    return NameOf(GameTypes, code & GameTypeIDMask).value_or("Unknown");
}

std::string GameTypeDescription(int code)
{
    return FormatNameFromType(code);
}

std::string WhichPlayFormat(int play_format)
{
    return NameOf(PlayFormats, play_format).value_or("Unknown");
}

std::optional<std::string> WhichMatchFormat(int match_format)
{
    return NameOf(MatchFormats, match_format);
}

bool PlayFormatSupported(uint8_t play_format, uint32_t capabilities)
{
    const int level = play_format >> 6;
    return level == 0 || (capabilities >> (level - 1) & 1);
}

bool AllowedGameType(int code)
{
    const LegalityFormat* const format = FindLegalityFmt(code);
    if (!format)
        return false;
    return (Session.AccountFlags & AccountHasSupplement) ||
           !(format->LEGALITY_FLAGS & LegalityFormat::Restricted);
}
