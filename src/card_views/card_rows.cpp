#include "card_views/card_rows.h"

#include "base/text_format.h"
#include "card_views/card_lists.h"
#include "card_views/card_order.h"
#include "card_views/rules_text.h"
#include "card_views/type_line.h"
#include "cards/card_database.h"
#include "cards/card_terms.h"
#include "gui/columnar_text_box.h"

#include <algorithm>
#include <climits>
#include <cstdlib>

namespace {

constexpr int name_column = 1;

// Of the column that is being sorted
std::string Field(const TextLine& line)
{
    return GetNthField(ColumnNum, line.Text);
}

int InSortDirection(int order)
{
    return ColumnSortDir ? order : -order;
}

template <int (*Key)(std::string_view field)>
int CompareBy(const TextLine& a, const TextLine& b)
{
    return InSortDirection(CompareNumbers(Key(Field(a)), Key(Field(b))));
}

// Cards without one come last in both directions.
int PowerOrToughness(std::string_view field)
{
    if (field.empty())
        return InSortDirection(INT_MAX);
    return std::atoi(std::string(field).c_str());
}

int NameCompare(const TextLine& a, const TextLine& b)
{
    const auto Name = [](const TextLine& line) {
        std::string name = Field(line);
        return name.erase(0, name.starts_with('@') ? 2 : 0);
    };
    return InSortDirection(CompareCardNames(Name(a), Name(b)));
}

constexpr struct {
    std::string_view Title;
    int Width;
    LineOrder Compare = nullptr;
} columns[] = {
    {"Qty", 32},
    {"Card Name", 165, NameCompare},
    {"Type", 108},
    {"Mana Cost", 70, CompareBy<GetCostValue>},
    {"P", 25, CompareBy<PowerOrToughness>},
    {"T", 25, CompareBy<PowerOrToughness>},
    {"Creature Type", 102},
    {"Set", 40},
    {"Rarity", 80, CompareBy<GetRarityValue>},
    {"Rules Text", 755},
};

ShownCard Printed(int card_id)
{
    return {FindCardByTextureNumber(card_id), FindLocalizedCard(card_id)};
}

std::string NameField(const ShownCard& card, int card_id, bool lacks_a_copy)
{
    const std::string name = ShownCardName(card_id);
    if (name.empty())
        return {};
    const char* const colour = !card.Number(ATTR_AVAILABLE) ? "@R" : lacks_a_copy ? "@B" : "@K";
    return SPrintF("%s%s@K%s", colour, name, card_id & FOIL_CARD ? "{q}" : "");
}

std::string CostField(const ShownCard& card)
{
    const auto Symbols = [](const ShownCard& costing, std::string_view for_none) {
        const std::string_view cost = costing.Text(ATTR_MANA_COST);
        return cost.empty() ? std::string(for_none) : SPrintF("{%s}", cost);
    };
    if (!card.Number(ATTR_SPLIT_LEFT))
        return Symbols(card, "");
    return SPrintF(
        "%s/%s", Symbols(Printed(card.Number(ATTR_SPLIT_LEFT)), "?"),
        Symbols(Printed(card.Number(ATTR_SPLIT_RIGHT)), "?"));
}

} // namespace

void AddCardColumns(ColumnarTextBox& table)
{
    for (const auto& column : columns)
        table.AddColumn(column.Title, column.Width, column.Compare);
    std::ranges::rotate(table.SortOrder, table.SortOrder.begin() + name_column);
    table.SortColumn = name_column;
}

std::string ShownCardName(int card_id)
{
    const ShownCard card = Printed(card_id);
    if (!card.Number(ATTR_SPLIT_LEFT))
        return std::string(card.Text(ATTR_CARD_NAME));
    return SPrintF(
        "%s/%s", Printed(card.Number(ATTR_SPLIT_LEFT)).Text(ATTR_CARD_NAME),
        Printed(card.Number(ATTR_SPLIT_RIGHT)).Text(ATTR_CARD_NAME));
}

std::string GetLineText(int card_id, std::string_view quantity, bool lacks_a_copy)
{
    const ShownCard card = Printed(card_id);
    const int first_half = card.Number(ATTR_SPLIT_LEFT);
    const bool creature = card.Number(ATTR_HAS_CREATURE_TYPES);
    const std::string fields[] = {
        NameField(card, card_id, lacks_a_copy),
        GetSummaryText(first_half ? FindCardByTextureNumber(first_half) : card.Card, true),
        CostField(card),
        creature ? std::to_string(card.Number(ATTR_POWER)) : "",
        creature ? std::to_string(card.Number(ATTR_TOUGHNESS)) : "",
        creature ? GetCreatureTypeString(card.Card) : "",
        std::string(card.Text(ATTR_SET_CODE)),
        std::string(RarityName(card.Card)),
        std::string(PreferredRulesText(card)),
    };
    std::string line = CellText(quantity);
    for (const std::string& field : fields) {
        StrAppend(line, "&");
        StrAppend(line, CellText(field));
    }
    return OnOneLine(line);
}

std::string GetLineText(const ValdrinCardEntry& entry, int quantity, const ValdrinCardList& list)
{
    const auto is_unowned_copy = [&](const ValdrinCardEntry& other) {
        return other.CardID == entry.CardID && other.SerialID == 0;
    };
    const auto is_entry = [&](const ValdrinCardEntry& other) { return &other == &entry; };
    const bool lacks_a_copy = !list.IsCardPool && std::any_of(
                                                      std::ranges::find_if(list.Entries, is_entry),
                                                      list.Entries.end(), is_unowned_copy);
    const bool any_number = entry.Unlimited && list.AllowsUnlimited && !list.ShowsOnlyOwned();
    return GetLineText(entry.CardID, any_number ? "" : std::to_string(quantity), lacks_a_copy);
}
