#include "bench/cards/invented_cards.h"

#include "cards/attributes.h"

#include <random>

namespace {

std::string Words(std::mt19937& random, int count)
{
    const char* const words[] = {"tide ",  "lantern ", "of ",     "the ",  "clerk ",   "whenever ",
                                 "comes ", "into ",    "play, ",  "draw ", "a card ",  "target ",
                                 "goat ",  "gets ",    "+1/+1. ", "moss ", "harbour ", "{T}: "};
    std::string text;
    while (count-- > 0)
        text += words[random() % std::size(words)];
    return text;
}

} // namespace

std::vector<AttrList> InventCards(int count, int first_id)
{
    std::mt19937 random(1);
    std::vector<AttrList> records;
    for (int id = first_id; id < first_id + count; id += 2) {
        AttrList card = MKALIST({
            {ATTR_NAME_TOKEN, 0x40110000 + id},
            {ATTR_AVAILABLE, 1},
            {ATTR_COLOR, int(random() % 32)},
            {ATTR_SPELL_TYPE, int(67 + random() % 30)},
            {ATTR_HAS_CREATURE_TYPES, 1},
            {ATTR_POWER, int(random() % 9)},
            {ATTR_TOUGHNESS, int(random() % 9)},
            {ATTR_CREATURE_TYPE, int(random() % 200)},
            {ATTR_CREATURE_TYPE + 1, int(random() % 200)},
            {ATTR_FLYING, 1},
            {ATTR_RARITY, RARITY_RARE},
        });
        SetAttrValue(ATTR_CARD_NAME, Words(random, 3) + std::to_string(id), card);
        SetAttrValue(ATTR_MANA_COST, std::to_string(random() % 9) + "BG", card);
        SetAttrValue(ATTR_RULES_TEXT, Words(random, 30), card);
        SetAttrValue(ATTR_ORACLE_TEXT, Words(random, 30), card);
        SetAttrValue(ATTR_FLAVOR_TEXT, Words(random, 15), card);
        SetAttrValue(ATTR_ARTIST, "Artist " + std::to_string(random() % 300), card);
        for (const int printing : {id, id + 1}) {
            AttrList record = CloneAttributeList(card);
            SetAttrValue(ATTR_CARD_ID, printing, record);
            SetAttrValue(ATTR_SET_CODE, "S" + std::to_string(random() % 50), record);
            records.push_back(std::move(record));
        }
    }
    records.resize(size_t(count));
    return records;
}
