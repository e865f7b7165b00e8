#include "base/s_expression.h"

#include "base/plain_text.h"
#include "base/text_edit.h"
#include "base/text_format.h"

#include <algorithm>
#include <cstdlib>

namespace {

constexpr std::string_view blanks = " \t\n\r";
constexpr size_t longest_string = 1024;

// Deeper nesting is no expression that anybody wrote.
constexpr int deepest = 1000;

// Where a quoted part ends whose opening quote stands at `at`: behind its closing quote, or at the
// end of the text. A backslash and a quote don't end it.
size_t EndOfQuoted(std::string_view text, size_t at)
{
    for (++at; at < text.size() && text[at] != '"'; ++at)
        if (text.substr(at, 2) == "\\\"")
            ++at;
    return std::min(at + 1, text.size());
}

void SkipBlanks(std::string_view& rest)
{
    rest.remove_prefix(std::min(rest.find_first_not_of(blanks), rest.size()));
}

bool IsNumber(std::string_view atom)
{
    return IsDigit(atom[0]) || (atom.size() > 1 && (atom[0] == '-' || atom[0] == '.') &&
                                (IsDigit(atom[1]) || atom[1] == '.'));
}

float ReadNumber(std::string_view atom)
{
    const std::string text(atom);
    if (text.starts_with("0x") || text.starts_with("0X"))
        return float(uint32_t(std::strtoul(text.c_str(), nullptr, 16)));
    return std::strtof(text.c_str(), nullptr);
}

std::string_view TakeAtom(std::string_view& rest, std::string_view ends)
{
    const std::string_view atom = rest.substr(0, rest.find_first_of(ends));
    rest.remove_prefix(atom.size());
    return atom;
}

Result<SExpr> ParseString(std::string_view& rest)
{
    const size_t end = EndOfQuoted(rest, 0);
    std::string_view inside = rest.substr(1, end - 1);
    if (inside.ends_with('"') && !inside.ends_with("\\\""))
        inside.remove_suffix(1);
    rest.remove_prefix(end);
    if (inside.size() > longest_string)
        return Error{StringPrintF("string len > sexpr buffer in sexpr (size %zu)", longest_string)};
    SExpr string{.Type = SExpr::String, .Text = std::string(inside)};
    ApplyBackSlashSequences(string.Text);
    return string;
}

Result<SExpr> ParseVector(std::string_view& rest)
{
    rest.remove_prefix(1);
    SExpr vector{.Type = SExpr::Vector};
    for (float& number : vector.Numbers) {
        SkipBlanks(rest);
        const std::string_view atom = TakeAtom(rest, " \t\n\r()]");
        if (atom.empty() || !IsNumber(atom))
            return Error{"Bad vec3   bracket syntax"};
        number = ReadNumber(atom);
    }
    SkipBlanks(rest);
    if (!rest.starts_with(']'))
        return Error{"no close ] or too many numbers in bracket syntax"};
    rest.remove_prefix(1);
    return vector;
}

Result<SExpr> Parse(std::string_view& rest, int depth)
{
    SkipBlanks(rest);
    if (rest.starts_with('"'))
        return ParseString(rest);
    if (rest.starts_with('['))
        return ParseVector(rest);
    if (!rest.starts_with('(')) {
        const std::string_view atom = TakeAtom(rest, " \t\n\r()");
        if (!atom.empty() && IsNumber(atom))
            return SExpr{
                .Type = SExpr::Number, .Text = std::string(atom), .Value = ReadNumber(atom)};
        return SExpr{.Type = SExpr::Symbol, .Text = std::string(atom)};
    }

    if (depth == deepest)
        return Error{"expression is nested too deep"};
    rest.remove_prefix(1);
    SExpr list;
    for (;;) {
        SkipBlanks(rest);
        if (rest.empty())
            return list;
        if (rest.starts_with(')')) {
            rest.remove_prefix(1);
            return list;
        }
        auto child = Parse(rest, depth + 1);
        if (!child)
            return child;
        list.Children.push_back(std::move(*child));
    }
}

} // namespace

Result<SExpr> ParseSExpr(std::string_view& rest)
{
    return Parse(rest, 0);
}

Result<SExpr> ParseSExprFromFile(std::string_view& script)
{
    while (!script.starts_with('(')) {
        if (script.empty())
            return Error{"eof on input"};
        const size_t next = script.starts_with(';') ? script.find('\n') : 1;
        script.remove_prefix(std::min(next, script.size()));
    }
    std::string text;
    int open = 0;
    size_t at = 0;
    do {
        if (at == script.size())
            return Error{"eof on input 2"};
        size_t end = at + 1;
        if (script[at] == ';') {
            at = end = std::min(script.find('\n', at), script.size());
        } else if (script[at] == '"') {
            end = EndOfQuoted(script, at);
        } else {
            open += script[at] == '(';
            open -= script[at] == ')';
        }
        text += script.substr(at, end - at);
        at = end;
    } while (open > 0);
    script.remove_prefix(at);
    std::string_view rest = text;
    return ParseSExpr(rest);
}

void ParenCounter::Add(std::string_view text)
{
    for (size_t at = 0; at < text.size(); ++at) {
        if (quoted_ && text.substr(at, 2) == "\\\"")
            ++at;
        else if (text[at] == '"')
            quoted_ = !quoted_;
        else if (!quoted_)
            open_ += (text[at] == '(') - (text[at] == ')');
    }
}
