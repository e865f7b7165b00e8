#pragma once

#include <string>
#include <vector>

class Font2;

// One line of a marked-up text that was broken to fit a width.
struct WrappedLine {
    std::string Text;
    char StartColour; // the colour code in force where it begins
};

// Breaks at line breaks and, where a line would be too wide, at blanks, but not within links. The
// text begins in the given colour.
std::vector<WrappedLine> WrapText(std::string text, Font2& font, int width, char colour = 'K');
