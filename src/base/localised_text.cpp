#include "base/localised_text.h"

#include "base/fail.h"
#include "base/files.h"
#include "base/text.h"
#include "base/text_format.h"

#include <algorithm>
#include <unordered_map>
#include <vector>

namespace {

// By their keys: English texts with "*" for each value.
std::unordered_map<std::u16string, std::string> translations;

// Calls `add` for each character, with its mode.
template <class Add>
void ForEachChar(std::string_view text, Add add)
{
    bool wide = false;
    while (const char16_t character = NextChar(text, wide))
        add(character, wide);
}

std::string StripBracketsFromString(std::string_view text)
{
    std::string stripped;
    bool stripped_wide = false;
    ForEachChar(text, [&](char16_t character, bool wide) {
        if (character != '[' && character != ']')
            AddChar(stripped, stripped_wide, character, wide);
    });
    return stripped;
}

// An English text taken apart into its key and the values in its brackets.
struct Lookup {
    std::u16string Key;
    std::vector<std::string> Values;
};

Lookup TakeApart(std::string_view english)
{
    Lookup lookup;
    enum { Text, Value, Tag } part = Text;
    bool value_wide = false;
    ForEachChar(english, [&](char16_t character, bool wide) {
        if (part != Text) {
            if (character == ']')
                part = Text;
            else if (character == '\\')
                part = Tag;
            else if (part == Value)
                AddChar(lookup.Values.back(), value_wide, character, wide);
        } else if (character == '[') {
            part = Value;
            value_wide = false;
            lookup.Values.emplace_back();
            lookup.Key += u'*';
        } else {
            lookup.Key += character;
        }
    });
    return lookup;
}

// Puts the values where the translation has their numbers.
std::string PutTogether(const std::string& translation, const std::vector<std::string>& values)
{
    std::string text;
    bool text_wide = false, after_percent = false;
    ForEachChar(translation, [&](char16_t character, bool wide) {
        if (!after_percent) {
            after_percent = character == '%';
            if (!after_percent)
                AddChar(text, text_wide, character, wide);
            return;
        }
        after_percent = false;
        const bool numbered = character >= '0' && character <= '9';
        const size_t number = numbered ? character - '0' : 1;
        if (number == 0)
            Fail("Invalid delimiter in %s -> (%%%c)", translation.c_str(), character);
        if (number > values.size())
            Fail("Delimiter out of range in %s -> (%%%c)", translation.c_str(), character);
        ForEachChar(values[number - 1], [&](char16_t part, bool part_wide) {
            AddChar(text, text_wide, part, wide || part_wide);
        });
    });
    return text;
}

// Spells each word of a key backwards. Markup, conversions and the places of values stay.
std::string SpellBackwards(std::string_view key)
{
    constexpr std::u16string_view separators = u" ()./[\\]{}";
    std::string text;
    bool text_wide = false, wide = false;
    std::u16string word;
    const auto end_word = [&] {
        for (; !word.empty(); word.pop_back())
            AddChar(text, text_wide, word.back(), wide);
    };
    int value = 0;
    for (bool next_wide = false; char16_t character = NextChar(key, next_wide);) {
        if (next_wide != wide)
            end_word();
        wide = next_wide;
        if (character == '@') {
            AddChar(text, text_wide, character, wide);
            AddChar(text, text_wide, NextChar(key, wide), wide);
        } else if (separators.find(character) != separators.npos) {
            end_word();
            AddChar(text, text_wide, character, wide);
        } else if (character == '*') {
            end_word();
            for (const char part : "%" + std::to_string(++value))
                AddChar(text, text_wide, part, wide);
        } else if (character == '%') {
            end_word();
            AddChar(text, text_wide, character, wide);
            do {
                character = NextChar(key, wide);
                AddChar(text, text_wide, character, wide);
            } while ((character | 0x20) >= 'a' && (character | 0x20) <= 'z');
        } else {
            word += character;
        }
        next_wide = wide;
    }
    end_word();
    return text;
}

} // namespace

std::string GetString(std::string_view english)
{
    if (!translations.empty()) {
        const Lookup lookup = TakeApart(english);
        const auto found = translations.find(lookup.Key);
        if (found != translations.end())
            return lookup.Values.empty() ? found->second
                                         : PutTogether(found->second, lookup.Values);
    }
    return english.find('[') == english.npos ? std::string(english)
                                             : StripBracketsFromString(english);
}

std::string GetFormat(std::string_view english)
{
    const std::string own = StripBracketsFromString(english);
    const std::string translation = GetString(english);
    auto letters = ArgumentLetters(translation), own_letters = ArgumentLetters(own);
    const bool fits = letters && own_letters && own_letters->starts_with(*letters);
    return fits ? translation : own;
}

void OpenLanguageFile(const std::string& name, std::string_view language)
{
    translations.clear();
    const auto content = ReadFile(name);
    if (!content)
        return;

    // The languages' names up to the first empty line. Then blocks of a key and its translation
    // into each of them.
    const std::vector<std::string> lines = SplitLines(*content);
    const auto languages_end = std::ranges::find(lines, "");
    const bool backwards = language == "backwards";
    const auto column = std::find(lines.begin(), languages_end, language) - lines.begin();
    if (!backwards && lines.begin() + column == languages_end)
        return;
    for (auto line = languages_end; line != lines.end();) {
        if (line->empty() || line->starts_with(';')) {
            ++line;
            continue;
        }
        const std::string& key = *line;
        const auto end = std::find(line, lines.end(), "");
        std::string translation;
        if (backwards)
            translation = SpellBackwards(key);
        else if (end - line > column + 1)
            translation = line[column + 1];
        if (!translation.empty())
            translations[TakeApart(key).Key] = translation;
        line = end;
    }
}
