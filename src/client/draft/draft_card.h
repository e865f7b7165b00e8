#pragma once

#include "card_views/card_window.h"
#include "gfx/draw_target.h"

// A card of a draft room, wherever it lies. Under the pointer it shows itself in the room's large
// view, which is one too. Main thread only.
class DraftCardWindow : public CardWindow {
public:
    explicit DraftCardWindow(DraftCardWindow* large_view = nullptr);

    // An unknown card, or 0, shows its back.
    void ShowCard(int card_id);
    int CardID() const { return GetAttrValue(ATTR_CARD_ID, 0, CardAttributes); }

    // Nobody picks what he cannot have seen.
    bool HasBeenDrawn() const { return has_been_drawn_; }

    void Draw(int x, int y) override;
    void MouseIsOverYou(int x, int y) override;

protected:
    ~DraftCardWindow() override = default;
    CardWindow* MakeNewCardWindow() override;

private:
    const GUIRef<DraftCardWindow> large_view_;
    bool has_been_drawn_ = false;
};

// What the room's views share.

// On a dark plate, so that it can be read over any picture.
void PrintLabel(Font2& font, int x, int y, std::string_view text);

// The marks of turn, hold, time and reserves: two pixels thick, just inside a place on the screen.
constexpr int DraftFrameThickness = 2;
constexpr Colour DraftGreen = {30, 255, 30}, DraftGold = {255, 210, 57}, DraftRed = {255, 30, 30};
void DrawDraftFrame(const Area& place, const Colour& colour);
