#include "client/purchase/prize_list.h"

#include "card_views/card_window.h"
#include "cards/card_database.h"
#include "gfx/font2.h"
#include "gui/default_fonts.h"
#include "gui/number_gadget.h"
#include "gui/painting.h"
#include "gui/toolkit_messages.h"

#include <algorithm>

namespace {

constexpr int row_height = 100, card_height = 80, card_width = 60;
constexpr int name_width = 160, gap = 4;
constexpr int most_cards = 10'000; // of one prize

TextureMap* Ground()
{
    return CurGfxDevice->LoadTexture("backgrnd/menupurp.tga");
}

} // namespace

PrizeOptionWindow::PrizeOptionWindow(Prize& prize)
    : GUIBackdropWindow(Ground(), 0, 0), Quantity(new GUINumberGadget(10, 0, 0, 0, 0)),
      prize_(prize),
      card_(new CardWindow(0, 0, card_width, card_height, FindCardByTextureNumber(prize.CardID)))
{
    Height = row_height;
    Quantity->Step = prize.LotSize;
    AddChild(Quantity);
    AddChild(card_);
}

void PrizeOptionWindow::ShowChoice(uint32_t points_left)
{
    Quantity->Value = prize_.Lots * prize_.LotSize;
    Quantity->Maximum = points_left < prize_.Price ? Quantity->Value : most_cards;
    Quantity->UpdateStringGadget();
    LayoutChildren();
}

void PrizeOptionWindow::LayoutChildren()
{
    Quantity->Y = (Height - Quantity->Height) / 2;
    card_->X = Quantity->X + Quantity->Width + gap;
    card_->Y = (Height - card_->Height) / 2;
    GUIBackdropWindow::LayoutChildren();
}

void PrizeOptionWindow::DrawChildren(int x, int y)
{
    std::string name = CardnameFromId(prize_.CardID);
    const int name_height = MedFont->TextSizeAndWrap(name, name_width).Height;
    const int left = x + card_->X + card_->Width + gap;
    const int top = y + std::max((Height - name_height) / 2, 0);
    MedFont->PrintF(left, top, "@Z@W%s", name);
    MedFont->PrintF(
        left + name_width + 5, top, "@Z@Y%d for %d Prize Point%s", prize_.LotSize,
        int64_t(prize_.Price), prize_.Price == 1 ? "." : "s.");
    GUIBackdropWindow::DrawChildren(x, y);
}

bool PrizeOptionWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code != MessageNumberChanged)
        return false;
    prize_.Lots = Quantity->Value / prize_.LotSize;
    return Send(Parent, message);
}

PrizeRedemptionWindow::PrizeRedemptionWindow(PrizeOffer& offer) : GUIBackdropWindow(Ground(), 0, 0)
{
    for (Prize& prize : offer.Prizes)
        AddChild(rows_.emplace_back(new PrizeOptionWindow(prize)));
}

void PrizeRedemptionWindow::ShowChoice(uint32_t points_left)
{
    for (PrizeOptionWindow* row : rows_)
        row->ShowChoice(points_left);
}

int PrizeRedemptionWindow::TotalVerticalElements() const
{
    return int(rows_.size()) * row_height;
}

void PrizeRedemptionWindow::ScrollTo(int top)
{
    ScrollY = std::clamp(top, 0, std::max(TotalVerticalElements() - Height, 0));
    Redraw();
}

void PrizeRedemptionWindow::LayoutChildren()
{
    for (size_t i = 0; i < rows_.size(); ++i) {
        rows_[i]->Y = int(i) * row_height;
        rows_[i]->Width = Width;
    }
    ScrollTo(ScrollY);
    GUIBackdropWindow::LayoutChildren();
}

void PrizeRedemptionWindow::Draw(int x, int y)
{
    const NarrowClip clip(x + X, y + Y, x + X + Width - 1, y + Y + Height - 1);
    if (!clip.IsEmpty())
        GUIBackdropWindow::Draw(x, y);
}

void PrizeRedemptionWindow::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    GUIBackdropWindow::DoButtonEvent(type, x, y + ScrollY, modifiers);
}

bool PrizeRedemptionWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code != MessageShowFromRow)
        return Send(Parent, message);
    ScrollTo(int(message.P1));
    return true;
}
