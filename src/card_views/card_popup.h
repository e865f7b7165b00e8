#pragma once

#include "gfx/draw_target.h"
#include "gui/framed_window.h"

#include <optional>
#include <vector>

class CardWindow;
class GUIScrollBar;

enum class PopupSort { AsAdded = 0, Name = 1, Colour = 2, Cost = 3, Rarity = 4 };

// A window that shows some cards, as large as they all fit: those of an opened pack, the picks of a
// draft, a revealed card. A right click offers to sort them. Main thread only.
class CardPopupWindow : public GUIFramedWindow {
public:
    // The large view, if there is one, gets the card under the pointer.
    CardPopupWindow(int x, int y, int w, int h, std::string_view title, CardWindow* large_view);

    bool HidesWhenClosed = false; // it is disabled instead of destroyed

    // Copies of one card share a picture. An unknown card shows its back.
    void AddCard(int card_id);
    void DeleteCards();
    int NCards() const; // copies

    // Cards that are added later take their place in this order.
    void Sort(PopupSort kind);

    // Lets it grow from a rectangle of its parent, which it must have, to its own place.
    void GrowFrom(const Area& start);

    void LayoutChildren() override;
    void Animate() override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    int TotalVerticalElements() const override { return content_height_; }
    int NDisplayedVerticalElements() const override;
    int FirstDisplayedVerticalElement() const override { return scrolled_; }
    float GetScrollYSpeed() const override;

protected:
    ~CardPopupWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    class PopUpCard;

    struct Growth {
        Area From, To;
        uint32_t Start; // timer count
    };

    void ArrangeCards();
    void MoveTo(const Area& place);

    const GUIRef<CardWindow> large_view_;
    GUIObject* const table_; // the cards' parent
    GUIScrollBar* const scroll_bar_;

    std::vector<PopUpCard*> cards_; // as they are shown
    PopupSort sort_kind_ = PopupSort::AsAdded;
    int content_height_ = 0, scrolled_ = 0;
    std::optional<Growth> growth_;
};
