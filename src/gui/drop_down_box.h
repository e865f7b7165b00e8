#pragma once

#include "gui/backdrop_window.h"

#include <string>
#include <string_view>
#include <vector>

class GUIButton;
class GUIMenuObject;
class GUIStringGadget;

// A field that shows one of several entries, and a button that opens a menu of them. When the
// player has chosen one, the parent gets MessageMenuChosen with its value.
class GUIDropDownBox : public GUIGroupWindow {
public:
    // As high as the button's picture. The menu scrolls when it has more lines than that.
    GUIDropDownBox(int x, int y, int w, int most_menu_lines = 10);

    GUIButton* const Button;
    GUIStringGadget* const TextField;

    // The first entry is selected at first. A value of -1 is the last entry's and one.
    void AddItem(std::string_view text, int value = -1);
    void Clear(); // an open menu closes

    // Selects the last entry with this value. Without one, returns false and changes nothing.
    bool SelectItem(int value);
    int GetSelectedValue() const;        // 0 when there are no entries
    std::string GetSelectedText() const; // likewise empty
    void ResetBox();                     // selects the first entry

    void LayoutChildren() override;

protected:
    ~GUIDropDownBox() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    struct Entry {
        std::string Text;
        int Value;
    };
    void Select(size_t entry);
    void OpenMenu();

    std::vector<Entry> entries_;
    size_t selected_ = 0;
    const int most_menu_lines_;
    GUIRef<GUIMenuObject> menu_; // while it is open
};
