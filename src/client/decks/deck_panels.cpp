#include "client/decks/deck_panels.h"

#include "client/decks/visual_deck_window.h"

using Panel = FramedValdrinCardListBox;

DeckPanels::DeckPanels(GUIObject* editor, Arrangement arrangement)
    : GUIGroupWindow(0, 0, 0, 0), Main(new Panel(Deck.Main, Panel::Deck, editor)),
      Sideboard(new Panel(Deck.Sideboard, Panel::Sideboard, editor)), arrangement_(arrangement)
{
    Deck.Main.ViewMode = Deck.Sideboard.ViewMode = ValdrinCardList::Piles;
    AddChild(Main);
    AddChild(Sideboard);
    Refresh();
}

void DeckPanels::Refresh()
{
    Main->Refresh();
    Sideboard->Refresh();
}

void DeckPanels::ShowNewDeck()
{
    for (Panel* panel : {Main, Sideboard}) {
        PlaceStrayCopies(panel->List, panel->Pictures->Rule);
        panel->Refresh();
        panel->ScrollToTop();
    }
}

void DeckPanels::LayoutChildren()
{
    const Area room = {0, 0, Width, Height};
    const Share main = {!Main->IsMinimized(), *Main};
    const Share sideboard = {!Sideboard->IsMinimized(), *Sideboard};
    if (arrangement_ == SideBySide)
        ShareRoom(room, Cut::Down, 75, main, sideboard);
    else
        ShareRoom(room, Cut::Across, 50, sideboard, main);
    GUIGroupWindow::LayoutChildren();
}

void ShareRoom(const Area& room, Cut cut, int percent, const Share& first, const Share& second)
{
    const auto start = cut == Cut::Across ? &Area::Y : &Area::X;
    const auto size = cut == Cut::Across ? &Area::Height : &Area::Width;
    Area a = room, b = room;
    if (first.IsWanted && second.IsWanted) {
        a.*size = (room.*size - EditorGap) * percent / 100;
        b.*start += a.*size + EditorGap;
        b.*size -= a.*size + EditorGap;
    }
    first.Window.PlaceAt(a);
    second.Window.PlaceAt(b);
    // Out of the mouse's way
    if (!second.IsWanted)
        second.Window.*(cut == Cut::Across ? &GUIObject::Height : &GUIObject::Width) = 0;
}
