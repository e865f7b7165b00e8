#include "base/text.h"
#include "gfx/font2.h"
#include "gui/event_routing.h"
#include "gui/text_box.h"
#include "gui/toolkit_messages.h"

#include <algorithm>

// What the player does with the lines of a text box.

namespace {

constexpr unsigned enter = '\n';

// The character that a line begins with for the eye, or 0.
char FirstLetter(std::string_view text)
{
    MarkupReader reader(text, MarkupReader::Characters);
    MarkupElement element = reader.Next();
    while (element.Type == MarkupElement::Code)
        element = reader.Next();
    return element.Text.empty() ? '\0' : element.Text[0];
}

// The text of the link that a place in a line belongs to, or nothing.
std::string LinkAt(std::string_view text, size_t place)
{
    size_t start = text.size();
    MarkupReader reader(text, MarkupReader::Characters);
    for (size_t at = 0;;) {
        const MarkupElement element = reader.Next();
        const size_t next = text.size() - reader.Rest().size();
        if (element.Type == MarkupElement::End)
            return {};
        if (element.Type == MarkupElement::Code && element.Character == '[')
            start = next;
        else if (element.Type == MarkupElement::Code && element.Character == ']') {
            if (place > start && place <= at)
                return std::string(text.substr(start, at - start));
            start = text.size();
        }
        at = next;
    }
}

char Folded(char letter)
{
    return letter >= 'A' && letter <= 'Z' ? char(letter + 'a' - 'A') : letter;
}

} // namespace

void GUITextBox::SelectBetween(const TextLine* a, const TextLine* b)
{
    const auto [first, last] = std::minmax({IndexOf(a), IndexOf(b)});
    for (int i = 0; i < int(lines_.size()); ++i)
        lines_[i]->Selected = i >= first && i <= last;
    RedrawRegion();
}

void GUITextBox::ResetAllSelections()
{
    for (TextLine* line : lines_)
        line->Selected = false;
    AnchorLine = CurrentLine = nullptr;
    RedrawRegion();
}

void GUITextBox::SingleSelection(TextLine* line)
{
    ResetAllSelections();
    const auto [first, end] = WholeText(line);
    SelectBetween(lines_[first], lines_[end - 1]);
    if (!WordWrap)
        AnchorLine = line;
}

TextLine* GUITextBox::LineAt(int x, int y) const
{
    const int top = TopExclusion();
    if (x < LeftBorder || x >= Width - RightBorder || y < top || y >= Height - BottomBorder)
        return nullptr;
    const size_t at = top_ + (y - top) / LineHeightPixels();
    return at < lines_.size() ? lines_[at] : nullptr;
}

void GUITextBox::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    if (Flags & FlagDisabled)
        return;
    const bool on_bar = x >= Width - RightBorder || y >= Height - BottomBorder;
    switch (type) {
    case ButtonEventType::LeftPress:
        KeyOwner = this;
        bar_was_pressed_ = on_bar;
        if (!on_bar)
            Press(x, y, modifiers);
        break;
    case ButtonEventType::LeftRelease:
        if (MouseOwner)
            Send(
                this,
                {.Code = MessagePointerReleasedInBox, .P1 = x, .P2 = y, .P4 = MouseOwner.Get()});
        if (MouseOwner == this)
            MouseOwner = nullptr;
        break;
    case ButtonEventType::RightPress:
        if (TextLine* const line = LineAt(x, y)) {
            if (!line->Selected)
                SingleSelection(line);
            Send(
                Parent,
                {.Code = MessageLineRightPressed, .P1 = x, .P2 = y, .P3 = this, .P4 = line});
        }
        break;
    case ButtonEventType::LeftDoubleClick:
        if (TextLine* const line = DoubleClickedLine(x, y))
            FollowLink(line, x, y);
        break;
    case ButtonEventType::RightRelease:
        break;
    }
    GUIObject::DoButtonEvent(type, x, y, modifiers);
}

void GUITextBox::Press(int x, int y, unsigned modifiers)
{
    TextLine* const line = LineAt(x, y);
    if (StateFlags & StateLinksAtPress && line && FollowLink(line, x, y))
        return;
    MouseOwner = this;
    pressed_line_ = line;
    if (!line) {
        ResetAllSelections();
        Send(Parent, {.Code = MessageNoLinePressed, .P3 = this});
        return;
    }
    const bool shift = modifiers & MouseShift;
    if (shift && AnchorLine) {
        SelectBetween(AnchorLine, line);
    } else if (shift || !(Flags & FlagKeepSelection)) {
        SingleSelection(line);
        // One that is cut off comes into view.
        if (IndexOf(line) == top_ + NDisplayedVerticalElements())
            SetTop(top_ + 1);
    }
    Send(Parent, {.Code = MessageLinePressed, .P1 = line->Data, .P3 = this, .P4 = line});
}

// The line that the first press has selected, wherever that lies by now. Null when that press was
// elsewhere: it would have given this box the keyboard.
TextLine* GUITextBox::DoubleClickedLine(int x, int y) const
{
    if (KeyOwner != this || bar_was_pressed_)
        return nullptr;
    if (StateFlags & StateLinksAtPress) // a link selects none
        return LineAt(x, y);
    const auto line = std::ranges::find(lines_, true, &TextLine::Selected);
    return line == lines_.end() ? nullptr : *line;
}

void GUITextBox::DoMouseMovement(int x, int y, unsigned modifiers)
{
    if (Flags & FlagDisabled || MouseOwner != this)
        return;
    if (!(modifiers & MouseShift)) {
        if (TextLine* const line = pressed_line_)
            Send(
                this, {.Code = MessagePointerMovedInBox,
                       .P1 = x + AbsoluteX(),
                       .P2 = y + AbsoluteY(),
                       .P3 = line,
                       .P4 = this});
    } else if (TextLine* const line = LineAt(x, y)) {
        if (!AnchorLine)
            AnchorLine = line;
        SelectBetween(AnchorLine, line);
    }
}

size_t FindHitCPtr(std::string_view text, int x, Font2& font)
{
    bool wide = false;
    const std::vector<CaretPlace> places =
        font.CaretPlaces(text.substr(0, StrChr(text, '\n', wide)));
    const auto hit = std::ranges::lower_bound(places, x, {}, &CaretPlace::X);
    return hit == places.end() ? std::string_view::npos : hit->At;
}

// Tells the parent of the link at a place in a line, or else of a double click on the line. True
// when there was a link.
bool GUITextBox::FollowLink(TextLine* line, int x, int y)
{
    const size_t place = FindHitCPtr(line->Text, x - TextMargin + scrolled_, TextFont());
    std::string link = LinkAt(line->Text, place);
    if (!link.empty()) {
        Send(Parent, {.Code = MessageLinkClicked, .P3 = &link});
        return true;
    }
    Send(Parent, {.Code = MessageLineDoubleClicked, .P1 = x, .P2 = y, .P3 = this, .P4 = line});
    return false;
}

bool GUITextBox::HandleKey(unsigned key, unsigned modifiers)
{
    switch (key) {
    case GUIKeyUp:
    case GUIKeyUp + GUIKeyShift:
        MoveSelection(-1, modifiers & GUIKeyShift);
        return true;
    case GUIKeyDown:
    case GUIKeyDown + GUIKeyShift:
        MoveSelection(1, modifiers & GUIKeyShift);
        return true;
    case GUIKeyPageUp:
        TurnPage(-1);
        return false;
    case GUIKeyPageDown:
        TurnPage(1);
        return false;
    }
    if (Flags & FlagDisplayOnly)
        return !(modifiers & GUIKey) && PassKeyOn(key);
    if (modifiers & GUIKey || key >= 0x80)
        return false;
    if (key == enter) {
        Enter();
        return false;
    }
    FindByLetter(char(key));
    return true;
}

// What is typed while only lines can be chosen is meant for the field that belongs to them.
bool GUITextBox::PassKeyOn(unsigned key)
{
    if (KeyOwner != this || !GUIPassKeyboardOn())
        return false;
    KeyOwner->HandleKey(key, 0);
    return true; // or the field would get it twice
}

// Without an anchor the first selected line becomes it, or else the first line.
void GUITextBox::FindAnchor()
{
    if (AnchorLine || lines_.empty())
        return;
    const auto selected = std::ranges::find(lines_, true, &TextLine::Selected);
    AnchorLine = CurrentLine = selected == lines_.end() ? lines_.front() : *selected;
    SelectBetween(AnchorLine, AnchorLine);
}

void GUITextBox::MoveSelection(int step, bool extend)
{
    FindAnchor();
    if (!CurrentLine)
        CurrentLine = AnchorLine;
    const int at = IndexOf(CurrentLine) + step;
    if (at >= 0 && at < int(lines_.size())) {
        CurrentLine = lines_[at];
        if (!extend)
            AnchorLine = CurrentLine;
        SelectBetween(AnchorLine, CurrentLine);
        if (at == top_ + NDisplayedVerticalElements())
            SetTop(top_ + 1);
        MakeLineVisible(CurrentLine);
    }
    TellOfKey();
}

// The line that is selected is the first one shown or, downwards, the last one.
void GUITextBox::TurnPage(int direction)
{
    if (KeyOwner != this || lines_.empty())
        return;
    const int page = std::max(0, NDisplayedVerticalElements() - 1);
    SetTop(top_ + direction * page);
    ResetAllSelections();
    CurrentLine = lines_[top_];
    const int selected = direction > 0 ? top_ + page : top_;
    lines_[std::min(selected, int(lines_.size()) - 1)]->Selected = true;
    TellOfKey();
}

void GUITextBox::TellOfKey()
{
    if (TextLine* const line = CurrentLine)
        Send(
            Parent, {.Code = MessageLineSelectedByKey,
                     .P1 = line->Data,
                     .P2 = line->Data2,
                     .P3 = line,
                     .P4 = AnchorLine.Get()});
}

void GUITextBox::Enter()
{
    FindAnchor();
    if (!CurrentLine)
        CurrentLine = AnchorLine;
    if (TextLine* const line = CurrentLine)
        Send(
            Parent, {.Code = MessageLineEntered,
                     .P1 = line->Data,
                     .P2 = line->Data2,
                     .P3 = Parent,
                     .P4 = line});
}

// Goes on from the line that was found last, and from the end to the start.
void GUITextBox::FindByLetter(char letter)
{
    StateFlags |= StatePlayersField;
    const int count = int(lines_.size()), start = found_line_ ? IndexOf(found_line_) + 1 : 0;
    for (int i = start; i < start + count; ++i) {
        TextLine* const line = lines_[i % count];
        if (Folded(FirstLetter(line->Text)) != Folded(letter))
            continue;
        found_line_ = line;
        SingleSelection(line);
        MakeLineVisible(line);
        return;
    }
}
