#include "client/decks/land_selection.h"

#include "base/localised_text.h"
#include "client/decks/deck_card_window.h"
#include "client/decks/deck_editor_window.h"
#include "client/decks/limited_deck.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gui/fonts.h"

namespace {

constexpr int card_size = 2, gap = 8;

} // namespace

LandSelectionWindow::LandSelectionWindow()
    : GUIFramedWindow(0, 0, 0, 0, GetString("Add Lands"), TitleBar::Close)
{
    Background = CurGfxDevice->LoadTexture("playback/felt01.tga");
    ResizableEdges = 0;
    int x = LeftBorder + gap;
    for (const int card_id : LandsToAdd()) {
        auto* const land = new DeckEditCardWindow(card_id, card_size);
        land->X = x;
        land->Y = TopBorder + gap;
        AddChild(land);
        x += land->Width + gap;
    }
    Width = x + RightBorder;
    Height = TopBorder + CardHeights[card_size] + SmallFont->LineHeight + 2 * gap + BottomBorder;
}

void LandSelectionWindow::DrawChildren(int x, int y)
{
    const std::string hint = "@W@Z" + GetString("Double-click a land, or drag it to your deck.");
    SmallFont->Print(
        x + (Width - SmallFont->TextWidth(hint)) / 2,
        y + Height - BottomBorder - SmallFont->LineHeight - gap / 3, hint);
    GUIFramedWindow::DrawChildren(x, y);
}

bool LandSelectionWindow::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case MessageCloseWindow:
        Destroy(this);
        return true;
    case DeckEditorWindow::MessageCardPointedAt:
    case DeckEditorWindow::MessageCardDoubleClicked:
    case DeckEditorWindow::MessageCardDragged:
        return Send(Parent, message);
    }
    return GUIFramedWindow::HandleMessage(message);
}
