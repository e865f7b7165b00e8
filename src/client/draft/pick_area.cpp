#include "client/draft/pick_area.h"

#include "client/draft/draft_layout.h"
#include "client/draft/draft_window.h"
#include "gui/event_routing.h"
#include "gui/painting.h"

#include <algorithm>
#include <utility>

namespace {

constexpr Colour reserve_colours[DraftState::MostReserves] = {DraftGreen, DraftGold, DraftRed};

// Its right and lower band lie just outside.
void DrawFrameOf(const GUIObject& window, const Colour& colour)
{
    DrawDraftFrame(
        {window.AbsoluteX(), window.AbsoluteY(), window.Width + DraftFrameThickness,
         window.Height + DraftFrameThickness},
        colour);
}

} // namespace

CardSelectionWindow::CardSelectionWindow(const DraftState& state, DraftCardWindow* large_view)
    : GUIBackdropWindow(CurGfxDevice->LoadTexture("deckedit/tabltile.tga"), 0, 0), state_(state),
      large_view_(large_view)
{
}

void CardSelectionWindow::FollowState()
{
    if (shown_ != state_.Offer) {
        const auto is_new = [this](const DraftCard& card) {
            return card.IsThere() && !std::ranges::count(shown_, card);
        };
        if (std::ranges::any_of(state_.Offer, is_new))
            PassClicksOver();
        shown_ = state_.Offer;
        for (DraftCardWindow* card : std::exchange(cards_, {}))
            Destroy(card);
        for (const DraftCard& offered : shown_) {
            DraftCardWindow* const card = cards_.emplace_back(new DraftCardWindow(large_view_));
            card->ShowCard(offered.CardID);
            if (!offered.IsThere())
                card->Disable();
            AddChild(card);
        }
        LayoutChildren();
    }
    for (DraftCardWindow* card : cards_)
        card->CardFlags = state_.Rochester && state_.MayPick() ? uint32_t(CWF_GREEN_FRAME) : 0;
    RedrawWithFrame();
}

void CardSelectionWindow::PassClicksOver()
{
    takes_clicks_from_ = platform::MonotonicTime() + platform::seconds(1);
}

void CardSelectionWindow::RedrawWithFrame()
{
    RedrawRegion(0, 0, Width + DraftFrameThickness - 1, Height + DraftFrameThickness - 1);
}

Area CardSelectionWindow::PlaceInRoom(int place) const
{
    const Area inside = PlaceInPickArea(place, Width, Height);
    return {X + inside.X, Y + inside.Y, inside.Width, inside.Height};
}

void CardSelectionWindow::LayoutChildren()
{
    for (int place = 0; DraftCardWindow * card : cards_)
        card->PlaceAt(PlaceInPickArea(place++, Width, Height));
    GUIBackdropWindow::LayoutChildren();
}

const Colour* CardSelectionWindow::FrameColour() const
{
    if (state_.Blink)
        return &DraftRed;
    if (!state_.Rochester)
        return nullptr;
    if (state_.OnHold)
        return &DraftGold;
    return state_.MyTurn ? &DraftGreen : nullptr;
}

void CardSelectionWindow::Draw(int x, int y)
{
    if (Height == 0)
        return;
    GUIBackdropWindow::Draw(x, y);
    if (const Colour* const colour = FrameColour())
        DrawFrameOf(*this, *colour);
    for (size_t rank = 0; rank < state_.Reserves.size(); ++rank) {
        const auto card =
            std::ranges::find(shown_, state_.Reserves[rank].Serial, &DraftCard::Serial);
        if (card != shown_.end() && card->IsThere())
            DrawFrameOf(*cards_[card - shown_.begin()], reserve_colours[rank]);
    }
}

void CardSelectionWindow::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    if (type != ButtonEventType::LeftPress || platform::MonotonicTime() < takes_clicks_from_)
        return;
    const auto card =
        std::ranges::find_if(cards_, [=](const GUIObject* each) { return each->HitTest(x, y); });
    if (card == cards_.end())
        Send(Parent, {DraftWindow::MessageDraftTableClicked});
    else if ((*card)->HasBeenDrawn())
        Send(
            Parent,
            {DraftWindow::MessageDraftCardClicked, card - cards_.begin(), modifiers & MouseCtrl});
}
