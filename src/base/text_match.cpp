#include "base/text_match.h"

#include <algorithm>
#include <tuple>

namespace {

std::string_view WithoutBlanks(std::string_view term)
{
    if (term.starts_with(' '))
        term.remove_prefix(1);
    if (term.ends_with(' '))
        term.remove_suffix(1);
    return term;
}

// Takes a character or a whole number from the start of `rest`, in a form that sorts. At the end
// it is the least of all.
auto NextToken(std::string_view& rest)
{
    const size_t digits = std::min(rest.find_first_not_of("0123456789"), rest.size());
    const size_t zeros = std::min(rest.find_first_not_of('0'), digits);
    const std::string_view value = rest.substr(zeros, digits - zeros);
    unsigned char character = digits ? '0' : rest.empty() ? '\0' : rest[0];
    if (character >= 'A' && character <= 'Z')
        character += 'a' - 'A';
    rest.remove_prefix(std::min(std::max<size_t>(digits, 1), rest.size()));
    return std::tuple(character, value.size(), value, zeros);
}

} // namespace

bool PatternMatchString(std::string_view text, std::string_view pattern)
{
    pattern = WithoutBlanks(pattern);
    if (const size_t cut = pattern.find('&'); cut != pattern.npos)
        return PatternMatchString(text, pattern.substr(0, cut)) &&
               PatternMatchString(text, pattern.substr(cut + 1));

    bool found = false;
    if (const size_t cut = pattern.find('|'); cut != pattern.npos) {
        found = PatternMatchString(text, pattern.substr(cut + 1));
        pattern = WithoutBlanks(pattern.substr(0, cut));
    }
    const bool negated = pattern.starts_with('~');
    if (negated)
        pattern.remove_prefix(1);
    return (found || text.find(pattern) != text.npos) != negated;
}

int stricmp_numerically(std::string_view a, std::string_view b)
{
    while (!a.empty() || !b.empty()) {
        const auto x = NextToken(a), y = NextToken(b);
        if (x != y)
            return x < y ? -1 : 1;
    }
    return 0;
}
