#include "card_views/card_filter.h"

#include "base/text.h"
#include "base/text_edit.h"
#include "card_views/rules_text.h"
#include "card_views/type_line.h"
#include "cards/card_database.h"

#include <algorithm>

// What passes a filter; card_filter_bar.cpp has the bar.

namespace {

// Values of ATTR_SPELL_TYPE
constexpr int first_enchantment = 73, last_enchantment = 85;
constexpr int instant = 86, interrupt = 87, mana_source = 92, sorcery = 96;

char16_t SmallLetter(char16_t letter)
{
    constexpr char16_t first_accented = 0xC0, last_accented = 0xDE, times_sign = 0xD7;
    const bool accented = letter >= first_accented && letter <= last_accented;
    if ((letter >= 'A' && letter <= 'Z') || (accented && letter != times_sign))
        return letter + ('a' - 'A');
    constexpr std::u16string_view capitals = u"\x8A\x8C\x8E\x9F", smalls = u"\x9A\x9C\x9E\xFF";
    const size_t other = letter < capitals.front() ? capitals.npos : capitals.find(letter);
    return other == capitals.npos ? letter : smalls[other];
}

// The characters of a marked-up text without its codes and capitals.
std::u16string Comparable(std::string_view markup)
{
    std::u16string text;
    text.reserve(markup.size());
    bool wide = false;
    while (const char16_t letter = NextChar(markup, wide)) {
        const char16_t code = letter == '@' ? NextChar(markup, wide) : 0;
        if (!code)
            text += letter == '\n' ? u' ' : SmallLetter(letter);
        else if (code == '@' || code == '-')
            text += code;
        else if (code == 'q')
            text += u'"';
    }
    return text;
}

bool Mentions(const AttrList& card, const std::u16string& words)
{
    const ShownCard shown = {card, FindLocalizedCard(GetAttrValue(ATTR_CARD_ID, 0, card))};
    const auto has_them = [&](std::string_view text) {
        return Comparable(text).find(words) != std::u16string::npos;
    };
    return has_them(shown.Text(ATTR_CARD_NAME)) || has_them(PreferredRulesText(shown)) ||
           has_them(GetSummaryText(card, false));
}

bool IsOfType(const AttrList& card, CardFilter::CardType type)
{
    const auto number = [&](uint32_t id) { return GetAttrValue(id, 0, card); };
    const int spell = number(ATTR_SPELL_TYPE);
    switch (type) {
    case CardFilter::AnyType:
        break;
    case CardFilter::Creature:
        return number(ATTR_HAS_CREATURE_TYPES);
    case CardFilter::Artifact:
        return number(ATTR_ARTIFACT);
    case CardFilter::Enchantment:
        return spell >= first_enchantment && spell <= last_enchantment;
    case CardFilter::Instant:
        return spell == instant || spell == interrupt || spell == mana_source;
    case CardFilter::Sorcery:
        return spell == sorcery;
    case CardFilter::Land:
        return number(ATTR_LAND);
    case CardFilter::DigitalObject:
        return number(ATTR_DIGITAL_OBJECT);
    }
    return true;
}

bool IsInSet(const AttrList& card, std::string_view set_line)
{
    const std::string code = LowerCase(GetAttrValueString(ATTR_SET_CODE, card));
    return !code.empty() && LowerCase(set_line).find("." + code + ".") != code.npos;
}

// Of the card itself or one of its halves
bool HoldsForAFace(const AttrList& card, const auto& test)
{
    const auto half = [&](uint32_t which) -> const AttrList& {
        return FindCardByTextureNumber(GetAttrValue(which, 0, card));
    };
    return test(card) || (GetAttrValue(ATTR_SPLIT_LEFT, 0, card) &&
                          (test(half(ATTR_SPLIT_LEFT)) || test(half(ATTR_SPLIT_RIGHT))));
}

bool HasColour(const AttrList& card, int colours)
{
    const auto has = [&](int any_of) {
        return HoldsForAFace(
            card, [&](const AttrList& face) { return GetAttrValue(ATTR_COLOR, 0, face) & any_of; });
    };
    return has(colours) || (colours & CardFilter::Colourless && !has(~0));
}

} // namespace

bool CardFilter::Passes(const AttrList& card) const
{
    if (Rarity && GetAttrValue(ATTR_RARITY, 0, card) != Rarity)
        return false;
    if (Colours && !HasColour(card, Colours))
        return false;
    if (!SetLine.empty() && !IsInSet(card, SetLine))
        return false;
    if (!HoldsForAFace(card, [&](const AttrList& face) { return IsOfType(face, Type); }))
        return false;
    const std::u16string words = Comparable(Search);
    return words.empty() ||
           HoldsForAFace(card, [&](const AttrList& face) { return Mentions(face, words); });
}
