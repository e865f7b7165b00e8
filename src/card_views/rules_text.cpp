#include "card_views/rules_text.h"

#include "base/localised_text.h"
#include "base/plain_text.h"
#include "base/text_edit.h"
#include "base/text_format.h"
#include "cards/card_database.h"
#include "cards/card_terms.h"
#include "preferences/preferences.h"

#include <algorithm>
#include <array>
#include <span>

namespace {

constexpr struct {
    uint32_t Id;
    std::string_view Text;
} display_attributes[] = {
    {ATTR_CANT_BE_COUNTERED, "Can't be countered, "},
    {ATTR_FLYING, "Flying, "},
    {ATTR_FIRST_STRIKE, "First strike, "},
    {ATTR_TRAMPLE, "Trample, "},
    {ATTR_FEAR, "Fear, "},
    {ATTR_CANT_BE_TARGETED, "Can't be the target of spells or abilities, "},
    {ATTR_UNBLOCKABLE, "Unblockable, "},
    {ATTR_CANT_BLOCK, "Can't block, "},
    {ATTR_ATTACKS_WITHOUT_TAPPING, "Attacks without tapping, "},
    {ATTR_MUST_BE_BLOCKED, "Must be blocked, "},
    {ATTR_FORESTWALK, "Forestwalk, "},
    {ATTR_PLAINSWALK, "Plainswalk, "},
    {ATTR_MOUNTAINWALK, "Mountainwalk, "},
    {ATTR_ISLANDWALK, "Islandwalk, "},
    {ATTR_SWAMPWALK, "Swampwalk, "},
    {ATTR_PROTECTION_FROM_SPELLS, "Protection from instants and sorceries, "},
    {ATTR_PROTECTION_FROM_ENCHANTMENTS, "Protection from enchantments, "},
    {ATTR_CANT_ATTACK, "Can't attack, "},
    {ATTR_DOESNT_UNTAP, "Doesn't untap during untap step, "},
    {ATTR_DOESNT_UNTAP_NEXT, "Doesn't untap during controller's next untap step, "},
    {ATTR_ASSIGN_AS_UNBLOCKED, "May deal damage to defending player, "},
};

// A changed word becomes the same form of another row.
struct ColourWords {
    int Colour;
    std::array<std::string_view, 4> Forms;
};
constexpr ColourWords colour_words[] = {
    {COLOR_GREEN, {"green", "Green", "Nongreen", "nongreen"}},
    {COLOR_WHITE, {"white", "White", "Nonwhite", "nonwhite"}},
    {COLOR_RED, {"red", "Red", "Nonred", "nonred"}},
    {COLOR_BLUE, {"blue", "Blue", "Nonblue", "nonblue"}},
    {COLOR_BLACK, {"black", "Black", "Nonblack", "nonblack"}},
};

// By the number of the land type. Plurals and walks begin with these, so they change with them.
constexpr std::array<std::string_view, 2> land_words[] = {
    {"swamp", "Swamp"},       {"island", "Island"}, {"forest", "Forest"},
    {"mountain", "Mountain"}, {"plains", "Plains"},
};
constexpr std::string_view doubled_plurals[] = {"plains@Ks", "Plains@Ks"};
constexpr std::string_view mended_plurals[] = {"plains@K", "Plains@K"};

constexpr std::string_view word_delimiters = ",.\n {}()@;";
constexpr uint32_t most_word_changes = 256;
constexpr int highest_damage_multiplier = 30; // a power of two

const ColourWords* FindColour(int colour)
{
    const auto row = std::ranges::find(colour_words, colour, &ColourWords::Colour);
    return row == std::end(colour_words) ? nullptr : row;
}

struct WordChange {
    std::span<const std::string_view> From, To;
    bool WholeWords = false; // else also the beginnings of words
    bool InBlue = true;
};

std::string ReplaceWords(std::string_view text, const WordChange& change)
{
    std::string result;
    const auto Keep = [&](size_t count) {
        result += text.substr(0, count);
        text.remove_prefix(std::min(count, text.size()));
    };
    const auto stands_here = [&](std::string_view form) {
        return text.starts_with(form) &&
               !(change.WholeWords && text.size() > form.size() && IsLetter(text[form.size()]));
    };
    while (!text.empty()) {
        if (word_delimiters.find(text[0]) != text.npos) {
            Keep(text[0] == '@' ? 2 : 1);
            continue;
        }
        if (const auto form = std::ranges::find_if(change.From, stands_here);
            form != change.From.end()) {
            result += change.InBlue ? "@B" : "";
            result += change.To[form - change.From.begin()];
            result += change.InBlue ? "@K" : "";
            text.remove_prefix(form->size());
        }
        Keep(text.find_first_of(word_delimiters));
    }
    return result;
}

// Calls `change(from, to)` for each member of a family of changes.
void ForEachChange(uint32_t family, const AttrList& card, auto change)
{
    for (uint32_t i = 0; i < most_word_changes && FindAttr(family + i, card); ++i) {
        const int value = GetAttrValue(family + i, 0, card);
        change(value & 0xFF, value >> 8 & 0xFF);
    }
}

// Each of the following gives a part of the blue text.

std::string GainedAbilities(const AttrList& base, const AttrList& card)
{
    const auto gained = [&](uint32_t id) {
        return GetAttrValue(id, 0, card) && !GetAttrValue(id, 0, base);
    };
    int protection = GetAttrValue(ATTR_PROTECTION, 0, card);
    for (uint32_t id = ATTR_MORE_PROTECTION; GetAttrValue(id, -1, card) != -1; ++id)
        protection |= GetAttrValue(id, 0, card);
    protection &= ~GetAttrValue(ATTR_PROTECTION, 0, base);

    std::string text;
    for (const auto& [colour, forms] : colour_words)
        if (protection & colour)
            StrAppend(text, GetString(SPrintF("Protection from %s, ", forms[0])));
    for (const auto& [id, words] : display_attributes)
        if (gained(id))
            StrAppend(text, words);
    if (gained(ATTR_HASTE) && GetAttrValue(ATTR_SUMMONING_SICK, 0, card))
        StrAppend(text, GetString("Haste, "));
    return text;
}

std::string ComingDamage(const AttrList& card)
{
    std::string text;
    if (const int prevented = GetAttrValue(ATTR_PREVENT_DAMAGE, 0, card))
        text = SPrintF(GetFormat("@BPrevent the next [%d] damage.\n"), prevented);
    const int doublings = GetAttrValue(ATTR_DAMAGE_MULTIPLIER, 0, card);
    if (doublings == 1)
        StrAppend(text, GetString("Double next combat damage.\n"));
    else if (doublings > 1 && doublings <= highest_damage_multiplier)
        StrAppend(text, SPrintF("%dX next combat damage.\n", 1 << doublings));
    return text;
}

std::string ChosenColour(const AttrList& card)
{
    const int colour = GetAttrValue(ATTR_CHOSEN_COLOR, 0, card);
    std::string text = colour ? GetString("Chosen color is ") : "";
    if (const ColourWords* const words = FindColour(colour))
        StrAppend(text, SPrintF("%s.\n", GetString(words->Forms[0])));
    return text;
}

// A line with the name of the card whose name token the attribute holds.
std::string NamedCard(uint32_t id, const AttrList& card, std::string_view format)
{
    if (const int name_token = GetAttrValue(id, 0, card))
        for (const auto& record : CardData)
            if (GetAttrValue(ATTR_NAME_TOKEN, 0, *record) == name_token)
                return SPrintF(format, GetAttrValueString(ATTR_CARD_NAME, *record));
    return {};
}

std::string ChosenCreatureType(const AttrList& card)
{
    const int id = GetAttrValue(ATTR_CHOSEN_CREATURE_TYPE, 0, card);
    const auto type = std::ranges::find(CreatureTypesArray, id, &CreatureTypeStruct::ID);
    if (id == 0 || type == CreatureTypesArray.end())
        return {};
    return SPrintF("The chosen creature type is %s.\n", type->Name);
}

std::string Flashback(const AttrList& card)
{
    if (!GetAttrValue(ATTR_FLASHBACK, 0, card))
        return {};
    const std::string_view cost = GetAttrValueString(ATTR_MANA_COST, card);
    const std::string word = GetString("Flashback");
    return cost.empty() ? SPrintF("%s\n", word) : SPrintF("%s {%s}\n", word, cost);
}

// Whether the word that holds this place begins with a mark.
bool IsMarked(std::string_view text, size_t place)
{
    for (;; --place) {
        if (text.substr(0, place).ends_with(KeywordMark))
            return true;
        if (place == 0 || !IsLetter(text[place - 1]))
            return false;
    }
}

std::string MarkKeyword(std::string_view text, std::string_view name)
{
    // In small letters it counts only behind the last one that is written as in its definition.
    const std::string in_small_letters = LowerCase(name);
    std::string result;
    size_t done = 0;
    for (const std::string_view form : {name, std::string_view(in_small_letters)}) {
        for (size_t at; (at = text.find(form, done)) != text.npos; done = at + form.size()) {
            const std::string_view mark = IsMarked(text, at) ? "" : KeywordMark;
            result.append(text, done, at - done).append(mark).append(form).append(mark);
        }
    }
    return result.append(text, done);
}

} // namespace

std::string_view PreferredRulesText(const ShownCard& card)
{
    const bool oracle = GlobalPrefs.ShowOracleText && card.Has(ATTR_ORACLE_TEXT);
    return card.Text(oracle ? ATTR_ORACLE_TEXT : ATTR_RULES_TEXT);
}

std::string GetBlueText(const AttrList& base, const AttrList& card, bool with_chosen_colour)
{
    std::string text;
    for (const std::string& part :
         {GainedAbilities(base, card), ComingDamage(card),
          with_chosen_colour ? ChosenColour(card) : "",
          NamedCard(ATTR_CHOSEN_CARD, card, "The chosen card is %s.\n"),
          NamedCard(ATTR_CHOSEN_LAND_TYPE, card, "The chosen land type is %s.\n"),
          ChosenCreatureType(card), NamedCard(ATTR_LANDWALK, card, "%swalk.\n"), Flashback(card)})
        StrAppend(text, part);
    if (text.empty())
        return {};
    if (text.ends_with(", "))
        text.resize(text.size() - 2);
    return SPrintF("@B%s@K\n", text);
}

bool HasWordChanges(const AttrList& card)
{
    return FindAttr(ATTR_COLOR_CHANGE, card) || FindAttr(ATTR_LAND_TYPE_CHANGE, card);
}

std::string HandleColorWordReplacement(std::string_view text, const AttrList& card)
{
    std::string changed(text);
    ForEachChange(ATTR_COLOR_CHANGE, card, [&](int from, int to) {
        const auto FormsOf = [](int colour) -> std::span<const std::string_view> {
            const ColourWords* const words = FindColour(colour);
            return (words ? words : colour_words)->Forms;
        };
        changed = ReplaceWords(changed, {FormsOf(from), FormsOf(to), true});
    });
    ForEachChange(ATTR_LAND_TYPE_CHANGE, card, [&](size_t from, size_t to) {
        if (from >= std::size(land_words) || to >= std::size(land_words))
            return;
        changed = ReplaceWords(changed, {land_words[from], land_words[to]});
        changed =
            ReplaceWords(changed, {.From = doubled_plurals, .To = mended_plurals, .InBlue = false});
    });
    return changed;
}

std::string AddDefHelpSymbols(std::string text)
{
    for (const CardDefStruct& definition : AbilityDefArray)
        text = MarkKeyword(text, definition.Name);
    return text;
}

std::string OnOneLine(std::string_view text)
{
    const std::vector<std::string> lines = SplitText(text, '\n');
    std::string joined = lines.front();
    for (const std::string& line : std::span(lines).subspan(1)) {
        StrAppend(joined, " ");
        StrAppend(joined, line);
    }
    return joined;
}
