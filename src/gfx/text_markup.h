#pragma once

#include <string_view>

// The markup of every text that is shown:
//     @R, @W ...  a colour; other letters switch italics, shadows and shading (gfx/font2.cpp)
//     @@, @q      an @, a double quote
//     {2W}        pictures, one for each letter between the braces
// A line break starts a new line. Wide sections (base/text.h) may stand anywhere.

struct MarkupElement {
    enum Kind {
        End,
        Run,       // characters to be drawn as they are
        Literal,   // one character that has a code of its own
        LineBreak, //
        Code,      // what follows an @
        Symbol,    // one letter between braces
    };
    Kind Type = End;
    std::string_view Text; // of a run or literal, in the mode that Wide says
    bool Wide = false;
    char16_t Character = 0; // of a code or symbol
};

// Reads a text element by element, never past its end. Drawing, measuring, wrapping and editing all
// go through this.
class MarkupReader {
public:
    enum Runs {
        Whole,      // up to 128 characters
        Words,      // each blank is a run of its own
        Characters, // each character is
    };
    explicit MarkupReader(std::string_view text, Runs runs = Whole) : rest_(text), runs_(runs) {}

    MarkupElement Next();

    std::string_view Rest() const { return rest_; } // what it has not read yet
    bool IsInBraces() const { return in_braces_; }

private:
    MarkupElement TakeRun();

    std::string_view rest_;
    Runs runs_;
    bool wide_ = false; // the mode that rest_ starts in
    bool in_braces_ = false;
};
