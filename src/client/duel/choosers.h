#pragma once

#include "cards/attribute_lists.h"
#include "gui/framed_window.h"

#include <array>
#include <functional>
#include <span>
#include <string>
#include <vector>

class GUIButton;
class GUITextBox;
class GUIUnFramedChatBox;
class InPlayWindow;

// The lists from which the player of a duel names a card or a creature type.

struct ChooserLine {
    std::string Text;
    int Value; // for the server
};
using ChooserLines = std::vector<ChooserLine>;

// The names of the cards that match one of the patterns, each once and in alphabetical order. Its
// value is the lowest card id that matches the earliest pattern.
ChooserLines CardNameLines(std::span<const AttrList> patterns);

// It tells its parent the line that is chosen as the answer to a question, and stays until the
// question goes.
class ChooserWindow : public GUIFramedWindow {
public:
    // With `all_lines` it has a button that shows those instead.
    ChooserWindow(
        std::string_view title, uint32_t answer, const ChooserLines& lines,
        std::function<ChooserLines()> all_lines = {});

    GUITextBox* const List;

    void LayoutChildren() override;

protected:
    ~ChooserWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    void Fill(const ChooserLines& lines);
    void ShowAll();
    void Reply();

    const uint32_t answer_;
    const std::function<ChooserLines()> all_lines_;
    GUIButton *const show_all_, *const select_;
};

// The choosers that a duel's question asks for.
class Choosers {
public:
    // They open in the player's own area. The chat gets the keyboard back from them.
    Choosers(const InPlayWindow& own_area, GUIUnFramedChatBox& chat)
        : own_area_(own_area), chat_(chat)
    {
    }

    void Show(uint32_t prompt_flags); // in place of those that are open

    // False when none is open.
    bool TakeKey(unsigned key, unsigned modifiers);

private:
    void OpenCardChooser(uint32_t prompt_flags);
    void Open(ChooserWindow* chooser);

    const InPlayWindow& own_area_;
    GUIUnFramedChatBox& chat_;
    std::vector<GUIRef<ChooserWindow>> open_; // the one that gets the keys last
};
