#pragma once

#include "base/result.h"
#include "base/text.h"

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>

// Two formatters.
//
// SPrintF and SNPrintF make what the player reads. The format may be a translation and may hold
// wide sections (see base/text.h), as may the arguments:
//     %s         a text; a char pointer is a narrow one, or null, which gives nothing
//     %d and %i  a whole number
//     %c         a character, given as a char or a number
//     %/2s       the second argument, whatever the order; a format numbers all of them or none
//     %%         a percent sign
// A format with anything else, or one that its arguments don't fit, is fatal. A text from outside
// is therefore never the format, only an argument.
//
// StringPrintF is the standard printf. It makes file names and the few texts that need a width or a
// precision, and knows nothing of wide sections.

// One argument of SPrintF. Whole numbers of up to 32 bits count as signed.
struct FormatArgument {
    FormatArgument(std::integral auto number)
        : Value(sizeof number > 4 ? int64_t(number) : int32_t(number))
    {
    }
    FormatArgument(std::string_view text) : Value(text) {}
    FormatArgument(const char* text) : Value(std::string_view(text ? text : "")) {}

    std::variant<int64_t, std::string_view> Value;
};

// The letters of the conversions in the order of their arguments, %i counting as %d: "ds" for
// "%/2s: %/1i". The reason when the format is faulty.
Result<std::string> ArgumentLetters(std::string_view format);

std::string FormatText(std::string_view format, std::initializer_list<FormatArgument> arguments);

template <class... Arguments>
std::string SPrintF(std::string_view format, const Arguments&... arguments)
{
    return FormatText(format, {FormatArgument(arguments)...});
}

// The same into a field of `size` bytes, cut to what fits.
template <class... Arguments>
void SNPrintF(
    char* destination, size_t size, std::string_view format, const Arguments&... arguments)
{
    StrNCpy(destination, SPrintF(format, arguments...), size);
}

[[gnu::format(printf, 1, 2)]] std::string StringPrintF(const char* format, ...);
