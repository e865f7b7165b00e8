#include "gui/scroll_bar.h"

#include "base/ticks.h"
#include "gui/buttons.h"
#include "gui/default_textures.h"
#include "gui/drag_bars.h"
#include "gui/painting.h"
#include "gui/toolkit_messages.h"

#include <algorithm>

namespace {

constexpr int smallest_slider = 6;
constexpr Colour trough = {173, 162, 138};

} // namespace

GUIScrollBar::GUIScrollBar(int x, int y, int w, int h, ScrollBarType type, GUIObject* target)
    : GUIGroupWindow(x, y, w, h), Target(target), vertical_(type == ScrollBarType::Vertical)
{
    if (vertical_) {
        Back = NewArrowButton(DefaultUpArrowTexture, MessageScrollUp);
        Forward = NewArrowButton(DefaultDnArrowTexture, MessageScrollDown);
    } else {
        Back = NewArrowButton(DefaultLeftArrowTexture, MessageScrollLeft);
        Forward = NewArrowButton(DefaultRightArrowTexture, MessageScrollRight);
    }
    Slider = new GUIDraggableBackdropWindow(DefaultScrollSliderTexture, 0, 0);
    Slider->Flags |= FlagWholeDragHandle | FlagRaisedBevel;
    AddChild(Back);
    AddChild(Forward);
    AddChild(Slider);
    target->AddChild(this);
    BringToFront();
    GUIScrollBar::LayoutChildren();
}

GUIScrollBar::Span GUIScrollBar::Along(GUIObject* object) const
{
    return vertical_ ? Span{object->Y, object->Height} : Span{object->X, object->Width};
}

GUIScrollBar::Span GUIScrollBar::Across(GUIObject* object) const
{
    return vertical_ ? Span{object->X, object->Width} : Span{object->Y, object->Height};
}

int GUIScrollBar::Track()
{
    return Along(this).Size - Along(Back).Size - Along(Forward).Size;
}

void GUIScrollBar::Draw(int x, int y)
{
    DrawWell(
        x + X + LeftBorder, y + Y + TopBorder, x + X + Width - 1, y + Y + Height - 1, trough,
        std::min(Width, Height) / 4);
    DrawRecessedBox(2);
    GUIGroupWindow::Draw(x, y);
}

void GUIScrollBar::LayoutChildren()
{
    Across(Back).Size = Across(Forward).Size = Across(this).Size;
    Along(Forward).Place = Along(this).Size - Along(Forward).Size;
    // The slider stays within these.
    LeftBorder = vertical_ ? 1 : Back->Width;
    RightBorder = vertical_ ? 1 : Forward->Width;
    TopBorder = vertical_ ? Back->Height : 1;
    BottomBorder = vertical_ ? Forward->Height : 1;
    RethinkSliderPosAndSize();
    GUIGroupWindow::LayoutChildren();
}

// What the target says of itself, in elements.
struct GUIScrollBar::Content {
    int Total, Displayed, First;
    float Speed;

    // The first element when it is scrolled to its end.
    int Last() const { return std::max(0, Total - Displayed); }
};

GUIScrollBar::Content GUIScrollBar::AskTarget() const
{
    const GUIObject* const target = Target;
    if (!target)
        return {};
    if (vertical_)
        return {
            target->TotalVerticalElements(), target->NDisplayedVerticalElements(),
            target->FirstDisplayedVerticalElement(), target->GetScrollYSpeed()};
    return {
        target->TotalHorizontalElements(), target->NDisplayedHorizontalElements(),
        target->FirstDisplayedHorizontalElement(), target->GetScrollXSpeed()};
}

void GUIScrollBar::RethinkSliderPosAndSize()
{
    const Content content = AskTarget();
    const int track = Track(), last = content.Last();
    int size = vertical_ ? std::min(track, smallest_slider) : track;
    if (last > 0)
        size = std::max(int(int64_t(track) * content.Displayed / content.Total), smallest_slider);
    Along(Slider).Size = size;
    Across(Slider).Place = 1;
    Across(Slider).Size = Across(this).Size - 2;
    const double part = last > 0 ? std::clamp(content.First, 0, last) / double(last) : 0;
    SetSliderPos(Along(Back).Size + part * (track - size));
}

void GUIScrollBar::SetSliderPos(double pos)
{
    const double first = Along(Back).Size, last = first + Track() - Along(Slider).Size;
    slider_pos_ = std::max(first, std::min(pos, last));
    Along(Slider).Place = int(slider_pos_);
    RedrawRegion();
}

void GUIScrollBar::ScrollBasedUponSliderPos()
{
    const int last = AskTarget().Last(), room = Track() - Along(Slider).Size;
    if (last == 0)
        return;
    const double part = room > 0 ? (slider_pos_ - Along(Back).Size) / room : 0;
    constexpr double rounding = 1e-6; // the place of an element leads back to it
    ShowFrom(part * last + rounding);
}

void GUIScrollBar::ShowFrom(double element)
{
    Send(
        Target,
        {.Code = vertical_ ? MessageShowFromRow : MessageShowFromColumn, .P1 = int(element)});
}

void GUIScrollBar::Step(int direction)
{
    const Content content = AskTarget();
    if (direction > 0 && content.First == content.Last())
        return;
    ShowFrom(std::clamp<double>(content.First + direction * content.Speed, 0, content.Last()));
}

bool GUIScrollBar::HandleMessage(const GUIMessage& message)
{
    bool handled = true;
    if (message.Code == Back->Message) {
        Step(-1);
    } else if (message.Code == Forward->Message) {
        Step(1);
    } else if (message.Code == MessageWindowMoved) {
        SetSliderPos(Along(Slider).Place);
        ScrollBasedUponSliderPos();
    } else {
        handled = false;
    }
    if (handled)
        LayoutChildren();
    return Send(Parent, message) || handled;
}

// A press in the track turns a page.
void GUIScrollBar::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    const bool in_track =
        x >= LeftBorder && x < Width - RightBorder && y >= TopBorder && y < Height - BottomBorder;
    if (!IsAnyLeftPress(type) || !in_track || Slider->HitTest(x, y)) {
        GUIGroupWindow::DoButtonEvent(type, x, y, modifiers);
        return;
    }
    const int page = Along(Slider).Size;
    SetSliderPos(slider_pos_ + ((vertical_ ? y : x) < slider_pos_ ? -page : page));
    ScrollBasedUponSliderPos();
}

// An arrow that is held repeats its step after a second.
void GUIScrollBar::HandleTimerTick()
{
    const GUIButton* const held = Back->Flags & FlagPressed ? Back : Forward;
    if (!(held->Flags & FlagPressed) || Flags & FlagDisabled) {
        held_since_.reset();
        return;
    }
    if (!held_since_)
        held_since_ = GetTimerCount();
    if (GetTimerCount() - *held_since_ > uint32_t(Second))
        HandleMessage({.Code = held->Message});
}
