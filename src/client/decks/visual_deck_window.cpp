#include "client/decks/visual_deck_window.h"

#include "base/localised_text.h"
#include "gfx/font2.h"
#include "gfx/textures.h"
#include "gui/default_fonts.h"
#include "gui/default_textures.h"
#include "gui/painting.h"
#include "gui/scroll_bar.h"

#include <algorithm>

// Where the cards of a view lie, and which of them are seen.

namespace {

constexpr int gap = 15, margin = gap / 2; // between cells, and around them all
constexpr int steps_in_a_card = 2;        // of a scroll bar's arrows

} // namespace

VisualDeckWindow::VisualDeckWindow(GUIObject* panel, ValdrinCardList& list, TextureMap* backdrop)
    : GUIObject(0, 0, 0, 0), list_(list), backdrop_(backdrop), vertical_bar_(AddBar(panel, true)),
      horizontal_bar_(AddBar(panel, false))
{
    panel->AddChild(this);
    SetRoom({});
}

GUIScrollBar* VisualDeckWindow::AddBar(GUIObject* panel, bool vertical)
{
    auto* const bar = new GUIScrollBar(
        0, 0, DefaultDnArrowTexture->Width, DefaultLeftArrowTexture->Height,
        vertical ? ScrollBarType::Vertical : ScrollBarType::Horizontal, panel);
    bar->Target = this;
    return bar;
}

void VisualDeckWindow::Disable()
{
    vertical_bar_->Disable();
    horizontal_bar_->Disable();
    groups_.clear();
    for (GUIObject* card : EachChild())
        Destroy(card);
    GUIObject::Disable();
}

int VisualDeckWindow::CellWidth() const
{
    return look_.Width + gap;
}

int VisualDeckWindow::RowPitch(int deepest_pile) const
{
    return look_.Height + (deepest_pile - 1) * look_.PileOffset + gap;
}

Area VisualDeckWindow::PlaceOf(Pile pile, int cards_below) const
{
    return {
        margin + pile.Column * CellWidth(),
        margin + pile.Row * RowPitch(deepest_pile_) + cards_below * look_.PileOffset, look_.Width,
        look_.Height};
}

Pile VisualDeckWindow::CellOf(size_t group) const
{
    return {int(group % pool_columns_), int(group / pool_columns_)};
}

std::vector<CardGroup>::const_iterator
VisualDeckWindow::GroupOf(const ValdrinCardEntry& entry) const
{
    return std::ranges::find(groups_, GroupKey(list_, entry), &CardGroup::Key);
}

Pile VisualDeckWindow::PileAt(int x, int y, int stack) const
{
    x += ScrollX - AbsoluteX();
    y += ScrollY - AbsoluteY();
    const int pitch = RowPitch(std::max(deepest_pile_, stack));
    Pile pile = {(x + look_.Width / 2) / CellWidth(), y / pitch};

    // It goes to the next row when it reaches further into that than into this pile.
    const int cards = std::max(list_.PileQuantity(pile.Column, pile.Row), 1);
    const int pile_bottom =
        margin + pile.Row * (pitch - gap) + (cards - 1) * look_.PileOffset + look_.Height;
    const int into_pile = std::max(pile_bottom - y, 0);
    const int into_next_row = y + look_.Height - (pile.Row + 1) * pitch;
    pile.Row += into_next_row > into_pile;
    return pile.Clamped();
}

void VisualDeckWindow::SetRoom(const Area& room)
{
    room_ = room;
    room_.Width = std::max(room.Width, vertical_bar_->Width);
    room_.Height = std::max(room.Height, horizontal_bar_->Height);
    Refresh();
}

void VisualDeckWindow::Refresh()
{
    if (Flags & FlagDisabled)
        return;
    look_ = PreferredDeckCardLook();
    list_.IsCardPool ? LayOutPool() : LayOutPiles();
    CheckNeedScrollBars();
    Scroll(ScrollX, ScrollY);
}

void VisualDeckWindow::SortIntoPiles(PileRule rule)
{
    Rule = rule;
    ::SortIntoPiles(list_, rule);
    Refresh();
    ScrollToTop();
}

DeckEditCardWindow* VisualDeckWindow::ShowCard(ValdrinCardEntry& entry, const Area& place)
{
    if (entry.CardPtr && entry.CardPtr->CSize != look_.Size)
        Destroy(entry.CardPtr);
    if (!entry.CardPtr) {
        entry.CardPtr = new DeckEditCardWindow(entry.CardID);
        AddChildToHead(entry.CardPtr);
    }
    auto* const card = static_cast<DeckEditCardWindow*>(entry.CardPtr.Get());
    card->X = place.X;
    card->Y = place.Y;
    return card;
}

DeckEditCardWindow* VisualDeckWindow::ShowGroup(size_t number)
{
    const CardGroup& group = groups_[number];
    DeckEditCardWindow* const card = ShowCard(*group.First, PlaceOf(CellOf(number)));
    card->Count = group.First->Unlimited ? GetString("Any") : std::to_string(group.Quantity);
    return card;
}

void VisualDeckWindow::LayOutPiles()
{
    int columns = 1, rows = 1;
    deepest_pile_ = 1;
    auto depths = CountPiles(list_);
    for (const auto& [pile, cards] : depths) {
        columns = std::max(columns, pile.Column + 2); // one is spare, to drop cards into
        rows = std::max(rows, pile.Row + 1);
        deepest_pile_ = std::max(deepest_pile_, cards);
    }
    total_width_ = columns * CellWidth();
    total_height_ = rows * RowPitch(deepest_pile_);

    list_.Sort(ValdrinCardList::ByCardID);
    std::map<Pile, int> laid;
    for (ValdrinCardEntry* entry : EntriesFromTheBottomUp(list_)) {
        const Pile pile = PileOf(*entry);
        if (!pile.Exists()) {
            Destroy(entry->CardPtr);
            continue;
        }
        DeckEditCardWindow* const card = ShowCard(*entry, PlaceOf(pile, laid[pile]++));
        card->IsCovered = laid[pile] < depths[pile];
        card->SetCardFlag(CWF_BLUE_NAME, MarksUnowned && entry->SerialID == 0);
        card->SetCardFlag(CWF_TRANSLUCENT, entry->TeamPlace == OtherTeamPlace);
        card->BringToFront();
    }
}

void VisualDeckWindow::LayOutPool()
{
    groups_ = ShownGroups(list_);
    pool_columns_ = std::max((room_.Width - vertical_bar_->Width) / CellWidth(), 1);
    total_width_ = pool_columns_ * CellWidth();
    total_height_ = (int(groups_.size()) + pool_columns_ - 1) / pool_columns_ * RowPitch(1);
}

void VisualDeckWindow::ShowVisibleGroups()
{
    const int first_row = ScrollY / RowPitch(1), last_row = (ScrollY + Height) / RowPitch(1);
    for (size_t group = 0; group < groups_.size(); ++group) {
        const int row = CellOf(group).Row;
        auto* const card = static_cast<DeckEditCardWindow*>(groups_[group].First->CardPtr.Get());
        if ((row >= first_row && row <= last_row) || (card && card->IsSelected()))
            ShowGroup(group);
        else
            Destroy(card);
    }
}

void VisualDeckWindow::CheckNeedScrollBars()
{
    PlaceAt(room_);
    // Each bar takes room, from which the other may follow.
    for (int i = 0; i < 2; ++i) {
        if (total_height_ > Height)
            Width = room_.Width - vertical_bar_->Width;
        if (total_width_ > Width)
            Height = room_.Height - horizontal_bar_->Height;
    }

    Width < room_.Width ? vertical_bar_->Enable() : vertical_bar_->Disable();
    vertical_bar_->X = X + Width;
    vertical_bar_->Y = Y;
    vertical_bar_->Height = Height;
    vertical_bar_->LayoutChildren();

    Height < room_.Height ? horizontal_bar_->Enable() : horizontal_bar_->Disable();
    horizontal_bar_->X = X;
    horizontal_bar_->Y = Y + Height;
    horizontal_bar_->Width = Width;
    horizontal_bar_->LayoutChildren();
    Parent->Redraw();
}

void VisualDeckWindow::Scroll(int x, int y)
{
    ScrollX = std::clamp(x, 0, std::max(total_width_ - Width, 0));
    ScrollY = std::clamp(y, 0, std::max(total_height_ - Height, 0));
    ShowVisibleGroups();
    vertical_bar_->RethinkSliderPosAndSize();
    horizontal_bar_->RethinkSliderPosAndSize();
    Redraw();
}

void VisualDeckWindow::ScrollToTop()
{
    Scroll(0, 0);
}

void VisualDeckWindow::ScrollTo(const ValdrinCardEntry& entry)
{
    Area place{};
    if (const auto group = GroupOf(entry); group != groups_.end())
        place = PlaceOf(CellOf(group - groups_.begin()));
    else if (const CardWindow* const card = entry.CardPtr)
        place = card->Bounds();
    else
        return;
    // Of a card that doesn't fit, the name is seen.
    Scroll(
        std::min(std::max(ScrollX, place.Right() + margin - Width), place.X - margin),
        std::min(std::max(ScrollY, place.Bottom() + margin - Height), place.Y - margin));
}

void VisualDeckWindow::ScrollBackTo(Pile pile)
{
    const Area place = PlaceOf(pile);
    Scroll(std::min(ScrollX, place.X), std::min(ScrollY, place.Y));
}

float VisualDeckWindow::GetScrollYSpeed() const
{
    const bool by_rows = list_.IsCardPool && RowPitch(1) <= Height;
    return float(RowPitch(1)) / (by_rows ? 1 : steps_in_a_card);
}

float VisualDeckWindow::GetScrollXSpeed() const
{
    return float(CellWidth()) / steps_in_a_card;
}

void VisualDeckWindow::Draw(int x, int y)
{
    const int left = x + X, top = y + Y, right = left + Width - 1, bottom = top + Height - 1;
    const NarrowClip clip(left, top, right, bottom);
    if (clip.IsEmpty())
        return;
    TileTexture(
        backdrop_, left - ScrollX % backdrop_->Width, top - ScrollY % backdrop_->Height, right,
        bottom);
    GUIObject::Draw(x, y);
    if (groups_.empty() && !EmptyText.empty())
        DrawEmptyText(left, top);
    if (MouseOwner == this)
        DrawBand(left, top);
}

void VisualDeckWindow::DrawEmptyText(int left, int top) const
{
    std::string text = "@W@Z" + EmptyText;
    const TextExtent size = MedFont->TextSizeAndWrap(text, Width - 2 * gap);
    MedFont->Print(left + (Width - size.Width) / 2, top + (Height - size.Height) / 2, text);
}
