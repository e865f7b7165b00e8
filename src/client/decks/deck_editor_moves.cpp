#include "base/localised_text.h"
#include "card_views/large_card.h"
#include "client/decks/deck_editor_window.h"
#include "client/decks/drag_container.h"
#include "client/decks/visual_deck_window.h"
#include "gui/pop_up_menu.h"

#include <algorithm>
#include <ranges>
#include <utility>

// How cards get from one list of an editor to another: by a drop, a double click, Enter or the
// menu.

namespace {

using Entry = ValdrinCardEntry;

// By the Role of a panel
constexpr std::string_view move_texts[] = {
    "", "Move to deck", "Move to sideboard", "Move to card pool"};

// Cards from piles keep their places around the lead.
Pile ShiftedPile(Pile lead_to, Pile lead_from, Pile from)
{
    return Pile{
        lead_to.Column + from.Column - lead_from.Column, lead_to.Row + from.Row - lead_from.Row}
        .Clamped();
}

// The cards that were dropped on pictures come out selected, and in view.
void ShowArrivals(FramedValdrinCardListBox& panel, const std::vector<const Entry*>& arrivals)
{
    Pile first = {MostPilesInARow, MostPilesInARow};
    for (const Entry* entry : arrivals) {
        panel.Pictures->Select(*entry);
        panel.Pictures->ScrollTo(*entry);
        first = {std::min(first.Column, entry->PileColumn), std::min(first.Row, entry->PileRow)};
    }
    if (panel.ShowsPiles() && !arrivals.empty())
        panel.Pictures->ScrollBackTo(first);
}

} // namespace

bool DeckEditorWindow::MayChange(const Panel* panel) const
{
    return std::ranges::count(own_panels_, panel) > 0;
}

bool DeckEditorWindow::AttemptAddCardToList(const Entry&, Panel& from, Panel& to) const
{
    if (&from == &to || to.Is == Panel::Pool)
        return true;
    const DeckList& list = to.Is == Panel::Deck ? Own->Deck.Main : Own->Deck.Sideboard;
    return list.NCopies() < MostCardsInList;
}

Entry* DeckEditorWindow::MoveCopy(Panel& from, Entry& entry, Panel& to, std::optional<Pile> pile)
{
    if (!AttemptAddCardToList(entry, from, to))
        return nullptr;
    if (&from == &to) {
        if (!pile)
            return nullptr;
        PutOnPile(entry, *pile);
        entry.ZOrder = ZCounter++;
        return &entry;
    }
    moved_names_.insert(entry.NameToken);
    // A pool follows the deck by itself.
    Entry copy = from.Is == Panel::Pool ? Entry(entry.CardID) : from.List.TakeOut(entry);
    return EndsIn(to, copy) ? nullptr : AddCopy(copy, to, pile);
}

Entry* DeckEditorWindow::AddCopy(const Entry& copy, Panel& to, std::optional<Pile> pile)
{
    if (!pile)
        pile = FindClosestPileMatch(to.List, *copy.Record, to.Pictures->Rule);
    moved_names_.insert(copy.NameToken);
    return to.List.AddCardToList(copy, pile->Column, pile->Row);
}

void DeckEditorWindow::FinishMoves()
{
    const std::set<int> names = std::exchange(moved_names_, {});
    FollowMoves(names);
    for (Panel* panel : own_panels_)
        panel->Refresh(names);
    GetDeckStatus();
}

void DeckEditorWindow::MoveOneCopy(Panel& from, Entry& entry, Panel& to)
{
    const Entry moved = entry;
    const bool was_selected = entry.CardPtr && entry.CardPtr->CardFlags & CWF_GREEN_FRAME;
    const Entry* const arrived = MoveCopy(from, entry, to);
    FinishMoves();
    if (arrived)
        to.Pictures->ScrollTo(*arrived);
    if (from.Is == Panel::Pool && was_selected) // for the next Enter
        from.Pictures->Select(moved);
}

// To the deck, or from there to the pool or, without one, to the sideboard.
void DeckEditorWindow::MoveOn(Panel& from, const GUIObject* card_or_row)
{
    if (Entry* const entry = from.EntryOf(card_or_row))
        MoveOneCopy(from, *entry, from.Is == Panel::Deck ? *own_panels_.back() : *Own->Main);
}

void DeckEditorWindow::MoveSelectedCardOn()
{
    for (Panel* panel : own_panels_)
        if (const auto selection = panel->Selection(); !selection.empty() && !panel->IsHidden())
            return MoveOn(*panel, selection.front());
}

void DeckEditorWindow::OpenMoveMenu(Panel& from, GUIObject* card_or_row, int x, int y)
{
    menu_panel_ = &from;
    menu_card_ = card_or_row;
    auto* const menu = new GUIMenuObject(this, x - AbsoluteX(), y - AbsoluteY());
    for (size_t i = 0; i < own_panels_.size(); ++i)
        if (own_panels_[i] != &from)
            menu->AddItem(GetString(move_texts[own_panels_[i]->Is]), int(i));
}

void DeckEditorWindow::DoMoveMenuChoice(size_t panel)
{
    if (Entry* const entry = menu_panel_ ? menu_panel_->EntryOf(menu_card_) : nullptr)
        MoveOneCopy(*menu_panel_, *entry, *own_panels_[panel]);
}

bool DeckEditorWindow::HandleCardMessage(const GUIMessage& message)
{
    auto* const card_or_row = static_cast<GUIObject*>(message.P3);
    auto* const panel = static_cast<Panel*>(message.P4); // a land that is offered has none
    const auto* const card = dynamic_cast<DeckEditCardWindow*>(card_or_row);
    const int x = int(message.P1), y = int(message.P2);

    if (card)
        LargeCard->ShowCard(card->CardID);
    else if (const Entry* const entry = panel->EntryOf(card_or_row))
        LargeCard->ShowCard(entry->CardID);
    if (panel && !MayChange(panel))
        return true;

    if (message.Code == MessageCardDragged) {
        new DeckEditDragContainer(this, panel, card_or_row, x, y);
    } else if (message.Code == MessageCardRightPressed && panel) {
        OpenMoveMenu(*panel, card_or_row, x, y);
    } else if (message.Code == MessageCardDoubleClicked && panel) {
        MoveOn(*panel, card_or_row);
    } else if (message.Code == MessageCardDoubleClicked) {
        const Entry* const land = AddLand(card->CardID, {});
        FinishMoves();
        if (land)
            Own->Main->Pictures->ScrollTo(*land);
    }
    return true;
}

bool DeckEditorWindow::Drop(const DeckEditDragContainer& drag, Panel& to, int x, int y)
{
    if (!MayChange(&to) || (drag.BringsLand && to.Is != Panel::Deck))
        return false;
    const DeckEditDragContainer::Card& lead = drag.Cards().front();
    const Pile lead_pile = to.Pictures->PileAt(x, y, drag.DeepestStack());

    std::vector<const Entry*> arrivals;
    for (const DeckEditDragContainer::Card& card : std::views::reverse(drag.Cards())) {
        std::optional<Pile> pile;
        if (to.ShowsPiles())
            pile = ShiftedPile(lead_pile, lead.From, card.From);
        if (drag.BringsLand)
            arrivals.push_back(AddLand(card.CardID, pile));
        else if (Entry* const entry = drag.EntryOf(card))
            arrivals.push_back(MoveCopy(*drag.Source, *entry, to, pile));
    }
    FinishMoves();

    if (to.Is == Panel::Pool && drag.Source != &to)
        for (const DeckEditDragContainer::Card& card : drag.Cards())
            arrivals.push_back(to.List.FindCardEntry(card.CardID));
    std::erase(arrivals, nullptr);
    if (to.ShowsPictures() && !arrivals.empty()) {
        Send(this, {.Code = MessageViewPressed}); // nothing else stays selected
        ShowArrivals(to, arrivals);
    }
    return true;
}
