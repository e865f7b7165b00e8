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

// What differs between the directions.
struct GUIScrollBar::Axis {
    int GUIObject::*Place, GUIObject::*Size, GUIObject::*BorderBefore, GUIObject::*BorderBehind;
    int (GUIObject::*Total)() const;
    int (GUIObject::*Displayed)() const;
    int (GUIObject::*First)() const;
    float (GUIObject::*Speed)() const;
    TextureMap *&BackArrow, *&ForwardArrow;
    int StepBack, StepForward, ShowFrom; // messages
};

const GUIScrollBar::Axis GUIScrollBar::horizontal = {
    &GUIObject::X,
    &GUIObject::Width,
    &GUIObject::LeftBorder,
    &GUIObject::RightBorder,
    &GUIObject::TotalHorizontalElements,
    &GUIObject::NDisplayedHorizontalElements,
    &GUIObject::FirstDisplayedHorizontalElement,
    &GUIObject::GetScrollXSpeed,
    DefaultLeftArrowTexture,
    DefaultRightArrowTexture,
    MessageScrollLeft,
    MessageScrollRight,
    MessageShowFromColumn,
};
const GUIScrollBar::Axis GUIScrollBar::vertical = {
    &GUIObject::Y,
    &GUIObject::Height,
    &GUIObject::TopBorder,
    &GUIObject::BottomBorder,
    &GUIObject::TotalVerticalElements,
    &GUIObject::NDisplayedVerticalElements,
    &GUIObject::FirstDisplayedVerticalElement,
    &GUIObject::GetScrollYSpeed,
    DefaultUpArrowTexture,
    DefaultDnArrowTexture,
    MessageScrollUp,
    MessageScrollDown,
    MessageShowFromRow,
};

// What the target says of itself, in elements.
struct GUIScrollBar::Content {
    int Total, Displayed, First;

    int Hidden() const { return Total - Displayed; }
};

GUIScrollBar::GUIScrollBar(int x, int y, int w, int h, ScrollBarType type, GUIObject* target)
    : GUIGroupWindow(x, y, w, h), Target(target),
      along_(type == ScrollBarType::Vertical ? vertical : horizontal),
      across_(type == ScrollBarType::Vertical ? horizontal : vertical)
{
    AddChild(Back = NewArrowButton(along_.BackArrow, along_.StepBack));
    AddChild(Forward = NewArrowButton(along_.ForwardArrow, along_.StepForward));
    AddChild(Slider = new GUIDraggableBackdropWindow(DefaultScrollSliderTexture, 0, 0));
    Slider->Flags |= FlagWholeDragHandle | FlagRaisedBevel;
    target->AddChild(this);
    BringToFront();
    GUIScrollBar::LayoutChildren();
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
    for (GUIButton* arrow : {Back, Forward})
        arrow->*across_.Size = this->*across_.Size;
    Forward->*along_.Place = this->*along_.Size - Forward->*along_.Size;
    this->*along_.BorderBefore = Back->*along_.Size;
    this->*along_.BorderBehind = Forward->*along_.Size;
    this->*across_.BorderBefore = this->*across_.BorderBehind = 1;
    RethinkSliderPosAndSize();
    GUIGroupWindow::LayoutChildren();
}

int GUIScrollBar::Track() const
{
    return this->*along_.Size - this->*along_.BorderBefore - this->*along_.BorderBehind;
}

GUIScrollBar::Content GUIScrollBar::AskTarget() const
{
    const GUIObject* const target = Target;
    if (!target)
        return {};
    return {(target->*along_.Total)(), (target->*along_.Displayed)(), (target->*along_.First)()};
}

void GUIScrollBar::RethinkSliderPosAndSize()
{
    const Content content = AskTarget();
    const int track = Track(), hidden = std::max(content.Hidden(), 1);
    int size = &along_ == &vertical ? std::min(track, smallest_slider) : track;
    if (content.Hidden() > 0)
        size = std::max(int(int64_t(track) * content.Displayed / content.Total), smallest_slider);
    Slider->*along_.Size = size;
    Slider->*across_.Place = this->*across_.BorderBefore;
    Slider->*across_.Size =
        this->*across_.Size - this->*across_.BorderBefore - this->*across_.BorderBehind;
    const double part = std::clamp(content.First, 0, hidden) / double(hidden);
    SetSliderPos(this->*along_.BorderBefore + part * (track - size));
}

void GUIScrollBar::SetSliderPos(double pos)
{
    const double first = this->*along_.BorderBefore, last = first + Track() - Slider->*along_.Size;
    slider_pos_ = std::max(first, std::min(pos, last));
    Slider->*along_.Place = int(slider_pos_);
    RedrawRegion();
}

void GUIScrollBar::ScrollBasedUponSliderPos()
{
    const int hidden = AskTarget().Hidden(), room = Track() - Slider->*along_.Size;
    if (hidden <= 0)
        return;
    const double part = room > 0 ? (slider_pos_ - this->*along_.BorderBefore) / room : 0;
    constexpr double rounding = 1e-6; // what leads to an element also leads back to it
    Send(Target, {.Code = along_.ShowFrom, .P1 = int(part * hidden + rounding)});
}

void GUIScrollBar::Step(int direction)
{
    const Content content = AskTarget();
    const int last = std::max(content.Hidden(), 0);
    if (!Target || (direction > 0 && content.First == last))
        return;
    const double first = content.First + direction * (Target->*along_.Speed)();
    Send(Target, {.Code = along_.ShowFrom, .P1 = int(std::clamp<double>(first, 0, last))});
}

bool GUIScrollBar::HandleMessage(const GUIMessage& message)
{
    const bool is_back = message.Code == along_.StepBack;
    const bool is_step = is_back || message.Code == along_.StepForward;
    const bool is_slider = message.Code == MessageWindowMoved;
    if (is_step) {
        Step(is_back ? -1 : 1);
    } else if (is_slider) {
        SetSliderPos(Slider->*along_.Place);
        ScrollBasedUponSliderPos();
    }
    if (is_step || is_slider)
        LayoutChildren();
    return Send(Parent, message) || is_step || is_slider;
}

// A press in the track turns a page.
void GUIScrollBar::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    const bool is_press =
        type == ButtonEventType::LeftPress || type == ButtonEventType::LeftDoubleClick;
    const bool in_track =
        x >= LeftBorder && x < Width - RightBorder && y >= TopBorder && y < Height - BottomBorder;
    if (!is_press || !in_track || Slider->HitTest(x, y)) {
        GUIGroupWindow::DoButtonEvent(type, x, y, modifiers);
        return;
    }
    const int place = &along_ == &vertical ? y : x;
    const int page = Slider->*along_.Size;
    SetSliderPos(slider_pos_ + (place < slider_pos_ ? -page : page));
    ScrollBasedUponSliderPos();
}

// An arrow that is held repeats its step after a second.
void GUIScrollBar::HandleTimerTick()
{
    const GUIButton* held = nullptr;
    for (const GUIButton* arrow : {Back, Forward})
        if (arrow->Flags & FlagPressed && !(Flags & FlagDisabled))
            held = arrow;
    if (!held) {
        held_since_.reset();
        return;
    }
    if (!held_since_)
        held_since_ = GetTimerCount();
    if (GetTimerCount() - *held_since_ > uint32_t(Second))
        HandleMessage({.Code = held->Message});
}
