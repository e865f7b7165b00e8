#pragma once

#include "client/purchase/prize_offer.h"
#include "gui/framed_window.h"

class GUIScrollBar;
class PrizeRedemptionWindow;

// Where the player turns prize points into cards. He can minimise it; it ends with his last point.
class PrizeRedemptionContainer : public GUIFramedWindow {
public:
    explicit PrizeRedemptionContainer(PrizeOffer offer);

    void LayoutChildren() override;

protected:
    ~PrizeRedemptionContainer() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    void RecalculateRedemptionState();
    void LayOutScrollBar();
    void Accept();

    PrizeOffer offer_;
    PrizeRedemptionWindow* const list_;
    GUIRef<GUIScrollBar> scroll_bar_; // while the rows don't fit
    GUIButton *const accept_, *const help_;
};
