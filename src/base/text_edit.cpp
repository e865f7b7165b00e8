#include "base/text_edit.h"

#include <algorithm>
#include <utility>

bool StrTok(std::string_view& rest, std::string_view delimiters, std::string& token)
{
    rest.remove_prefix(std::min(rest.find_first_not_of(delimiters), rest.size()));
    token = rest.substr(0, rest.find_first_of(delimiters));
    rest.remove_prefix(token.size());
    return !token.empty();
}

int WhichWord(std::string_view words, std::string_view text)
{
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    text = text.substr(0, text.find_first_of(" ;"));
    size_t end;
    for (int index = 0; (end = words.find('/')) != words.npos; ++index) {
        if (words.substr(0, end) == text)
            return index;
        words.remove_prefix(end + 1);
    }
    return -1;
}

void TrimString(std::string& text, char stop)
{
    text.erase(0, text.find_first_not_of(" \t"));
    std::string clean;
    bool quoted = false;
    for (char character : text) {
        const char last = clean.empty() ? '\0' : clean.back();
        if (character == '"' && !(quoted && last == '\\'))
            quoted = !quoted;
        if (!quoted) {
            if (character == stop)
                break;
            if (character == '\t' || character == '\n')
                character = ' ';
            if (character == ' ' && last == ' ')
                continue;
        }
        clean += character;
    }
    clean.erase(clean.find_last_not_of(' ') + 1);
    text = std::move(clean);
}

void ApplyBackSlashSequences(std::string& text)
{
    constexpr std::string_view letters = "ntr", controls = "\n\t\r";
    for (size_t at = 0; (at = text.find('\\', at)) != text.npos; ++at) {
        text.erase(at, 1);
        if (const size_t control = letters.find(text[at]); control != letters.npos)
            text[at] = controls[control];
    }
}

std::string LowerCase(std::string_view text)
{
    std::string lower(text);
    for (char& letter : lower)
        if (letter >= 'A' && letter <= 'Z')
            letter += 'a' - 'A';
    return lower;
}

std::string& StrIns(std::string& text, std::string_view insert)
{
    return text.insert(0, insert);
}

std::string& StrRep(std::string& text, std::string_view replacement)
{
    return text.replace(0, text.find_first_of(" ,()[]="), replacement);
}

std::string& StrReplC(std::string& text, char from, char to)
{
    std::ranges::replace(text, from, to);
    return text;
}
