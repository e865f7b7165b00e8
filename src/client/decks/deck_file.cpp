#include "client/decks/deck_file.h"

#include "base/files.h"
#include "base/localised_text.h"
#include "base/plain_text.h"
#include "base/text_format.h"
#include "cards/card_database.h"
#include "gfx/text_markup.h"
#include "platform/code_page.h"

#include <algorithm>
#include <fstream>
#include <optional>
#include <tuple>

std::string LastDeckLoaded;

namespace {

constexpr std::string_view first_line = "Valdrin deck 1";
constexpr std::string_view heads[] = {"[deck]", "[sideboard]"};
constexpr std::string_view view_names[] = {"list", "piles"}; // by ValdrinCardList::View
constexpr size_t largest_file = 1 << 20;                     // bytes; a full deck has far fewer

struct CardLine {
    int Count = 0, CardID = 0, Column = -1, Row = -1;
    std::string_view Name;
};

// Takes what stands before the separator, or all.
std::string_view TakeUpTo(char separator, std::string_view& rest)
{
    const std::string_view taken = rest.substr(0, rest.find(separator));
    rest.remove_prefix(std::min(taken.size() + 1, rest.size()));
    return taken;
}

bool ReadNumber(std::string_view word, int& number)
{
    const std::optional<int> parsed = ParseNumber<int>(word);
    number = parsed.value_or(0);
    return parsed.has_value();
}

std::optional<CardLine> ReadCardLine(std::string_view rest)
{
    CardLine line;
    if (!ReadNumber(TakeUpTo(' ', rest), line.Count) || line.Count < 1)
        return {};
    if (!ReadNumber(TakeUpTo(' ', rest), line.CardID) || line.CardID < 0)
        return {};
    std::string_view pile = TakeUpTo(' ', rest);
    if (pile != "-" &&
        !(ReadNumber(TakeUpTo(',', pile), line.Column) && ReadNumber(pile, line.Row)))
        return {};
    line.Name = rest;
    return line;
}

// The list that this line begins, which gets its view; or null.
DeckList* ReadHead(std::string_view rest, ValdrinDeck& deck)
{
    const auto head = std::ranges::find(heads, TakeUpTo(' ', rest));
    const auto view = std::ranges::find(view_names, rest);
    if (head == std::end(heads) || view == std::end(view_names))
        return nullptr;
    DeckList& list = head == heads ? deck.Main : deck.Sideboard;
    list.ViewMode = ValdrinCardList::View(view - view_names);
    return &list;
}

void AddLine(DeckList& list, const CardLine& line, std::string_view text)
{
    ValdrinCardEntry entry(line.CardID ? line.CardID : FindCardByName(line.Name));
    if (entry.Record->empty()) {
        list.UnknownLines.emplace_back(text);
        list.UnknownCopies += line.Count;
        return;
    }
    entry.PileColumn = line.Column;
    entry.PileRow = line.Row;
    for (int i = 0; i < line.Count; ++i) {
        entry.ZOrder = ZCounter++;
        list.AddEntryAtHead(entry);
    }
}

void Replace(DeckList& list, DeckList& by)
{
    list.Clear();
    list.Entries.swap(by.Entries);
    list.UnknownLines = std::move(by.UnknownLines);
    list.UnknownCopies = by.UnknownCopies;
    list.ViewMode = by.ViewMode;
    list.ChangeFlags = ValdrinCardList::AllChanged;
    list.SortState = ValdrinCardList::Unsorted;
    list.Sort(ValdrinCardList::ByCardID);
}

std::string CardLineText(const ValdrinCardEntry& entry, int count)
{
    const bool placed = entry.PileColumn >= 0 && entry.PileRow >= 0;
    const std::string pile = placed ? StringPrintF("%d,%d", entry.PileColumn, entry.PileRow) : "-";
    std::string name(GetAttrValueString(ATTR_CARD_NAME, *entry.Record));
    std::erase_if(name, [](uint8_t letter) { return letter < ' '; }); // it stays one line
    return StringPrintF("%d %d %s %s\n", count, entry.CardID, pile.c_str(), name.c_str());
}

std::string ListText(std::string_view head, const DeckList& list)
{
    using Entry = const ValdrinCardEntry*;
    std::vector<Entry> entries;
    for (const ValdrinCardEntry& entry : list.Entries)
        entries.push_back(&entry);
    std::ranges::stable_sort(entries, {}, [](Entry entry) {
        return std::tuple(entry->PileColumn, entry->PileRow, entry->ZOrder);
    });

    std::string text = std::string(head) + ' ' + std::string(view_names[list.ViewMode]) + '\n';
    const auto shared = [](Entry entry) {
        return std::tuple(entry->CardID, entry->PileColumn, entry->PileRow);
    };
    for (auto first = entries.begin(); first != entries.end();) {
        const auto end = std::find_if(
            first, entries.end(), [&](Entry other) { return shared(other) != shared(*first); });
        text += CardLineText(**first, int(end - first));
        first = end;
    }
    for (const std::string& line : list.UnknownLines)
        text += line + '\n';
    return text;
}

Error FileError(std::string_view english_format, const std::string& name)
{
    return {SPrintF(GetFormat(english_format), MarkupOf(platform::FromUtf8(name)))};
}

} // namespace

// Not by ReadFile, for which a file that cannot be read is fatal.
Result<std::string> ReadDeckFile(const std::string& name)
{
    const auto path = FindFile(name, false);
    if (!path)
        return FileError("There is no file %s.", name);
    std::ifstream file(*path, std::ios::binary);
    std::string text(largest_file, '\0');
    text.resize(file.read(text.data(), largest_file).gcount());
    if (file.good())
        return FileError("The file %s is too large for a deck.", name);
    if (!file.eof())
        return FileError("The file %s cannot be read.", name);
    return text;
}

Result<Done> ValdrinDeck::Read(const std::string& name)
{
    Result<std::string> text = ReadDeckFile(name);
    return text ? ReadText(*text) : Error{text.Reason()};
}

Result<Done> ValdrinDeck::ReadText(std::string_view text)
{
    std::string plain(text);
    std::erase(plain, '\r');
    std::string_view rest = plain;
    if (TakeUpTo('\n', rest) != first_line)
        return Error{GetString("Line 1 is not the first line of a deck.")};

    ValdrinDeck read;
    DeckList* list = nullptr;
    for (int number = 2; !rest.empty(); ++number) {
        const std::string_view line = TakeUpTo('\n', rest);
        if (line.empty() || line.starts_with(';'))
            continue;
        if (DeckList* const begun = ReadHead(line, read)) {
            list = begun;
            continue;
        }
        const std::optional<CardLine> cards = ReadCardLine(line);
        if (!cards || !list)
            return Error{SPrintF(GetFormat("Line %d is not a line of a deck."), number)};
        if (cards->Count > MostCardsInList - list->NCopies())
            return Error{SPrintF(
                GetFormat("Line %d makes a list of more than %d cards."), number, MostCardsInList)};
        AddLine(*list, *cards, line);
    }
    Take(read);
    return Done{};
}

void ValdrinDeck::Take(ValdrinDeck& other)
{
    Replace(Main, other.Main);
    Replace(Sideboard, other.Sideboard);
}

std::string ValdrinDeck::Text() const
{
    return std::string(first_line) + '\n' + ListText(heads[0], Main) +
           ListText(heads[1], Sideboard);
}

Result<Done> ValdrinDeck::Write(const std::string& name) const
{
    const std::string text = Text();
    if (!SaveFile(name, Bytes(text.begin(), text.end())))
        return FileError("The file %s cannot be written.", name);
    return Done{};
}

void ValdrinDeck::Clear()
{
    for (DeckList* list : {&Main, &Sideboard}) {
        DeckList empty;
        empty.ViewMode = list->ViewMode;
        Replace(*list, empty);
    }
}
