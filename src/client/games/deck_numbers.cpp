#include "client/games/deck_numbers.h"

#include "base/text.h"
#include "card_views/card_collection.h"
#include "cards/card_database.h"
#include "cards/play_formats.h"
#include "client/decks/deck_file.h"

#include <utility>

namespace {

// As many names as fit into a message box.
class NameList {
public:
    void Add(std::string_view name)
    {
        constexpr size_t list_size = 450, name_size = 127, room_for_a_name = 132;
        if (Text.size() + room_for_a_name < list_size)
            Text.append(Text.empty() ? " " : ", ").append(FitText(name, name_size).Text);
        else if (!std::exchange(is_full_, true))
            Text += "...";
    }

    std::string Text;

private:
    bool is_full_ = false;
};

// A card line names its card behind count, id and pile. One that doesn't stands for itself.
std::string_view NameIn(std::string_view line)
{
    size_t at = line.find_first_not_of(" \t");
    for (int field = 0; field < 3; ++field)
        at = line.find_first_not_of(" \t", line.find_first_of(" \t", at));
    return at == line.npos ? line : line.substr(at);
}

void ReserveCopies(DeckList& list, DeckRules rules, CardCollection& collection)
{
    list.Sort(DeckList::ByCardID);
    collection.TieToCopies(list, CopyReserved, !rules.IsTheme);
}

std::vector<uint32_t>
NumbersOf(const DeckList& list, DeckRules rules, size_t most, NameList& unowned)
{
    std::vector<uint32_t> numbers;
    for (const ValdrinCardEntry& entry : list.Entries) {
        if (numbers.size() == most)
            break;
        numbers.push_back(rules.SendsCardIDs ? uint32_t(entry.CardID) : entry.SerialID);
        if (!rules.SendsCardIDs && !entry.SerialID)
            unowned.Add(CardnameFromId(entry.CardID));
    }
    for (const std::string& line : list.UnknownLines) {
        unowned.Add(NameIn(line));
        if (numbers.size() < most)
            numbers.push_back(0);
    }
    return numbers;
}

} // namespace

DeckRules DeckRulesOf(uint32_t game_type)
{
    const LegalityFormat* const format = FindLegalityFmt(int(game_type));
    const int flags = format ? format->LEGALITY_FLAGS : 0;
    return {
        .SendsCardIDs = bool(flags & LegalityFormat::SendsCardIDs),
        .IsTheme = bool(flags & LegalityFormat::ThemeDecks),
    };
}

DeckNumbers::DeckNumbers(ValdrinDeck deck, DeckRules rules, CardCollection& collection)
{
    collection.ClearMyCollectionFlags();
    if (rules.SendsCardIDs) {
        deck.Main.Sort(DeckList::ByCardID);
    } else {
        ReserveCopies(deck.Main, rules, collection);
        ReserveCopies(deck.Sideboard, rules, collection);
    }
    NameList unowned;
    Main = NumbersOf(deck.Main, rules, MostNumbers, unowned);
    Sideboard = NumbersOf(deck.Sideboard, rules, MostNumbers - Main.size(), unowned);
    Unowned = unowned.Text;
}
