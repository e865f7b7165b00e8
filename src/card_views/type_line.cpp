#include "card_views/type_line.h"

#include "cards/card_terms.h"
#include "preferences/preferences.h"

namespace {

constexpr unsigned first_spell_type = 67;

constexpr struct {
    std::string_view Printed;
    std::string_view Today = Printed;
} spell_types[] = {
    {"Artifact"},
    {"Artifact Creature"},
    {"Artifact Creature"},
    {"Continuous Artifact", "Artifact"},
    {"Creature"},
    {"Creature"},
    {"Enchant"},
    {"Enchant Artifact"},
    {"Enchant Creature"},
    {"Enchant Dead Creature", "Enchantment"},
    {"Enchant Enchantment"},
    {"Enchant Flying Creature", "Enchant Creature"},
    {"Enchant Land"},
    {"Enchant Non-Creature Artifact", "Enchant Artifact"},
    {"Enchant Permanent"},
    {"Enchant Player"},
    {"Enchant Wall", "Enchant Creature"},
    {"Enchant World"},
    {"Enchantment"},
    {"Instant"},
    {"Interrupt", "Instant"},
    {"Land"},
    {"Legendary Artifact"},
    {"Legendary Artifact Creature", "Artifact Creature"},
    {"Legendary Land"},
    {"Mana Source", "Instant"},
    {"Mono Artifact", "Artifact"},
    {"Poly Artifact", "Artifact"},
    {"N/A"},
    {"Sorcery"},
    {"Summon", "Creature"},
    {"N/A"},
    {"N/A"},
};

} // namespace

std::string GetSummaryText(const AttrList& card, bool type_only)
{
    const unsigned row = unsigned(GetAttrValue(ATTR_SPELL_TYPE, 0, card)) - first_spell_type;
    std::string text = " ";
    if (row < std::size(spell_types))
        text = GlobalPrefs.ShowOracleText ? spell_types[row].Today : spell_types[row].Printed;
    if (type_only || !GetAttrValue(ATTR_HAS_CREATURE_TYPES, 0, card))
        return text;
    const std::string creature_types = GetCreatureTypeString(card);
    return creature_types.empty() ? text : text + " @- " + creature_types;
}
