#include "client/decks/statistics_window.h"

#include "base/localised_text.h"
#include "cards/card_database.h"
#include "client/decks/analysis_window.h"
#include "client/decks/deck_file.h"
#include "client/decks/drag_container.h"
#include "client/decks/formats_window.h"
#include "client/decks/probabilities_window.h"
#include "gfx/gfx_device.h"
#include "gui/form_layout.h"
#include "gui/tab_list.h"

namespace {

constexpr int width = 550, height = 450;
constexpr int tabs_top = 3, pages_top = 20; // below the title bar
constexpr int hidden_tabs_gap = 7;

Area InnerPage(const GUIObject& window)
{
    const int top = window.TopBorder + pages_top;
    return {
        window.LeftBorder, top, width - window.LeftBorder - window.RightBorder,
        height - top - window.BottomBorder};
}

// Two of the tabs lay themselves out by the size of the whole window, whose frame cuts them off.
Area WholePage(const GUIObject& window)
{
    return {window.LeftBorder, window.TopBorder + pages_top, width, height};
}

} // namespace

StatisticsWindow::StatisticsWindow(int x, int y, const ValdrinDeck& deck, bool with_formats)
    : GUIFramedWindow(x, y, width, height, GetString("Statistics"), TitleBar::Close),
      Tabs(new TabList(
          LeftBorder, TopBorder + tabs_top, InnerPage(*this).Width, hidden_tabs_gap,
          CurGfxDevice->LoadTexture("backgrnd/tab01.png"))),
      Analysis(new AnalysisWindow(InnerPage(*this), deck.Main)),
      Probabilities(new ProbabilitiesWindow(WholePage(*this), deck.Main)),
      Formats(with_formats ? new FormatsWindow(WholePage(*this), deck) : nullptr)
{
    Flags |= FlagDisabled;
    ResizableEdges = 0;
    Background = CurGfxDevice->LoadTexture("backgrnd/menupink.tga");
    AddChild(Tabs);

    auto* const ledge = new GUIBackdropWindow(
        CurGfxDevice->LoadTexture("icons/brwnb.tga"), Tabs->X, TopBorder + pages_top);
    ledge->Width = Tabs->Width;
    AddChild(ledge);

    for (GUIObject* page : std::initializer_list<GUIObject*>{Analysis, Probabilities, Formats}) {
        if (page) {
            AddChild(page);
            Tabs->AddSubWindow(page);
        }
    }
    Analysis->Enable();
}

void StatisticsWindow::FollowDeck()
{
    Analysis->Redraw();
    if (Formats)
        Formats->RefreshFormatStatus();
}

void StatisticsWindow::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    BringToFront();
    RedrawRegion();
    GUIFramedWindow::DoButtonEvent(type, x, y, modifiers);
}

int StatisticsWindow::GUIObjectType(int, int)
{
    return DeckEditDragContainer::DropTargetType;
}

void StatisticsWindow::TakeDrop(int card_id)
{
    if (!Probabilities->IsHidden())
        Probabilities->AddCriterion(
            {.Kind = Criterion::NamedCard, .Name = CardnameFromId(card_id)});
    Probabilities->CalcProbabilities();
}

bool StatisticsWindow::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case DeckEditDragContainer::MessageCardsDropped:
        TakeDrop(static_cast<DeckEditDragContainer*>(message.P4)->Cards().front().CardID);
        return false; // the card stays where it was
    case MessageCloseWindow:
        HideWindow(this);
        return true;
    }
    return GUIFramedWindow::HandleMessage(message);
}
