#pragma once

#include <charconv>
#include <optional>
#include <string_view>

// Letters and numbers as files and protocols spell them: in ASCII, whatever the language. Any
// thread.

constexpr bool IsLetter(char16_t character)
{
    return (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z');
}

constexpr bool IsDigit(char16_t character)
{
    return character >= '0' && character <= '9';
}

// Nothing unless all of the text is one number, and the type can hold it.
template <class Number>
std::optional<Number> ParseNumber(std::string_view text, int base = 10)
{
    Number number;
    const char* const end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, number, base);
    return error == std::errc() && stop == end ? std::optional(number) : std::nullopt;
}
