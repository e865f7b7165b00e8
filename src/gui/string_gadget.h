#pragma once

#include "gfx/font2.h"
#include "gui/gui_object.h"

#include <string>
#include <string_view>
#include <vector>

// A field in which the player types a line of text. Enter sends MessageEnter to the parent, which
// reads the text and may destroy the field; then the keyboard goes to the NextTabObject. A right
// press sends MessageFieldRightClicked.
//
// The text is markup (gfx/text_markup.h): an @ that was typed is "@@", and Ctrl+Q and a letter make
// a picture such as "{B}". For the caret each of them is one character.
//
// With FlagDisplayOnly the field only shows its text, which may then have wide sections. With
// FlagNotMovable the mouse selects nothing.
class GUIStringGadget : public GUIObject {
public:
    GUIStringGadget(int x, int y, int w, int h);

    static constexpr int LongestText = 1023; // in bytes
    static constexpr int TextLeft = 6;       // where it begins

    int SizeLimit = LongestText + 1; // what is typed and pasted stays shorter
    bool IsPassword = false;         // shown as stars, never copied and never remembered
    bool DigitsOnly = false;         // for typing
    bool IsChatLine = false;         // takes Enter also beside a modal window
    bool IsReadByAll = false;        // a chat's; while it is empty, it gives way to another chat
    Colour FillColour = {149, 147, 165};

    const std::string& Text() const { return text_; }
    void Set(std::string_view text); // the caret stands behind it
    void Clear() { Set({}); }
    void SelectAll(); // so that what he types takes its place

    void Draw(int x, int y) override;
    void HandleTimerTick() override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    void DoMouseMovement(int x, int y, unsigned modifiers) override;
    bool HandleKey(unsigned key, unsigned modifiers) override;
    void SetEnd() override;

protected:
    ~GUIStringGadget() override = default;

private:
    std::vector<CaretPlace> CaretPlaces() const;
    void ScrollToCaret(const std::vector<CaretPlace>& places);
    size_t PlaceBeforeCaret() const;
    size_t PlaceBehindCaret() const;
    size_t PlaceAtPointer(int x) const;
    void MoveCaret(size_t place, bool selecting = false);

    void HandleSpecialKey(unsigned key, bool shift);
    bool Type(char character);
    bool Insert(std::string_view typed);
    void DeleteSelection();
    void DeleteSelectionOr(size_t place);
    void Copy() const;
    void Paste();
    void Enter();
    void Recall(int step);

    std::string text_;
    size_t caret_ = 0, anchor_ = 0; // between them lies the selection
    int scrolled_ = 0;              // pixels of the text that are hidden at the left
    bool caret_shown_ = false;      // as it blinks
    bool symbol_follows_ = false;   // Ctrl+Q was typed

    std::vector<std::string> history_; // what was entered, the newest last
    int recalled_ = 0;                 // its place in the history
    bool typed_ = false;               // since the last step in the history
};
