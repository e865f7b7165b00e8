#include "base/localised_text.h"
#include "client/decks/deck_editor_window.h"
#include "client/decks/visual_deck_window.h"
#include "gfx/gfx_device.h"
#include "gui/event_routing.h"
#include "gui/pop_up_menu.h"

#include <algorithm>

using enum DeckEditorWindow::Message;

// What the player does in a view of pictures.

namespace {

constexpr int band_thickness = 2;
constexpr Colour band_colour = {255, 210, 57}; // shows on the dark mats

// The values of the menu's entries. Those of the rules are the PileRule.
constexpr int choice_select_all = 100, choice_preferences = 101;
constexpr struct {
    std::string_view Text;
    PileRule Rule;
} rule_choices[] = {
    {"Piles by name", PileRule::Name},
    {"Piles by color", PileRule::Colour},
    {"Piles by converted mana cost", PileRule::Cost},
    {"Piles by rarity", PileRule::Rarity},
};

bool Meet(const CardBox& a, const CardBox& b)
{
    return a.Left <= b.Right && b.Left <= a.Right && a.Top <= b.Bottom && b.Top <= a.Bottom;
}

} // namespace

std::vector<DeckEditCardWindow*> VisualDeckWindow::Cards() const
{
    std::vector<DeckEditCardWindow*> cards;
    for (GUIObject* child : Children())
        cards.push_back(static_cast<DeckEditCardWindow*>(child));
    return cards;
}

DeckEditCardWindow* VisualDeckWindow::CardAt(int x, int y) const
{
    for (DeckEditCardWindow* card : Cards())
        if (card->HitTest(x + ScrollX, y + ScrollY))
            return card;
    return nullptr;
}

std::vector<DeckEditCardWindow*> VisualDeckWindow::SelectedCards() const
{
    std::vector<DeckEditCardWindow*> cards = Cards();
    std::erase_if(cards, [](const DeckEditCardWindow* card) { return !card->IsSelected(); });
    return cards;
}

void VisualDeckWindow::Select(const ValdrinCardEntry& entry)
{
    if (const auto group = GroupOf(entry); group != groups_.end())
        ShowGroup(group - groups_.begin())->Select(true);
    else if (entry.CardPtr)
        static_cast<DeckEditCardWindow*>(entry.CardPtr.Get())->Select(true);
}

void VisualDeckWindow::ClearSelections()
{
    for (DeckEditCardWindow* card : Cards())
        card->Select(false);
}

void VisualDeckWindow::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    if (MouseOwner == this) {
        if (type == ButtonEventType::LeftRelease) {
            MouseOwner = nullptr;
            Redraw();
        }
        return;
    }
    DeckEditCardWindow* const card = CardAt(x, y);
    if (type == ButtonEventType::LeftPress || (type == ButtonEventType::LeftDoubleClick && !card))
        Press(card, x, y, modifiers & MouseShift);
    else if (type == ButtonEventType::RightPress && !card)
        OpenMenu(x, y);
    if (card)
        card->DoButtonEvent(type, x + ScrollX - card->X, y + ScrollY - card->Y, modifiers);
}

void VisualDeckWindow::Press(DeckEditCardWindow* card, int x, int y, bool shift)
{
    Send(Parent, {.Code = MessageViewPressed});
    if (!shift && !(card && card->IsSelected()))
        ClearSelections();
    if (card)
        return card->Select(true);

    MouseOwner = this;
    press_x_ = drag_x_ = x;
    press_y_ = drag_y_ = y;
    // What is still selected stays so; of several copies of a card, the first one.
    int previous_id = 0;
    for (const ValdrinCardEntry& entry : list_.Entries) {
        if (auto* const window = static_cast<DeckEditCardWindow*>(entry.CardPtr.Get())) {
            window->KeepSelected = window->IsSelected() && entry.CardID != previous_id;
            previous_id = entry.CardID;
        }
    }
}

CardBox VisualDeckWindow::Band() const
{
    const auto [left, right] = std::minmax(press_x_, drag_x_);
    const auto [top, bottom] = std::minmax(press_y_, drag_y_);
    return {left, top, right, bottom};
}

void VisualDeckWindow::DoMouseMovement(int x, int y, unsigned)
{
    if (MouseOwner != this)
        return;
    drag_x_ = x;
    drag_y_ = y;
    // Of a card that another one lies on, only the strip that is seen counts.
    std::map<Pile, int> cards_above;
    for (DeckEditCardWindow* card : Cards()) {
        const Pile pile = {card->X / CellWidth(), card->Y / RowPitch(deepest_pile_)};
        const int height = cards_above[pile]++ ? look_.PileOffset : card->Height - 1;
        const int left = card->X - ScrollX, top = card->Y - ScrollY;
        const CardBox seen = {left, top, left + card->Width - 1, top + height};
        card->Select(card->KeepSelected || Meet(seen, Band()));
    }
    Redraw();
}

void VisualDeckWindow::DrawBand(int x, int y) const
{
    const auto [left, top, right, bottom] = Band();
    const auto bar = [&](int x1, int y1, int x2, int y2) {
        CurGfxDevice->ClearRegion(
            band_colour.Red, band_colour.Green, band_colour.Blue, x + x1, y + y1, x + x2, y + y2);
    };
    constexpr int inward = band_thickness - 1;
    bar(left, top, right, top + inward);
    bar(left, bottom - inward, right, bottom);
    bar(left, top, left + inward, bottom);
    bar(right - inward, top, right, bottom);
}

void VisualDeckWindow::OpenMenu(int x, int y)
{
    Send(Parent, {.Code = MessageViewPressed});
    ClearSelections();
    auto* const menu = new GUIMenuObject(this, x, y);
    if (!list_.IsCardPool) {
        menu->AddItem(GetString("Select all cards"), choice_select_all);
        for (const auto& [text, rule] : rule_choices)
            menu->AddItem(GetString(text), int(rule));
    }
    menu->AddItem(GetString("Display preferences"), choice_preferences);
}

void VisualDeckWindow::DoMenuChoice(int choice)
{
    if (choice == choice_select_all) {
        for (DeckEditCardWindow* card : Cards())
            card->Select(true);
    } else if (choice == choice_preferences) {
        Send(Parent, {.Code = MessageOpenDisplayPreferences});
    } else {
        SortIntoPiles(PileRule(choice));
        Send(Parent, {.Code = MessageViewChanged});
    }
}

bool VisualDeckWindow::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case MessageShowFromRow:
        Scroll(ScrollX, int(message.P1));
        return true;
    case MessageShowFromColumn:
        Scroll(int(message.P1), ScrollY);
        return true;
    case MessageMenuChosen:
        DoMenuChoice(int(message.P1));
        return true;
    case MessageCardDoubleClicked:
    case MessageCardDragged:
    case MessageCardRightPressed:
    case MessageCardPointedAt:
        return Send(Parent, message);
    }
    return false;
}
