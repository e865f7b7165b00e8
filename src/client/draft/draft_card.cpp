#include "client/draft/draft_card.h"

#include "cards/card_database.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"

DraftCardWindow::DraftCardWindow(DraftCardWindow* large_view) : large_view_(large_view) {}

void DraftCardWindow::ShowCard(int card_id)
{
    if (card_id == CardID())
        return;
    CardAttributes.clear();
    SetCardAttributes(FindCardByTextureNumber(card_id));
    RedrawRegion();
}

void DraftCardWindow::Draw(int x, int y)
{
    has_been_drawn_ = true;
    CardWindow::Draw(x, y);
}

void DraftCardWindow::MouseIsOverYou(int, int)
{
    if (large_view_ && !CardAttributes.empty())
        large_view_->ShowCard(CardID());
}

// A split card is pointed at and picked as a whole.
CardWindow* DraftCardWindow::MakeNewCardWindow()
{
    auto* const half = new CardWindow;
    half->Flags |= FlagMouseTransparent;
    return half;
}

void PrintLabel(Font2& font, int x, int y, std::string_view text)
{
    constexpr int margin = 3;
    const TextExtent size = font.TextSize(text);
    for (const int rim : {1, 0, 0})
        CurGfxDevice->DarkenRect(
            x - margin - rim, y - rim, size.Width + 2 * (margin + rim), size.Height + 2 * rim);
    font.Print(x, y, text);
}

void DrawDraftFrame(const Area& place, const Colour& colour)
{
    const auto Band = [&](int x, int y, int width, int height) {
        CurGfxDevice->ClearRegion(
            colour.Red, colour.Green, colour.Blue, x, y, x + width - 1, y + height - 1);
    };
    constexpr int thickness = DraftFrameThickness;
    Band(place.X, place.Y, place.Width, thickness);
    Band(place.X, place.Y + place.Height - thickness, place.Width, thickness);
    Band(place.X, place.Y, thickness, place.Height);
    Band(place.X + place.Width - thickness, place.Y, thickness, place.Height);
}
