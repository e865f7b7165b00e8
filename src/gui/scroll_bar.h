#pragma once

#include "gui/backdrop_window.h"

#include <cstdint>
#include <optional>

class GUIButton;
class GUIDraggableBackdropWindow;

enum class ScrollBarType { Horizontal = 0, Vertical = 1 };

// Scrolls another object, its target, by arrows, by a slider and by presses beside the slider, each
// of which turns a page. A bar puts itself in front of the target's other children.
//
// The target counts its content in elements, such as lines or pixels, and tells how many there are,
// how many it shows and which is the first (TotalVerticalElements and so on). With
// MessageShowFromRow or MessageShowFromColumn the bar asks it to show others. Whatever else the bar
// hears, the arrows' messages and the slider's, it passes on to its parent.
class GUIScrollBar : public GUIGroupWindow {
public:
    GUIScrollBar(int x, int y, int w, int h, ScrollBarType type, GUIObject* target);

    GUIRef<GUIObject> Target; // may become another object than the parent
    GUIButton *Back, *Forward;
    GUIDraggableBackdropWindow* Slider;

    // Call it when the target's content has changed or has moved.
    void RethinkSliderPosAndSize();

    // Where the slider stands in the bar, and scrolling the target to what that stands for.
    double SliderPos() const { return slider_pos_; }
    void SetSliderPos(double pos);
    void ScrollBasedUponSliderPos();

    void Draw(int x, int y) override;
    void LayoutChildren() override;
    void HandleTimerTick() override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;

protected:
    ~GUIScrollBar() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    struct Content;
    Content AskTarget() const;
    void ShowFrom(double element);
    void Step(int direction);

    // The place and size of the bar or something in it, in the direction in which it scrolls, and
    // in the other.
    struct Span {
        int &Place, &Size;
    };
    Span Along(GUIObject* object) const;
    Span Across(GUIObject* object) const;
    int Track(); // the room between the arrows

    const bool vertical_;
    double slider_pos_ = 0; // finer than the slider's own place, so that each element has one
    std::optional<uint32_t> held_since_; // when an arrow was first seen to be held
};
