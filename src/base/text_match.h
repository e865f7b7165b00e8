#pragma once

#include <string_view>

// Comparing texts for searches and sorted lists.

// True when the text holds the terms of the pattern: "a & b" both, "a | b" either one, "~a" not
// that one. "&" binds least tightly, and "~" negates all that follows up to it: "~a|b" is true when
// neither occurs. Case counts; one blank on each side of a term doesn't.
bool PatternMatchString(std::string_view text, std::string_view pattern);

// -1, 0 or 1: the order in which lists show texts. Case is ignored and numbers within the texts
// count by their value, so "card9" comes before "Card10". Of equal numbers the one with fewer
// leading zeros comes first.
int stricmp_numerically(std::string_view a, std::string_view b);
