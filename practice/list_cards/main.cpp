#include "base/files.h"
#include "base/log.h"
#include "cards/card_database.h"
#include "cards/card_terms.h"
#include "cards/play_formats.h"
#include "platform/code_page.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <set>
#include <span>
#include <string>
#include <string_view>

// Loads a folder's cards as the client would and lists them and the play formats, a line each with
// tabs between its fields:
//     card, id, name, set code
//     format, game type/number, name, fewest-most cards, sideboard size, number of legal names

namespace {

// As the client's windows show it when `localised` is set.
std::string_view Name(const AttrList& card, bool localised)
{
    const int id = GetAttrValue(ATTR_CARD_ID, 0, card);
    return GetAttrValueString(
        ATTR_CARD_NAME, localised ? FindLocalizedCard(id) : NoAttributes, card);
}

size_t CountLegalNames(const LegalityFormat& format)
{
    std::set<std::string_view> names;
    for (const auto& ids : format.CardLists)
        for (const int id : ids)
            names.insert(GetAttrValueString(ATTR_CARD_NAME, FindCardByTextureNumber(id)));
    return names.size();
}

} // namespace

int main(int count, char** arguments)
{
    std::string folder;
    bool supplement = false, localised = false;
    for (const std::string_view word : std::span(arguments + 1, count - 1)) {
        if (word == "--supplement")
            supplement = true;
        else if (word == "--localised")
            localised = true;
        else
            folder = word;
    }
    std::error_code problem;
    std::filesystem::current_path(folder, problem);
    if (problem) {
        std::fprintf(stderr, "list_cards FOLDER [--supplement] [--localised]\n");
        return 1;
    }
    LogEnabled = false;
    setenv("VALDRIN_MESSAGES", "stderr", 1);

    if (FindFile("ctypes.dat")) // not listed, but damage should show
        LoadCTypes();
    LoadLocalizationInformation();
    (void)LoadCardData();
    if (supplement)
        AddExtraCardData();
    LoadPlayFormats();

    for (const auto& card : CardData)
        std::printf(
            "card\t%d\t%s\t%s\n", GetAttrValue(ATTR_CARD_ID, 0, *card),
            platform::ToUtf8(Name(*card, localised)).c_str(),
            platform::ToUtf8(GetAttrValueString(ATTR_SET_CODE, *card)).c_str());
    for (const LegalityFormat& format : legalformats)
        std::printf(
            "format\t%d/%d\t%s\t%d-%d\t%d\t%zu\n", format.GAMETYPE, format.ENUMERATION,
            platform::ToUtf8(format.NAME).c_str(), format.MIN_CARDS, format.MAX_CARDS,
            format.SIDEBOARD_SIZE, CountLegalNames(format));
    return 0;
}
