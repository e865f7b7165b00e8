#include "gui/string_gadget.h"

#include "gui/default_fonts.h"
#include "gui/event_routing.h"
#include "gui/focus.h"
#include "gui/painting.h"
#include "gui/toolkit_messages.h"
#include "platform/os_desktop.h"

#include <algorithm>
#include <cctype>

namespace {

constexpr int text_top = 3, margin_right = 1;

// Keys that give a character.
constexpr unsigned ctrl_c = 3, ctrl_q = 17, ctrl_v = 22, ctrl_x = 24, backspace = '\b',
                   enter = '\n';

// Which letter of the pictures a key stands for after Ctrl+Q.
constexpr std::string_view symbol_keys = "0123456789bgruwxstfalyzeivc";
constexpr std::string_view symbols = "0123456789BGRUWXsTfagyztwvc";

bool IsTypable(char character)
{
    const auto code = uint8_t(character);
    return (code >= ' ' && code < 127 && code != '{' && code != '}') || code >= 160;
}

int XOf(const std::vector<CaretPlace>& places, size_t at)
{
    return std::ranges::lower_bound(places, at, {}, &CaretPlace::At)->X;
}

bool StartsWithSymbol(std::string_view text)
{
    return text.size() >= 3 && text[0] == '{' && symbols.find(text[1]) != symbols.npos &&
           text[2] == '}';
}

} // namespace

GUIStringGadget::GUIStringGadget(int x, int y, int w, int h) : GUIObject(x, y, w, h)
{
    Font = DefaultStringInputFont;
}

void GUIStringGadget::Set(std::string_view text)
{
    text_ = FitText(text, LongestText + 1).Text;
    SetEnd();
}

void GUIStringGadget::SelectAll()
{
    anchor_ = 0;
    MoveCaret(text_.size(), true);
}

void GUIStringGadget::SetEnd()
{
    MoveCaret(text_.size());
}

void GUIStringGadget::Draw(int x, int y)
{
    x += X;
    y += Y;
    const int right = x + Width - 1, bottom = y + Height - 1;
    const NarrowClip clip(x, y, right, bottom);
    DrawWell(x, y, right, bottom, FillColour, std::min(Width, Height) / 4);
    const auto DrawEdge = [&](int lighter, int x1, int y1) {
        const auto Light = [&](int channel) { return std::min(channel + lighter, 255); };
        CurGfxDevice->ClearRegion(
            Light(FillColour.Red), Light(FillColour.Green), Light(FillColour.Blue), x1, y1, right,
            bottom);
    };
    DrawEdge(100, x + 2, bottom);
    DrawEdge(60, right, y + 1);

    const std::vector<CaretPlace> places = CaretPlaces();
    ScrollToCaret(places);
    Font2& font = TextFont();
    x += TextLeft;
    y += text_top;
    {
        const NarrowClip text_clip(x, y, right, bottom);
        font.Print(x - scrolled_, y, "@K" + (IsPassword ? std::string(text_.size(), '*') : text_));
        const auto [from, to] = std::minmax({XOf(places, anchor_), XOf(places, caret_)});
        CurGfxDevice->DarkenRect25Percent(
            x + from - scrolled_, y + 2, to - from, font.LineHeight - 2);
    }
    if (KeyOwner == this && caret_shown_)
        font.Print(x + XOf(places, caret_) - scrolled_, y, "@c");
}

std::vector<CaretPlace> GUIStringGadget::CaretPlaces() const
{
    std::vector<CaretPlace> places = TextFont().CaretPlaces(text_);
    if (IsPassword) {
        const int star = TextFont().TextWidth("*");
        for (CaretPlace& place : places)
            place.X = int(place.At) * star;
    }
    return places;
}

// Scrolls no farther than it takes to show the caret, and leaves no room unused.
void GUIStringGadget::ScrollToCaret(const std::vector<CaretPlace>& places)
{
    if (Flags & FlagDisplayOnly) {
        scrolled_ = 0;
        return;
    }
    const int room = std::max(0, Width - TextLeft - margin_right);
    const int caret = XOf(places, caret_), end = places.back().X;
    const int scrolled = std::clamp(std::min(scrolled_, end - room), caret - room, caret);
    // The first character that shows is a whole one.
    scrolled_ = std::ranges::lower_bound(places, scrolled, {}, &CaretPlace::X)->X;
}

void GUIStringGadget::MoveCaret(size_t place, bool selecting)
{
    caret_ = place;
    if (!selecting)
        anchor_ = place;
    caret_shown_ = true;
    RedrawRegion();
}

void GUIStringGadget::HandleTimerTick()
{
    if (KeyOwner != this)
        return;
    caret_shown_ = !caret_shown_;
    RedrawRegion();
}

void GUIStringGadget::DoButtonEvent(ButtonEventType type, int x, int y, unsigned)
{
    if (Flags & FlagDisplayOnly)
        return;
    switch (type) {
    case ButtonEventType::LeftPress:
        MouseOwner = this;
        ClaimKeyboard(this);
        MoveCaret(PlaceAtPointer(x));
        break;
    case ButtonEventType::LeftRelease:
        if (MouseOwner == this)
            MouseOwner = nullptr;
        break;
    case ButtonEventType::LeftDoubleClick:
        SelectAll();
        break;
    case ButtonEventType::RightPress:
        Send(Parent, {.Code = MessageFieldRightClicked, .P1 = x, .P2 = y});
        break;
    case ButtonEventType::RightRelease:
        break;
    }
}

void GUIStringGadget::DoMouseMovement(int x, int, unsigned)
{
    if (MouseOwner == this && !(Flags & FlagNotMovable))
        MoveCaret(PlaceAtPointer(x), true);
}

// The first place to the right of the pointer.
size_t GUIStringGadget::PlaceAtPointer(int x) const
{
    const std::vector<CaretPlace> places = CaretPlaces();
    const auto place =
        std::ranges::upper_bound(places, x - TextLeft + scrolled_, {}, &CaretPlace::X);
    return place == places.end() ? text_.size() : place->At;
}

size_t GUIStringGadget::PlaceBeforeCaret() const
{
    const std::vector<CaretPlace> places = CaretPlaces();
    const auto place = std::ranges::lower_bound(places, caret_, {}, &CaretPlace::At);
    return place == places.begin() ? 0 : std::prev(place)->At;
}

size_t GUIStringGadget::PlaceBehindCaret() const
{
    const std::vector<CaretPlace> places = CaretPlaces();
    const auto place = std::ranges::upper_bound(places, caret_, {}, &CaretPlace::At);
    return place == places.end() ? text_.size() : place->At;
}

bool GUIStringGadget::HandleKey(unsigned key, unsigned modifiers)
{
    if (KeyOwner != this || Flags & FlagDisplayOnly)
        return false;
    if (modifiers & GUIKey) {
        HandleSpecialKey(key, modifiers & GUIKeyShift);
        return false;
    }
    typed_ = true;
    switch (key) {
    case ctrl_c:
        Copy();
        return false;
    case ctrl_v:
        Paste();
        return false;
    case ctrl_x:
        Copy();
        DeleteSelection();
        return false;
    case ctrl_q:
        symbol_follows_ = !symbol_follows_ && !DigitsOnly;
        return false;
    case backspace:
        if (anchor_ != caret_ || !std::exchange(symbol_follows_, false))
            DeleteSelectionOr(PlaceBeforeCaret());
        return true;
    case enter:
        Enter();
        return true;
    default:
        return Type(char(key));
    }
}

void GUIStringGadget::HandleSpecialKey(unsigned key, bool shift)
{
    switch (key) {
    case GUIKeyEscape:
        Clear();
        break;
    case GUIKeyHome:
    case GUIKeyHome + GUIKeyShift:
        MoveCaret(0, shift);
        break;
    case GUIKeyEnd:
    case GUIKeyEnd + GUIKeyShift:
        MoveCaret(text_.size(), shift);
        break;
    case GUIKeyLeft:
    case GUIKeyLeft + GUIKeyShift:
        MoveCaret(PlaceBeforeCaret(), shift);
        break;
    case GUIKeyRight:
    case GUIKeyRight + GUIKeyShift:
        MoveCaret(PlaceBehindCaret(), shift);
        break;
    case GUIKeyUp:
        typed_ = false;
        Recall(-1);
        break;
    case GUIKeyDown:
        if (std::exchange(typed_, false) || history_.empty())
            Clear();
        else
            Recall(1);
        break;
    case GUIKeyDelete:
        DeleteSelectionOr(PlaceBehindCaret());
        break;
    case GUIKeyDelete + GUIKeyCtrl:
        Copy();
        DeleteSelection();
        break;
    case GUIKeyInsert + GUIKeyCtrl:
        Copy();
        break;
    case GUIKeyInsert + GUIKeyShift:
        Paste();
        break;
    }
}

// What a character gives when it is typed. True when no other object shall have it, too: lists find
// their lines by plain letters.
bool GUIStringGadget::Type(char character)
{
    std::string typed;
    if (std::exchange(symbol_follows_, false)) {
        const size_t symbol = symbol_keys.find(char(std::tolower(uint8_t(character))));
        if (symbol != symbol_keys.npos)
            typed = {'{', symbols[symbol], '}'};
    } else if (character == '@') {
        typed = "@@";
    } else if (DigitsOnly ? character >= '0' && character <= '9' : IsTypable(character)) {
        typed = character;
    }
    if (typed.empty())
        return false;
    DeleteSelection();
    return Insert(typed) && typed.size() > 1;
}

// False when there is no room for it.
bool GUIStringGadget::Insert(std::string_view typed)
{
    if (int(text_.size() + typed.size()) > std::min(SizeLimit - 1, LongestText))
        return false;
    text_.insert(caret_, typed);
    StateFlags |= StatePlayersField;
    MoveCaret(caret_ + typed.size());
    return true;
}

void GUIStringGadget::DeleteSelection()
{
    const auto [from, to] = std::minmax({anchor_, caret_});
    text_.erase(from, to - from);
    MoveCaret(from);
}

// Without a selection, what lies between the caret and another place.
void GUIStringGadget::DeleteSelectionOr(size_t place)
{
    if (anchor_ == caret_)
        anchor_ = place;
    DeleteSelection();
}

// Without a selection, the whole text.
void GUIStringGadget::Copy() const
{
    if (IsPassword)
        return;
    const auto [from, to] = std::minmax({anchor_, caret_});
    platform::SetClipboard(PlainText(from == to ? text_ : text_.substr(from, to - from)));
}

void GUIStringGadget::Paste()
{
    const std::string clipboard = platform::GetClipboard();
    if (clipboard.empty())
        return;
    DeleteSelection();
    for (std::string_view rest = clipboard; !rest.empty();) {
        const size_t size = StartsWithSymbol(rest) ? 3 : 1;
        if (rest[0] == '@')
            Insert("@@");
        else if (size == 3 || IsTypable(rest[0]))
            Insert(rest.substr(0, size));
        rest.remove_prefix(size);
    }
}

void GUIStringGadget::Enter()
{
    if (!IsPassword && !text_.empty()) {
        std::erase(history_, text_);
        history_.push_back(text_);
        recalled_ = int(history_.size()) - 1;
    }
    Send(Parent, {.Code = MessageEnter, .P3 = this});
    // Unless the parent has given it to another field, or destroyed this one.
    if (KeyOwner == this && GUIPassKeyboardOn())
        KeyOwner->SetEnd();
}

// Goes back or forward in the history; an empty field gets the newest text.
void GUIStringGadget::Recall(int step)
{
    MoveCaret(caret_);
    if (history_.empty())
        return;
    const int newest = int(history_.size()) - 1;
    recalled_ = text_.empty() ? newest : std::clamp(recalled_ + step, 0, newest);
    Set(history_[recalled_]);
    StateFlags |= StatePlayersField;
}
