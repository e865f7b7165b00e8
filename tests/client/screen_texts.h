#pragma once

#include "client/spot.h"

#include <string>
#include <string_view>
#include <vector>

// Reads the screen as a person does. A text counts as seen when the picture would be another one
// without it, so nothing that is covered, cut off or never drawn is. A button with a sign in
// place of a word shows what its balloon says: "OK", "Yes", "Help".

struct SeenText {
    std::string Text;  // all that was printed in one go, as Words gives it
    ScreenPoint Point; // a pixel of the part that was asked for, near its middle
};

// The texts that have this part in them, or all. From top to bottom, and from left to right.
std::vector<SeenText> ReadScreen(std::string_view part = {});

// All that is in an object and isn't hidden, the front one first. Greyed buttons are among them.
std::vector<GUIObject*> ShownObjects(const GUIObject& parent);

// A text without its markup, and with single blanks between words and lines. Symbols stay: "{T}".
std::string Words(std::string_view markup);
