#include "card_views/card_help.h"

#include "base/localised_text.h"
#include "base/text_format.h"
#include "card_views/rules_text.h"
#include "card_views/type_line.h"
#include "cards/card_database.h"
#include "cards/card_terms.h"

namespace {

void AddLine(std::string& help, std::string_view line)
{
    if (!line.empty())
        StrAppend(help, SPrintF("%s\n", line));
}

std::string PowerAndToughness(const AttrList& card)
{
    return SPrintF(
        "%d/%d", GetAttrValue(ATTR_POWER, 0, card), GetAttrValue(ATTR_TOUGHNESS, 0, card));
}

void AddWhatItIs(std::string& help, const ShownCard& card)
{
    AddLine(help, card.Text(ATTR_CARD_NAME));
    if (const std::string_view cost = card.Text(ATTR_MANA_COST); !cost.empty())
        AddLine(help, SPrintF("{%s}", cost));
    AddLine(help, GetSummaryText(card.Card, false));
    if (card.Number(ATTR_HAS_CREATURE_TYPES)) {
        const std::string now = PowerAndToughness(card.Card);
        const std::string printed = card.Base.empty() ? now : PowerAndToughness(card.Base);
        AddLine(help, printed == now ? now : SPrintF("%s @B(%s)@K", printed, now));
    }
}

void AddWhatHappenedToIt(std::string& help, const ShownCard& card)
{
    const AttrList& former = FindCardByTextureNumber(GetAttrValue(ATTR_FORMER_CARD, -1, card.Card));
    if (const std::string_view name = GetAttrValueString(ATTR_CARD_NAME, former); !name.empty())
        AddLine(help, SPrintF("@BOriginally: @K%s.", name));
    if (const int damage = card.Number(ATTR_DAMAGE))
        AddLine(help, SPrintF("@KReceived %d damage.", damage));
    if (const int damage = card.Number(ATTR_DAMAGE_ASSIGNED))
        AddLine(help, SPrintF("@KHas %d damage assigned.", damage));
}

void AddWhatItGained(std::string& help, const ShownCard& card)
{
    StrAppend(help, GetBlueText(card.Base, card.Card, true));
    if (const int shields = card.Number(ATTR_REGENERATION_SHIELDS)) {
        const std::string line = SPrintF(GetFormat("@B[%d] Regeneration Shields"), shields);
        AddLine(help, SPrintF("%s@K", GetString(line)));
    }
}

} // namespace

std::string CardHelpText(const ShownCard& shown, std::string_view additional)
{
    const ShownCard card = {.Card = shown.Card, .Base = shown.Base};
    std::string help = additional.empty() ? "" : SPrintF("@P%s@K\n", additional);

    if (const std::string_view effect = card.Text(ATTR_EFFECT_TEXT); !effect.empty()) {
        const bool shield = card.Number(ATTR_ZONE) == ZONE_SHIELDS;
        return SPrintF("%s%s\n%s", help, GetString(shield ? "Shield" : "Effect"), effect);
    }

    const std::string_view rules = PreferredRulesText(card);
    if (rules.empty() && card.Text(ATTR_CARD_NAME).empty()) {
        if (card.Number(ATTR_POWER) || card.Number(ATTR_TOUGHNESS))
            return SPrintF("%s\n%s", GetString("Token"), PowerAndToughness(card.Card));
        return help;
    }

    AddWhatItIs(help, card);
    AddWhatHappenedToIt(help, card);
    if (!card.Number(ATTR_TOKEN))
        AddLine(help, GetString(ConvertSetInitialsToFullName(card.Text(ATTR_SET_CODE))));
    if (!card.Base.empty())
        AddWhatItGained(help, card);
    AddLine(help, HandleColorWordReplacement(rules, card.Card));
    AddLine(help, card.Text(ATTR_FLAVOR_TEXT));
    while (help.ends_with('\n'))
        help.pop_back();
    return help;
}
