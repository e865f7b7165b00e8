#pragma once

#include "gui/gui_object.h"

#include <memory>
#include <string>
#include <string_view>

class GUIToggleButton;

// A line of a text box (gui/text_box.h), which owns it. A text that the box has wrapped takes
// several lines.
class TextLine : public GUIObject {
public:
    TextLine(std::string_view text, intptr_t data) : GUIObject(0, 0, 0, 0), Text(text), Data(data)
    {
    }

    std::string Text;           // markup (gfx/text_markup.h); may be changed, then redraw the box
    bool Selected = false;      // highlighted
    bool Continuation = false;  // of a wrapped text, whose first line comes before
    char StartColour = 'K';     // the colour code in force where the line begins
    std::string TextBeforeWrap; // all of a wrapped text, with its first line

    // Of a first line, wrapped or not.
    const std::string& WholeText() const { return TextBeforeWrap.empty() ? Text : TextBeforeWrap; }

    // Free for the application. Each line of a wrapped text has the numbers, the first one also the
    // block.
    intptr_t Data, Data2 = 0, Data3 = 0, Data4 = 0, Data5 = 0;
    std::shared_ptr<void> OwnedBlock;

    GUIRef<GUIToggleButton> CheckBox; // in a table (gui/columnar_text_box.h), or null
    int CheckValue = 0;

    static constexpr int ObjectType = 600;
    int GUIObjectType(int, int) override { return ObjectType; }

protected:
    ~TextLine() override = default;
};
