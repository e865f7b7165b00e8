#include "base/log.h"
#include "cards/card_database.h"
#include "cards/play_formats.h"
#include "client/decks/deck_figures.h"
#include "client/decks/deck_file.h"
#include "platform/code_page.h"

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <optional>

// Loads a folder's cards as the client would and prints the statistics of a deck file, a line each
// with tabs between its fields:
//     types, colours, symbols, curve: the counts of DeckCounts
//     format, name, Yes or No, reasons
//     chances, the hits in 10,000 hands for the turns 1 to 10; only when criteria are given

namespace {

constexpr char usage[] = "deck_report FOLDER DECK [CRITERION ...]\n"
                         "A criterion is \"or\", or a count, a colon and one of land, artifact, "
                         "creature, sorcery, instant, enchantment or a card's name.";

std::optional<Criterion> ReadCriterion(std::string_view word)
{
    if (word == "or")
        return Criterion{.Kind = Criterion::Or};
    int count = 0;
    word.remove_prefix(std::from_chars(word.begin(), word.end(), count).ptr - word.begin());
    if (count < 1 || !word.starts_with(':') || word.size() == 1)
        return {};
    word.remove_prefix(1);

    // By Criterion::Kinds
    constexpr std::string_view types[] = {"land",    "artifact", "creature",
                                          "sorcery", "instant",  "enchantment"};
    if (const auto type = std::ranges::find(types, word); type != std::end(types))
        return Criterion{Criterion::Kinds(type - types), count};
    return Criterion{Criterion::NamedCard, count, platform::FromUtf8(word)};
}

void PrintNumbers(const char* name, std::span<const int> numbers)
{
    std::printf("%s", name);
    for (const int number : numbers)
        std::printf("\t%d", number);
    std::printf("\n");
}

void Report(const ValdrinDeck& deck, std::span<const Criterion> criteria)
{
    const DeckCounts counts = CountDeck(deck.Main);
    PrintNumbers("types", counts.Types);
    PrintNumbers("colours", counts.Colours);
    PrintNumbers("symbols", counts.Symbols);
    PrintNumbers("curve", counts.Curve);
    for (const LegalityFormat* format : ListedFormats()) {
        const FormatVerdict verdict = JudgeDeck(*format, deck.Main, deck.Sideboard);
        std::printf(
            "format\t%s\t%s\t%s\n", platform::ToUtf8(format->NAME).c_str(),
            verdict.IsLegal() ? "Yes" : "No", platform::ToUtf8(verdict.Reasons).c_str());
    }
    if (!criteria.empty())
        PrintNumbers("chances", DrawChances(deck.Main, criteria));
}

int Refuse(const std::string& reason)
{
    std::fprintf(stderr, "%s\n", reason.c_str());
    return 1;
}

} // namespace

int main(int count, char** arguments)
{
    if (count < 3)
        return Refuse(usage);
    std::vector<Criterion> criteria;
    for (const char* word : std::span(arguments + 3, count - 3)) {
        const std::optional<Criterion> criterion = ReadCriterion(word);
        if (!criterion)
            return Refuse(usage);
        criteria.push_back(*criterion);
    }

    // The deck is looked for from here, and then from the folder.
    std::error_code problem;
    std::filesystem::path file = arguments[2];
    if (std::filesystem::exists(file, problem))
        file = std::filesystem::absolute(file);
    std::filesystem::current_path(arguments[1], problem);
    if (problem)
        return Refuse(usage);

    LogEnabled = false;
    setenv("VALDRIN_MESSAGES", "stderr", 1);
    LoadLocalizationInformation();
    (void)LoadCardData();
    LoadPlayFormats();

    ValdrinDeck deck;
    if (const Result<Done> read = deck.Read(file); !read)
        return Refuse(platform::ToUtf8(read.Reason()));
    Report(deck, criteria);
    return 0;
}
