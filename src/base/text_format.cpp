#include "base/text_format.h"

#include "base/process.h"

#include <bit>
#include <cstdarg>
#include <cstdio>

namespace {

constexpr int most_arguments = 16;

bool IsLetter(char16_t character)
{
    return (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z');
}

// What the letter of a conversion makes of its argument.
std::string Convert(char letter, const FormatArgument& argument, const std::string& format)
{
    const int64_t* number = std::get_if<int64_t>(&argument.Value);
    if ((letter == 's') == (number != nullptr))
        Fail("wrong type of argument for %%%c in %s", letter, format.c_str());
    if (!number)
        return std::string(std::get<std::string_view>(argument.Value));
    return letter == 'c' ? std::string(1, char(*number)) : std::to_string(*number);
}

} // namespace

std::string FormatText(std::string_view format, std::initializer_list<FormatArgument> arguments)
{
    const std::string whole_format(format); // for the messages
    std::string text;
    bool text_wide = false, wide = false;
    int conversions = 0;
    unsigned used = 0; // a bit for each argument
    while (char16_t character = NextChar(format, wide)) {
        if (character != '%' || (character = NextChar(format, wide)) == '%') {
            AddChar(text, text_wide, character, wide);
            continue;
        }

        int index = conversions++;
        for (; character && !IsLetter(character); character = NextChar(format, wide)) {
            if (character != '/')
                continue;
            character = NextChar(format, wide);
            if (character < '0' || character > '9')
                Fail("format string invalid %s - non-numeric after '/'", whole_format.c_str());
            if (character != '0')
                index = character - '1';
        }
        if (!character)
            break; // the format ends before the letter

        if (std::string_view("cdis").find(char(character)) == std::string_view::npos)
            Fail("unrecognized format char %c in %s", character, whole_format.c_str());
        if (index >= most_arguments)
            Fail("Max args needs to be incremented - current %d needs %d", most_arguments, index);
        if (used >> index & 1)
            Fail("duplicate '/' delimiter entry in %s", whole_format.c_str());
        used |= 1u << index;
        if (index >= int(arguments.size()))
            continue; // reported below, after a gap in the numbers

        const std::string piece = Convert(char(character), arguments.begin()[index], whole_format);
        std::string_view rest = piece;
        bool piece_wide = false;
        while (const char16_t next = NextChar(rest, piece_wide))
            AddChar(text, text_wide, next, wide || piece_wide);
    }
    if (used & (used + 1))
        Fail("Undefined arg size: %d", 0);
    if (int(std::bit_width(used)) > int(arguments.size()))
        Fail("too few arguments for %s", whole_format.c_str());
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
