#pragma once

#include "client/purchase/prize_offer.h"
#include "gui/backdrop_window.h"

class CardWindow;
class GUINumberGadget;

// The row of a prize: how many cards the player takes, their picture, name and price. It writes his
// choice into the prize, which must outlive it, and sends its parent MessageNumberChanged.
class PrizeOptionWindow : public GUIBackdropWindow {
public:
    explicit PrizeOptionWindow(Prize& prize);

    GUINumberGadget* const Quantity; // counts cards, not lots

    void ShowChoice(uint32_t points_left);

    void DrawChildren(int x, int y) override;
    void LayoutChildren() override;

protected:
    ~PrizeOptionWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    Prize& prize_;
    CardWindow* const card_;
};

// The rows of an offer, which must outlive it. It scrolls by pixels, with a bar of its parent's,
// and passes on what the rows send.
class PrizeRedemptionWindow : public GUIBackdropWindow {
public:
    explicit PrizeRedemptionWindow(PrizeOffer& offer);

    void ShowChoice(uint32_t points_left);

    void Draw(int x, int y) override;
    void LayoutChildren() override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;

    int TotalVerticalElements() const override;
    int NDisplayedVerticalElements() const override { return Height; }
    int FirstDisplayedVerticalElement() const override { return ScrollY; }

protected:
    ~PrizeRedemptionWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    void ScrollTo(int top);

    std::vector<PrizeOptionWindow*> rows_;
};
