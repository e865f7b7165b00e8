#include "client/decks/piles.h"

#include "card_views/card_order.h"
#include "cards/card_database.h"

#include <algorithm>
#include <bit>
#include <climits>

namespace {

using Entry = ValdrinCardEntry;
using PileCounts = std::map<Pile, int>;

constexpr int most_of_a_name = 4, most_of_a_rarity = 20; // in one pile
constexpr int no_group = -1;
constexpr int pile_colours[] = {COLOR_WHITE, COLOR_BLUE, COLOR_BLACK, COLOR_RED, COLOR_GREEN};

int Number(uint32_t attribute, const AttrList& card)
{
    return GetAttrValue(attribute, 0, card);
}

unsigned Colours(const AttrList& card)
{
    constexpr int all = COLOR_WHITE | COLOR_BLUE | COLOR_BLACK | COLOR_RED | COLOR_GREEN;
    return Number(ATTR_COLOR, card) & all;
}

bool IsSplit(const AttrList& card)
{
    return Number(ATTR_SPLIT_LEFT, card);
}

Pile FirstEmptyPile(const PileCounts& counts)
{
    constexpr int last = MostPilesInARow - 1;
    for (int rows = 1; rows <= last; ++rows)
        for (int column = 0; column < (rows == 1 ? last : MostPilesInARow); ++column)
            for (int row = 0; row < rows; ++row)
                if (!counts.contains({column, row}))
                    return {column, row};
    return {};
}

// Of two piles with as many, the one that has them first.
template <class Matches>
Pile PileWithMost(const ValdrinCardList& list, Matches matches)
{
    PileCounts counts;
    Pile best;
    int most = 0;
    for (const Entry& entry : list.Entries) {
        if (PileOf(entry).Exists() && matches(entry) && ++counts[PileOf(entry)] > most) {
            best = PileOf(entry);
            ++most;
        }
    }
    return best;
}

bool MatchesInColour(const AttrList& card, const AttrList& other)
{
    const auto both_have = [&](uint32_t id) { return Number(id, card) && Number(id, other); };
    if (IsSplit(card) && IsSplit(other))
        return true;
    switch (std::popcount(Colours(card))) {
    case 0:
        return both_have(ATTR_LAND) || both_have(ATTR_ARTIFACT);
    case 1:
        return Number(ATTR_COLOR, card) == Number(ATTR_COLOR, other);
    default:
        return std::popcount(Colours(other)) > 1;
    }
}

bool IsOfTheKind(const AttrList& card, const AttrList& other, PileRule rule)
{
    switch (rule) {
    case PileRule::Colour:
        return MatchesInColour(card, other);
    case PileRule::Rarity:
        return Number(ATTR_NO_NAME_TOKEN, card)
                   ? Number(ATTR_NO_NAME_TOKEN, other)
                   : Number(ATTR_RARITY, card) == Number(ATTR_RARITY, other);
    case PileRule::Cost:
        return GetTotalConvertedCost(card) == GetTotalConvertedCost(other);
    case PileRule::Name:
        break;
    }
    return false;
}

int ColourGroup(const Entry& entry)
{
    enum { Colourless = std::size(pile_colours), Several, OtherLands, DarkLands, BrightLands };
    const AttrList& card = *entry.Record;
    if (Number(ATTR_LAND, card)) {
        const int name = entry.NameToken;
        if (name == TOKEN_FOREST || name == TOKEN_SWAMP || name == TOKEN_MOUNTAIN)
            return DarkLands;
        return name == TOKEN_PLAINS || name == TOKEN_ISLAND ? BrightLands : OtherLands;
    }
    if (std::popcount(Colours(card)) > 1 || IsSplit(card))
        return Several;
    return int(std::ranges::find(pile_colours, int(Colours(card))) - pile_colours);
}

int RarityGroup(const Entry& entry)
{
    enum { Foils, Rares, Uncommons, Commons, BasicLands };
    if (entry.CardID & FOIL_CARD)
        return Foils;
    switch (Number(ATTR_RARITY, *entry.Record)) {
    case RARITY_RARE:
        return Rares;
    case RARITY_UNCOMMON:
        return Uncommons;
    case RARITY_COMMON:
        return Number(ATTR_NO_NAME_TOKEN, *entry.Record) ? BasicLands : Commons;
    }
    return no_group;
}

int CostGroup(const Entry& entry)
{
    return GetTotalConvertedCost(*entry.Record);
}

// The groups stand side by side in the first row, and a deep one takes several columns.
void LayOutGroups(ValdrinCardList& list, int (*group_of)(const Entry&), int deepest = INT_MAX)
{
    std::map<int, std::vector<Entry*>> groups;
    for (Entry& entry : list.Entries)
        groups[group_of(entry)].push_back(&entry);
    groups.erase(no_group);

    int column = 0;
    for (const auto& [number, entries] : groups) {
        int placed = 0;
        for (Entry* entry : entries) {
            PutOnPile(*entry, {column, 0});
            column += ++placed % deepest == 0;
        }
        ++column;
    }
    for (const auto& [number, entries] : groups)
        SortPile(list, PileOf(*entries.front()));
}

// Creatures come first, then the other spells by their types, and then the lands.
void SortIntoPilesByName(ValdrinCardList& list)
{
    enum { Creatures, Spells, Lands };
    const auto part = [](const Entry& entry) {
        if (Number(ATTR_HAS_CREATURE_TYPES, *entry.Record))
            return Creatures;
        return Number(ATTR_LAND, *entry.Record) ? Lands : Spells;
    };
    std::vector<Entry*> entries = EntriesFromTheBottomUp(list);
    std::ranges::stable_sort(entries, [&](const Entry* a, const Entry* b) {
        if (part(*a) != part(*b))
            return part(*a) < part(*b);
        const int by_type = part(*a) == Spells ? PileSortTypeCompare(*a, *b) : 0;
        return (by_type ? by_type : PileSortNameCompare(*a, *b)) < 0;
    });

    PileCounts counts;
    const Entry* previous = nullptr;
    for (Entry* entry : entries) {
        const bool joins = previous && PileSortNameCompare(*previous, *entry) == 0 &&
                           (counts[PileOf(*previous)] < most_of_a_name ||
                            Number(ATTR_NO_NAME_TOKEN, *entry->Record));
        PutOnPile(*entry, joins ? PileOf(*previous) : FirstEmptyPile(counts));
        ++counts[PileOf(*entry)];
        previous = entry;
    }
}

} // namespace

Pile Pile::Clamped() const
{
    return {std::clamp(Column, 0, MostPilesInARow - 1), std::clamp(Row, 0, MostPilesInARow - 1)};
}

Pile PileOf(const Entry& entry)
{
    return {entry.PileColumn, entry.PileRow};
}

void PutOnPile(Entry& entry, Pile pile)
{
    entry.PileColumn = pile.Column;
    entry.PileRow = pile.Row;
}

PileCounts CountPiles(const ValdrinCardList& list)
{
    PileCounts counts;
    for (const Entry& entry : list.Entries)
        if (entry.Shown && PileOf(entry).Exists())
            ++counts[PileOf(entry)];
    return counts;
}

std::vector<Entry*> EntriesFromTheBottomUp(ValdrinCardList& list)
{
    std::vector<Entry*> entries;
    for (Entry& entry : list.Entries)
        entries.push_back(&entry);
    std::ranges::stable_sort(entries, {}, &Entry::ZOrder);
    return entries;
}

Pile FindFirstEmptyVisiblePile(const ValdrinCardList& list)
{
    return FirstEmptyPile(CountPiles(list));
}

Pile FindClosestPileMatch(const ValdrinCardList& list, const AttrList& card, PileRule rule)
{
    const int name = Number(ATTR_NAME_TOKEN, card);
    Pile pile = PileWithMost(list, [&](const Entry& other) { return other.NameToken == name; });
    if (!pile.Exists())
        pile = PileWithMost(
            list, [&](const Entry& other) { return IsOfTheKind(card, *other.Record, rule); });
    return pile.Exists() ? pile : FindFirstEmptyVisiblePile(list);
}

void PlaceStrayCopies(ValdrinCardList& list, PileRule rule)
{
    std::vector<Entry*> strays = EntriesFromTheBottomUp(list);
    std::erase_if(strays, [](Entry* entry) { return PileOf(*entry) == PileOf(*entry).Clamped(); });
    for (Entry* entry : strays)
        PutOnPile(*entry, {});
    for (Entry* entry : strays)
        PutOnPile(*entry, FindClosestPileMatch(list, *entry->Record, rule));
}

void SortPile(ValdrinCardList& list, Pile pile)
{
    std::vector<Entry*> entries = EntriesFromTheBottomUp(list);
    std::erase_if(entries, [&](const Entry* entry) { return PileOf(*entry) != pile; });
    std::ranges::stable_sort(entries, [](const Entry* a, const Entry* b) {
        const int by_type = PileSortTypeCompare(*a, *b);
        return (by_type ? by_type : PileSortNameCompare(*a, *b)) < 0;
    });
    for (Entry* entry : entries)
        entry->ZOrder = ZCounter++;
}

void SortIntoPiles(ValdrinCardList& list, PileRule rule)
{
    list.Sort(ValdrinCardList::ByCardID);
    switch (rule) {
    case PileRule::Colour:
        return LayOutGroups(list, ColourGroup);
    case PileRule::Name:
        return SortIntoPilesByName(list);
    case PileRule::Rarity:
        return LayOutGroups(list, RarityGroup, most_of_a_rarity);
    case PileRule::Cost:
        return LayOutGroups(list, CostGroup);
    }
}
