#include "card_views/card_popup.h"

#include "base/localised_text.h"
#include "base/text_edit.h"
#include "base/ticks.h"
#include "card_views/card_count.h"
#include "card_views/card_order.h"
#include "card_views/card_rows.h"
#include "card_views/card_window.h"
#include "cards/card_database.h"
#include "gfx/textures.h"
#include "gui/animation.h"
#include "gui/default_textures.h"
#include "gui/painting.h"
#include "gui/pop_up_menu.h"
#include "gui/scroll_bar.h"
#include "gui/toolkit_messages.h"

#include <algorithm>
#include <tuple>
#include <utility>

namespace {

constexpr int smallest_size = 1, largest_size = 4;
constexpr int gap = 5, card_shadow = 2; // pixels
constexpr int growth_ticks = 16;

// In the order of PopupSort
constexpr std::string_view sort_names[] = {
    "Sort as Added", "Sort by Name", "Sort by Color", "Sort by Cost", "Sort by Rarity"};

// Cards of one size in rows.
struct Grid {
    int Size, Columns, Rows;

    Grid(int size, int count, int width)
        : Size(size), Columns(std::clamp((width - gap) / StepAcross(), 1, std::max(count, 1))),
          Rows((count + Columns - 1) / Columns)
    {
    }

    int StepAcross() const { return CardWidths[Size] + gap; }
    int StepDown() const { return CardHeights[Size] + gap; }
    int Width() const { return Columns * StepAcross() + gap; }
    int Height() const { return Rows * StepDown() + gap; }
};

// The largest cards that all fit, else the smallest.
Grid ChooseGrid(int count, int width, int height)
{
    for (int size = largest_size; size > smallest_size; --size)
        if (const Grid grid(size, count, width); grid.Width() <= width && grid.Height() <= height)
            return grid;
    return Grid(smallest_size, count, width);
}

// The five colours, then cards of several, those without any, and lands.
int ColourRank(const AttrList& card)
{
    constexpr int ranked[] = {COLOR_WHITE, COLOR_BLUE, COLOR_BLACK, COLOR_RED, COLOR_GREEN};
    const int colours = GetAttrValue(ATTR_COLOR, 0, card);
    const int rank = int(std::ranges::find(ranked, colours) - ranked);
    return colours ? rank : rank + (GetAttrValue(ATTR_LAND, 0, card) ? 2 : 1);
}

// Shows no more of its cards than is inside it, and leaves their places to the pop-up.
class CardTable : public GUIGroupWindow {
public:
    CardTable() : GUIGroupWindow(0, 0, 0, 0) {}

    void Draw(int x, int y) override
    {
        const NarrowClip clip(x + X, y + Y, x + X + Width - 1, y + Y + Height - 1);
        GUIGroupWindow::Draw(x, y);
    }
    void LayoutChildren() override {}
};

} // namespace

class CardPopupWindow::PopUpCard : public CardWindow {
public:
    PopUpCard(int card_id, int number, CardWindow* large_view)
        : CardID(card_id), number_(number), name_(LowerCase(ShownCardName(card_id))),
          large_view_(large_view)
    {
        ShadowDepth = card_shadow;
    }

    const int CardID;
    int Copies = 1;

    // Cards that are equal in this order stand by name.
    auto SortKey(PopupSort kind) const
    {
        return std::tuple(Rank(kind), std::string_view(name_), number_);
    }

    void Draw(int x, int y) override
    {
        CardWindow::Draw(x, y);
        if (Copies > 1)
            DrawCardCount({x + X, y + Y, Width, Height}, "x" + std::to_string(Copies));
    }

    void MouseIsOverYou(int, int) override
    {
        if (!large_view_ || CardAttributes.empty())
            return;
        large_view_->BaseAttributes = nullptr;
        large_view_->SetCardAttributes(CardAttributes);
        large_view_->RedrawRegion();
    }

protected:
    CardWindow* MakeNewCardWindow() override { return new PopUpCard(0, 0, large_view_); }

private:
    int Rank(PopupSort kind) const
    {
        switch (kind) {
        case PopupSort::AsAdded:
            return number_;
        case PopupSort::Colour:
            return ColourRank(CardAttributes);
        case PopupSort::Cost:
            return GetTotalConvertedCost(CardAttributes);
        case PopupSort::Rarity:
            return -GetRarityValue(RarityName(CardAttributes));
        default:
            return 0;
        }
    }

    const int number_; // in the order of adding
    const std::string name_;
    const GUIRef<CardWindow> large_view_;
};

CardPopupWindow::CardPopupWindow(
    int x, int y, int w, int h, std::string_view title, CardWindow* large_view)
    : GUIFramedWindow(x, y, w, h, title, TitleBar::Close), large_view_(large_view),
      table_(new CardTable),
      scroll_bar_(
          new GUIScrollBar(0, 0, DefaultUpArrowTexture->Width, h, ScrollBarType::Vertical, this))
{
    Background = CurGfxDevice->LoadTexture("playback/felt01.tga");
    MinExtraWidth = CardWidths[smallest_size] + 2 * gap + scroll_bar_->Width;
    MinExtraHeight = CardHeights[smallest_size] + 2 * gap;
    AddChild(table_);
    CardPopupWindow::LayoutChildren();
}

void CardPopupWindow::AddCard(int card_id)
{
    const auto same = std::ranges::find(cards_, card_id, &PopUpCard::CardID);
    if (same != cards_.end()) {
        ++(*same)->Copies;
        (*same)->RedrawRegion();
        return;
    }
    auto* const card = new PopUpCard(card_id, int(cards_.size()), large_view_);
    card->SetCardAttributes(FindCardByTextureNumber(card_id));
    table_->AddChild(card);
    const auto key = [&](const PopUpCard* other) { return other->SortKey(sort_kind_); };
    cards_.insert(std::ranges::upper_bound(cards_, key(card), {}, key), card);
    ArrangeCards();
}

void CardPopupWindow::DeleteCards()
{
    for (PopUpCard* card : std::exchange(cards_, {}))
        Destroy(card);
    ArrangeCards();
}

int CardPopupWindow::NCards() const
{
    int copies = 0;
    for (const PopUpCard* card : cards_)
        copies += card->Copies;
    return copies;
}

void CardPopupWindow::Sort(PopupSort kind)
{
    sort_kind_ = kind;
    std::ranges::sort(cards_, {}, [&](const PopUpCard* card) { return card->SortKey(kind); });
    ArrangeCards();
}

void CardPopupWindow::LayoutChildren()
{
    ArrangeCards();
    GUIFramedWindow::LayoutChildren();
}

// While the window grows, its cards stand as they will in the end.
void CardPopupWindow::ArrangeCards()
{
    const Area whole = growth_ ? growth_->To : Bounds();
    table_->PlaceAt(
        {LeftBorder, TopBorder, whole.Width - LeftBorder - RightBorder,
         whole.Height - TopBorder - BottomBorder});

    const int count = int(cards_.size());
    Grid grid = ChooseGrid(count, table_->Width, table_->Height);
    const bool scrolls = grid.Height() > table_->Height;
    if (scrolls) {
        table_->Width -= scroll_bar_->Width;
        grid = Grid(smallest_size, count, table_->Width);
    }
    content_height_ = grid.Height();
    scrolled_ = std::clamp(scrolled_, 0, std::max(0, content_height_ - table_->Height));

    const int left = gap + std::max(0, (table_->Width - grid.Width()) / 2);
    const int top = gap + std::max(0, (table_->Height - grid.Height()) / 2) - scrolled_;
    for (int i = 0; i < count; ++i) {
        PopUpCard& card = *cards_[i];
        if (card.CSize != grid.Size)
            card.SetCSize(grid.Size, true);
        card.X = left + i % grid.Columns * grid.StepAcross();
        card.Y = top + i / grid.Columns * grid.StepDown();
    }

    scrolls ? scroll_bar_->Enable() : scroll_bar_->Disable();
    scroll_bar_->X = table_->Bounds().Right();
    scroll_bar_->Y = table_->Y;
    scroll_bar_->Height = table_->Height;
    scroll_bar_->LayoutChildren();
    Redraw();
}

int CardPopupWindow::NDisplayedVerticalElements() const
{
    return table_->Height;
}

float CardPopupWindow::GetScrollYSpeed() const
{
    return float(CardHeights[smallest_size] + gap);
}

void CardPopupWindow::GrowFrom(const Area& start)
{
    ClampToBorders();
    growth_ = {start, Bounds(), GetTimerCount()};
    MoveTo(start);
}

void CardPopupWindow::Animate()
{
    GUIFramedWindow::Animate();
    if (!growth_)
        return;
    const auto [from, to, start] = *growth_;
    const int ticks = int(std::min<uint32_t>(GetTimerCount() - start, growth_ticks));
    if (ticks == growth_ticks)
        growth_.reset();
    else
        CallAnimateAgainIn(1);
    const auto Between = [&](int Area::*side) {
        return from.*side + (to.*side - from.*side) * ticks / growth_ticks;
    };
    const Area place = {
        Between(&Area::X), Between(&Area::Y), Between(&Area::Width), Between(&Area::Height)};
    if (place != Bounds())
        MoveTo(place);
}

void CardPopupWindow::MoveTo(const Area& place)
{
    RedrawRegion();
    PlaceAt(place);
    ComeIntoSight(); // the program may have become smaller meanwhile
    LayoutChildren();
    RedrawRegion();
}

void CardPopupWindow::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    if (type != ButtonEventType::RightPress || MouseOwner) {
        GUIFramedWindow::DoButtonEvent(type, x, y, modifiers);
        return;
    }
    auto* const menu = new GUIMenuObject(this, x, y);
    for (int kind = 0; kind < int(std::size(sort_names)); ++kind)
        menu->AddItem(GetString(sort_names[kind]), kind);
}

bool CardPopupWindow::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case MessageCloseWindow:
        RedrawRegion();
        if (HidesWhenClosed)
            Disable();
        else
            Destroy(this);
        return true;
    case MessageMenuChosen:
        Sort(PopupSort(message.P1));
        return true;
    case MessageShowFromRow:
        scrolled_ = int(message.P1);
        ArrangeCards();
        return true;
    }
    return GUIFramedWindow::HandleMessage(message);
}
