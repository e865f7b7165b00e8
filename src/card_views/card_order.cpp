#include "card_views/card_order.h"

#include "base/text_edit.h"
#include "card_views/card_lists.h"
#include "cards/card_database.h"

#include <algorithm>
#include <climits>

namespace {

constexpr std::string_view numbered_manas = "0123456789abcdefg"; // each at its amount
constexpr std::string_view coloured_manas = "BGRUW";
constexpr int one_mana = 1000, first_coloured_mana = 1020, x_mana = 20 * one_mana;
constexpr int highest_cost_pile = 10;

struct Rarity {
    int Code;
    std::string_view Name;
};
constexpr Rarity rarities[] = {
    {RARITY_COMMON, "Common"}, {RARITY_UNCOMMON, "Uncommon"}, {RARITY_RARE, "Rare"}};

int OwnConvertedCost(const AttrList& card)
{
    size_t sum = 0;
    for (const char letter : GetAttrValueString(ATTR_MANA_COST, card)) {
        if (const size_t amount = numbered_manas.find(letter); amount != numbered_manas.npos)
            sum += amount;
        else
            sum += coloured_manas.find(letter) != coloured_manas.npos ? 1 : highest_cost_pile;
    }
    return int(std::min<size_t>(sum, highest_cost_pile));
}

int PileType(const ValdrinCardEntry& entry)
{
    const bool creature = GetAttrValue(ATTR_HAS_CREATURE_TYPES, 0, *entry.Record);
    return creature ? -1 : GetAttrValue(ATTR_SPELL_TYPE, -1, *entry.Record);
}

} // namespace

int GetCostValue(std::string_view cost)
{
    size_t sum = 0;
    for (const char letter : cost) {
        if (const size_t amount = numbered_manas.find(letter); amount != cost.npos)
            sum += amount * one_mana;
        else if (const size_t colour = coloured_manas.find(letter); colour != cost.npos)
            sum += first_coloured_mana + colour;
        else if (letter == 'X')
            sum += x_mana;
    }
    return int(std::min<size_t>(sum, INT_MAX));
}

int GetTotalConvertedCost(const AttrList& card)
{
    if (!GetAttrValue(ATTR_SPLIT_LEFT, 0, card))
        return OwnConvertedCost(card);
    const auto CostOfHalf = [&](uint32_t half) {
        return OwnConvertedCost(FindCardByTextureNumber(GetAttrValue(half, 0, card)));
    };
    return std::min(CostOfHalf(ATTR_SPLIT_LEFT), CostOfHalf(ATTR_SPLIT_RIGHT));
}

std::string_view RarityName(const AttrList& card)
{
    const auto row = std::ranges::find(rarities, GetAttrValue(ATTR_RARITY, 0, card), &Rarity::Code);
    return row == std::end(rarities) ? "" : row->Name;
}

int GetRarityValue(std::string_view name)
{
    const auto row = std::ranges::find(rarities, name, &Rarity::Name);
    return row == std::end(rarities) ? -1 : int(row - rarities);
}

int CompareCardNames(std::string_view a, std::string_view b)
{
    return CompareNumbers(LowerCase(a).compare(LowerCase(b)), 0);
}

int PileSortTypeCompare(const ValdrinCardEntry& a, const ValdrinCardEntry& b)
{
    return CompareNumbers(PileType(b), PileType(a));
}

int PileSortNameCompare(const ValdrinCardEntry& a, const ValdrinCardEntry& b)
{
    return CompareCardNames(
        GetAttrValueString(ATTR_CARD_NAME, *a.Record),
        GetAttrValueString(ATTR_CARD_NAME, *b.Record));
}
