#pragma once

#include "gui/text_line.h"

#include <string_view>
#include <vector>

class GUIScrollBar;

// Behind the selected lines of lists on parchment. It is even lighter, since grey and red words
// stand on it, too.
constexpr Colour SelectionOnParchment = {212, 230, 248};

// How two lines stand to each other: below 0, 0 or above 0. Equal lines keep their order.
using LineOrder = int (*)(const TextLine& a, const TextLine& b);

// By their texts, whatever the case and a colour in front.
int SimpleTextListSort(const TextLine& a, const TextLine& b);

// A list of lines: a chat, users, the text of a message. It scrolls with bars of its own, which are
// there while it has more than it can show. The player selects lines with the mouse and the arrow
// keys; without FlagDisplayOnly, which is set at first, he also finds them by their first letter
// and enters them. The parent hears of all that (gui/toolkit_messages.h). A text between @[ and @]
// is a link.
//
// Several changes are best made between BeginUpdate and EndUpdate.
class GUITextBox : public GUIObject {
public:
    GUITextBox(int x, int y, int w, int h, const Colour& fill);

    Colour FillColour;                // of the ground, and behind selected lines
    TextureMap* Background = nullptr; // tiled over the ground
    bool WordWrap = false;            // what is too wide for the box takes several lines
    LineOrder CompareFunc = SimpleTextListSort;

    // The lines, which belong to the box. Wrapped ones come and go together, and only the first
    // stays when the box gets another width.
    const std::vector<TextLine*>& Lines() const { return lines_; }
    virtual TextLine* AddLineAtBottom(std::string_view text, intptr_t data = 0);
    TextLine* AddLineAfterHighlightedLine(std::string_view text);
    virtual void DeleteLine(TextLine* line);
    virtual void ClearText();
    virtual void Sort(); // and shows the first line
    TextLine* FindLineByUserData(intptr_t data) const;

    // What is selected: the lines that say so. The arrow keys move the current line, and with Shift
    // the anchor is the other end.
    GUIRef<TextLine> AnchorLine, CurrentLine;
    void SingleSelection(TextLine* line);
    void SelectBetween(const TextLine* a, const TextLine* b); // and no others
    void ResetAllSelections();

    // What is seen. The first line shown moves no further down than there are lines to fill the
    // box.
    TextLine* TopLine() const { return lines_.empty() ? nullptr : lines_[top_]; }
    void SetTopLine(const TextLine* line);
    void MakeLineVisible(const TextLine* line);
    void ScrollToTop();
    void ScrollToBottom(); // but not while the player scrolls
    bool IsScrolledToBottom() const { return at_bottom_; }

    void Draw(int x, int y) override;
    void LayoutChildren() override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    void DoMouseMovement(int x, int y, unsigned modifiers) override;
    bool HandleKey(unsigned key, unsigned modifiers) override;

    int LineHeightPixels() const override;
    void CheckNeedScrollBars() override;
    void RecalcHorizontalElements(); // when texts have been changed
    float GetScrollYSpeed() const override { return 1; }
    float GetScrollXSpeed() const override { return 8; }
    int TotalVerticalElements() const override { return int(lines_.size()); }
    int NDisplayedVerticalElements() const override;
    int FirstDisplayedVerticalElement() const override { return top_; }
    int TotalHorizontalElements() const override { return widest_; }
    int NDisplayedHorizontalElements() const override;
    int FirstDisplayedHorizontalElement() const override { return scrolled_; }

protected:
    ~GUITextBox() override = default;
    void Leaving() override;
    bool HandleMessage(const GUIMessage& message) override;
    void FinishUpdate() override;

    // What a subclass shows otherwise. The place is the upper left corner of the box or of the
    // line, on the screen.
    virtual void DrawContent(int x, int y);
    virtual void DrawLine(const TextLine& line, int x, int y);
    virtual int LineWidth(const TextLine& line) const;
    static constexpr int TextMargin = 3; // at both sides

    TextLine* LineAt(int x, int y) const; // or null

    // Puts the same lines into another order.
    void Reorder(std::vector<TextLine*> lines);

private:
    int IndexOf(const TextLine* line) const;
    TextLine* InsertText(int at, std::string_view text, intptr_t data);
    std::vector<TextLine*> Wrap(TextLine* first) const;
    void WrapAnew();
    struct Range {
        int First, End;
    };
    Range WholeText(const TextLine* line) const;

    int LastTop() const;
    void SetTop(int line);
    void FollowAgain();
    void ShowBar(GUIRef<GUIScrollBar>& bar, bool needed, bool vertical);

    void Press(int x, int y, unsigned modifiers);
    TextLine* DoubleClickedLine(int x, int y) const;
    bool FollowLink(TextLine* line, int x, int y);
    void FindAnchor();
    void MoveSelection(int step, bool extend);
    void TurnPage(int direction);
    void Enter();
    bool PassKeyOn(unsigned key);
    void FindByLetter(char letter);
    void TellOfKey();

    std::vector<TextLine*> lines_;
    int top_ = 0;           // the first line shown
    int scrolled_ = 0;      // pixels that are hidden at the left
    int widest_ = 0;        // line, in pixels
    int wrapped_width_ = 0; // the box's width when all lines were wrapped
    GUIRef<GUIScrollBar> vertical_bar_, horizontal_bar_; // null while not needed

    bool at_bottom_ = true; // when the view was last brought up to date

    // Not while the player scrolls or drags: new lines then leave the view as it is.
    bool follow_updates_ = true;

    bool bar_was_pressed_ = false;  // by the last press
    GUIRef<TextLine> pressed_line_; // while the mouse is held
    GUIRef<TextLine> found_line_;   // by its letter
};

// The place in a line of text behind the character at x, or npos beside the text.
size_t FindHitCPtr(std::string_view text, int x, Font2& font);
