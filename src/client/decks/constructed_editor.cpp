#include "client/decks/constructed_editor.h"

#include "base/localised_text.h"
#include "base/log.h"
#include "base/text_format.h"
#include "card_views/card_collection.h"
#include "card_views/card_filter.h"
#include "client/decks/visual_deck_window.h"
#include "gfx/gfx_device.h"
#include "gui/buttons.h"

#include <algorithm>

// The pool and its filter. The deck's files are constructed_files.cpp.

ConstructedEditorWindow::ConstructedEditorWindow()
    : DeckEditorWindow("icons/ideck.tga", DeckPanels::SideBySide), filter_bar_(new CardFilterBar),
      pool_(Own->Deck, filter_bar_->Filter(), switches_),
      pool_panel_(new Panel(pool_.List, Panel::Pool, this)),
      emblem_(new GUIBackdropWindow(CurGfxDevice->LoadTexture("deckedit/deckfan.tga"), 0, 0))
{
    AddOnTop(AddAButton(0, 0, -1, New, StandardNew));
    AddOnTop(AddAButton(0, 0, -1, Load, StandardLoad));
    AddOnTop(AddAButton(0, 0, -1, Save, StandardSave));
    AddOnTop(AddAButton(0, 0, -1, SaveAs, StandardSaveAs));
    AddStatisticsButton(true);
    AddHelpButton();

    filter_bar_->AddCheckBox("Only display cards I own.", &switches_.OnlyOwned);
    filter_bar_->AddCheckBox("Display cards from multiple sets", &switches_.MultipleSets);
    AddChild(filter_bar_);
    AddChild(emblem_);
    pool_.List.ViewMode = ValdrinCardList::Piles;
    AddChild(own_panels_.emplace_back(pool_panel_));

    autosave_.Read(Own->Deck);
    BeginDeck("");
}

void ConstructedEditorWindow::SyncronizeDeckEditor()
{
    pool_.Synchronise();
    const bool has_none = switches_.OnlyOwned && MyCollection.Copies().empty();
    pool_panel_->Pictures->EmptyText = GetString(
        has_none ? "Your cards come when you sign in.\nTo build from all cards, switch off\n\"Only "
                   "display cards I own.\""
                 : "No card passes the filter.");
    for (Panel* panel : own_panels_)
        panel->Refresh();
    GetDeckStatus();
}

void ConstructedEditorWindow::ReloadCardDatabaseAndRefresh()
{
    const bool was_saved = !HasUnsavedChanges();
    if (const Result<Done> read = Own->Deck.ReadText(Own->Deck.Text()); !read)
        Log("The deck cannot be read again: %s", read.Reason().c_str());
    Own->ShowNewDeck();
    if (was_saved)
        saved_text_ = Own->Deck.Text();
    SyncronizeDeckEditor();
}

void ConstructedEditorWindow::LayOutParts(const Area& side, const Area& rest)
{
    emblem_->X = side.X + (side.Width - emblem_->Width) / 2;
    emblem_->Y = side.Y + (side.Height - emblem_->Height) / 2;
    emblem_->Width <= side.Width && emblem_->Height <= side.Height ? emblem_->Enable()
                                                                   : emblem_->Disable();

    filter_bar_->PlaceAt(rest);
    filter_bar_->LayoutChildren();
    const int taken = filter_bar_->Height + EditorGap;
    ShareRoom(
        {rest.X, rest.Y + taken, rest.Width, rest.Height - taken}, Cut::Across, 47,
        {!pool_panel_->IsMinimized(), *pool_panel_}, {!Own->AreMinimized(), *Own});
}

void ConstructedEditorWindow::Leaving()
{
    KeepSafe();
    DeckEditorWindow::Leaving();
}

DeckEditorWindow::Status ConstructedEditorWindow::KeepDeck()
{
    const ValdrinDeck& deck = Own->Deck;
    Status status = {.Heading = DeckName()};
    if (HasUnsavedChanges()) {
        StrAppend(status.Heading, " @Y*");
        status.IsSafe = autosave_.Keep(deck);
    } else {
        autosave_.Remove();
    }

    int unowned = 0;
    for (const DeckList* list : {&deck.Main, &deck.Sideboard})
        unowned += int(std::ranges::count(list->Entries, 0u, &ValdrinCardEntry::SerialID));
    status.Counts = CountText("Not owned", unowned);
    if (const int unknown = deck.Main.UnknownCopies + deck.Sideboard.UnknownCopies)
        StrAppend(status.Counts, CountText("Unknown", unknown));
    return status;
}

bool ConstructedEditorWindow::TakeKey(unsigned key, unsigned modifiers)
{
    return filter_bar_->TakeKey(key, modifiers);
}

bool ConstructedEditorWindow::AttemptAddCardToList(
    const ValdrinCardEntry& entry, Panel& from, Panel& to) const
{
    const bool is_new = from.Is == Panel::Pool && to.Is != Panel::Pool;
    return DeckEditorWindow::AttemptAddCardToList(entry, from, to) &&
           (!is_new || pool_.AllowsAnother(entry));
}

bool ConstructedEditorWindow::EndsIn(Panel& to, ValdrinCardEntry& copy)
{
    if (to.Is == Panel::Pool)
        CardPool::Release(copy);
    return to.Is == Panel::Pool;
}

void ConstructedEditorWindow::FollowMoves(const std::set<int>& names)
{
    pool_.Restock(names);
}

bool ConstructedEditorWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code != CardFilterBar::MessageFilterChanged)
        return HandleCommand(message) || DeckEditorWindow::HandleMessage(message);
    SyncronizeDeckEditor();
    pool_panel_->ScrollToTop();
    return true;
}
