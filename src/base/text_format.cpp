#include "base/text_format.h"

#include "base/fail.h"
#include "base/plain_text.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>

namespace {

constexpr size_t most_arguments = 16;

// A conversion: "%", characters that don't matter, and a letter that ends it.
struct Conversion {
    char16_t Letter = 0;    // "%" for a plain percent sign, 0 when the format ends before it
    int Number = 0;         // of the argument, from 1, or 0 when the format gives none
    bool BadNumber = false; // something else stands behind "/"
};

// Takes the rest of a conversion, behind its "%".
Conversion TakeConversion(std::string_view& format, bool& wide)
{
    Conversion conversion;
    char16_t character = NextChar(format, wide);
    if (character != '%') {
        for (; character && !IsLetter(character); character = NextChar(format, wide)) {
            if (character != '/')
                continue;
            character = NextChar(format, wide);
            conversion.BadNumber |= character < '0' || character > '9';
            conversion.Number = character - '0';
        }
    }
    conversion.Letter = character;
    return conversion;
}

std::string Convert(char letter, const FormatArgument& argument)
{
    if (const auto* text = std::get_if<std::string_view>(&argument.Value))
        return std::string(*text);
    const int64_t number = std::get<int64_t>(argument.Value);
    return letter == 'c' ? std::string(1, char(number)) : std::to_string(number);
}

} // namespace

Result<std::string> ArgumentLetters(std::string_view format)
{
    const std::string whole_format(format); // for the messages
    std::string letters;
    bool wide = false;
    int conversions = 0;
    while (const char16_t character = NextChar(format, wide)) {
        if (character != '%')
            continue;
        const Conversion conversion = TakeConversion(format, wide);
        if (conversion.BadNumber)
            return Error{StringPrintF(
                "format string invalid %s - non-numeric after '/'", whole_format.c_str())};
        if (!conversion.Letter || conversion.Letter == '%')
            continue;
        if (std::u16string_view(u"cdis").find(conversion.Letter) == std::string_view::npos)
            return Error{StringPrintF(
                "unrecognized format char %c in %s", conversion.Letter, whole_format.c_str())};
        const size_t index = conversion.Number ? conversion.Number - 1 : conversions;
        ++conversions;
        if (index >= most_arguments)
            return Error{StringPrintF(
                "Max args needs to be incremented - current %zu needs %zu", most_arguments, index)};
        if (index < letters.size() && letters[index])
            return Error{StringPrintF("duplicate '/' delimiter entry in %s", whole_format.c_str())};
        letters.resize(std::max(letters.size(), index + 1));
        letters[index] = conversion.Letter == 'i' ? 'd' : char(conversion.Letter);
    }
    if (letters.find('\0') != letters.npos)
        return Error{"Undefined arg size: 0"};
    return letters;
}

std::string FormatText(std::string_view format, std::initializer_list<FormatArgument> arguments)
{
    const std::string letters = OrFail(ArgumentLetters(format));
    if (letters.size() > arguments.size())
        Fail("too few arguments for %s", std::string(format).c_str());
    for (size_t i = 0; i < letters.size(); ++i) {
        const bool is_text = arguments.begin()[i].Value.index() == 1;
        if (is_text != (letters[i] == 's'))
            Fail("wrong type of argument for %%%c in %s", letters[i], std::string(format).c_str());
    }

    std::string text;
    bool text_wide = false, wide = false;
    int conversions = 0;
    while (const char16_t character = NextChar(format, wide)) {
        if (character != '%') {
            AddChar(text, text_wide, character, wide);
            continue;
        }
        const Conversion conversion = TakeConversion(format, wide);
        std::string piece;
        if (conversion.Letter == '%') {
            piece = "%";
        } else if (conversion.Letter) {
            const int index = conversion.Number ? conversion.Number - 1 : conversions;
            ++conversions;
            piece = Convert(char(conversion.Letter), arguments.begin()[index]);
        }
        std::string_view rest = piece;
        bool piece_wide = false;
        while (const char16_t next = NextChar(rest, piece_wide))
            AddChar(text, text_wide, next, wide || piece_wide);
    }
    AddChar(text, text_wide, 0, wide);
    return text;
}

std::string StringPrintF(const char* format, ...)
{
    std::va_list arguments, measured;
    va_start(arguments, format);
    va_copy(measured, arguments);
    std::string text(std::vsnprintf(nullptr, 0, format, measured), '\0');
    std::vsnprintf(text.data(), text.size() + 1, format, arguments);
    va_end(measured);
    va_end(arguments);
    return text;
}
