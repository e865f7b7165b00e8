#include "practice/server/card_stock.h"

#include "base/random_numbers.h"
#include "cards/card_database.h"

#include <algorithm>

namespace practice {

namespace {

constexpr int basic_lands[] = {
    TOKEN_SWAMP, TOKEN_ISLAND, TOKEN_FOREST, TOKEN_MOUNTAIN, TOKEN_PLAINS};

} // namespace

CardStock::CardStock()
{
    for (const auto& record : CardData) {
        const auto number = [&](uint32_t id) { return GetAttrValue(id, 0, *record); };
        if (number(ATTR_TOKEN) || number(ATTR_SPLIT_CARD))
            continue;
        const std::pair<bool, Kind> kinds[] = {
            {number(ATTR_BOOSTER_PACK), Booster},
            {number(ATTR_TOURNAMENT_PACK), TournamentPack},
            {number(ATTR_DIGITAL_OBJECT), Ticket},
            {number(ATTR_CARD_ID) & FOIL_CARD, Foil},
            {std::ranges::count(basic_lands, number(ATTR_NAME_TOKEN)), BasicLand},
            {number(ATTR_RARITY) == RARITY_COMMON, Common},
            {number(ATTR_RARITY) == RARITY_UNCOMMON, Uncommon},
            {number(ATTR_RARITY) == RARITY_RARE, Rare},
            {true, Other},
        };
        cards_.push_back({
            .ID = number(ATTR_CARD_ID),
            .Is = std::ranges::find(kinds, true, &std::pair<bool, Kind>::first)->second,
            .Set = std::string(GetAttrValueString(ATTR_SET_CODE, *record)),
            .IsAvailable = bool(number(ATTR_AVAILABLE)),
        });
    }
}

std::vector<int> CardStock::StartingCards() const
{
    constexpr int copies[] = {4, 4, 1, 20, 1, 2, 2, 1, 2}; // by Kind
    int foils_left = 4;
    std::vector<int> ids;
    for (const Card& card : cards_)
        if (card.Is != Foil || foils_left-- > 0)
            ids.insert(ids.end(), copies[card.Is], card.ID);
    return ids;
}

std::vector<int> CardStock::CollectorsCards() const
{
    constexpr int copies[] = {0, 2, 3, 0, 1, 1, 0, 0, 0}; // by Kind
    std::vector<int> ids;
    for (const Card& card : cards_)
        ids.insert(ids.end(), copies[card.Is], card.ID);
    return ids;
}

std::vector<int> CardStock::OpenPack(int card_id) const
{
    static constexpr struct {
        Kind Pack, Holds;
        int Count;
    } contents[] = {
        {Booster, Rare, 1},
        {Booster, Uncommon, 3},
        {Booster, Common, 11},
        {TournamentPack, Rare, 3},
        {TournamentPack, Uncommon, 10},
        {TournamentPack, Common, 32},
        {TournamentPack, BasicLand, 30},
    };
    const auto pack = std::ranges::find(cards_, card_id, &Card::ID);
    std::vector<int> drawn;
    for (const auto& row : contents)
        if (pack != cards_.end() && row.Pack == pack->Is)
            Draw(drawn, row.Count, row.Holds, pack->Set);
    return drawn;
}

// No card comes again before all have come. A set without this kind borrows from the others.
void CardStock::Draw(std::vector<int>& drawn, int count, Kind kind, std::string_view set) const
{
    std::vector<int> own, borrowed, left;
    for (const Card& card : cards_)
        if (card.Is == kind && card.IsAvailable)
            (card.Set == set ? own : borrowed).push_back(card.ID);
    const std::vector<int>& sheet = own.empty() ? borrowed : own;
    for (int i = 0; i < count && !sheet.empty(); ++i) {
        if (left.empty())
            left = sheet;
        const auto card = left.begin() + RangeRand(int(left.size()));
        drawn.push_back(*card);
        left.erase(card);
    }
}

} // namespace practice
