#include "client/decks/deck_editor_window.h"

#include "base/localised_text.h"
#include "base/text_format.h"
#include "card_views/large_card.h"
#include "client/decks/drag_container.h"
#include "client/decks/statistics_window.h"
#include "client/settings/settings_window.h"
#include "client/window_messages.h"
#include "gfx/font2.h"
#include "gfx/textures.h"
#include "gui/buttons.h"
#include "gui/default_fonts.h"
#include "gui/event_routing.h"
#include "gui/focus.h"
#include "gui/fonts.h"
#include "gui/form_layout.h"
#include "gui/painting.h"

#include <algorithm>

// The frame of an editor: its layout and its status. How cards move is deck_editor_moves.cpp.

namespace {

constexpr int message_statistics = 0x40000296;

constexpr int margin = 6;
constexpr int status_height = 34, least_status_width = 250, status_padding = 7;
constexpr Colour status_colour = {22, 27, 32};

void FindPanels(const GUIObject& window, std::vector<FramedValdrinCardListBox*>& panels)
{
    for (GUIObject* child : window.Children()) {
        if (auto* const panel = dynamic_cast<FramedValdrinCardListBox*>(child))
            panels.push_back(panel);
        else
            FindPanels(*child, panels);
    }
}

} // namespace

DeckEditorWindow::DeckEditorWindow(const char* icon, DeckPanels::Arrangement arrangement)
    : GUIBackdropWindow(CurGfxDevice->LoadTexture("backgrnd/menupop.tga"), 0, 0),
      Own(new DeckPanels(this, arrangement)),
      LargeCard(new LargeCardWindow), own_panels_{Own->Main, Own->Sideboard}
{
    Flags |= FlagDisabled;
    Icon = CurGfxDevice->LoadTexture(icon);
    AddChild(Own);
    AddChild(LargeCard);
}

void DeckEditorWindow::AddOnTop(GUIObject* control)
{
    AddChild(on_top_.emplace_back(control));
}

void DeckEditorWindow::AddStatisticsButton(bool with_formats)
{
    statistics_have_formats_ = with_formats;
    AddOnTop(AddAButton(0, 0, -1, message_statistics, StandardStatistics));
}

void DeckEditorWindow::OpenStatistics()
{
    if (!statistics_)
        statistics_ =
            new StatisticsWindow(Width / 3, Height / 3, Own->Deck, statistics_have_formats_);
    if (statistics_->Flags & FlagDisabled)
        ShowInFront(this, statistics_);
    GetDeckStatus();
}

void DeckEditorWindow::AddHelpButton()
{
    constexpr int width = 36;
    AddOnTop(AddAHelpButton(0, 0, width, "file:webhelp/deck_editor.htm"));
}

std::vector<DeckEditorWindow::Panel*> DeckEditorWindow::AllPanels() const
{
    std::vector<Panel*> panels;
    FindPanels(*this, panels);
    return panels;
}

void DeckEditorWindow::RefreshPanels()
{
    for (Panel* panel : AllPanels())
        panel->Refresh();
    Redraw();
}

std::string DeckEditorWindow::CountText(std::string_view english_label, int count, char colour)
{
    return SPrintF("@W%s @%c%d   ", GetString(english_label), colour, count);
}

void DeckEditorWindow::GetDeckStatus()
{
    const ValdrinDeck& deck = Own->Deck;
    const auto lands = std::ranges::count_if(deck.Main.Entries, [](const ValdrinCardEntry& entry) {
        return GetAttrValue(ATTR_LAND, 0, *entry.Record);
    });
    status_ = KeepDeck();
    if (!status_.IsSafe)
        StrAppend(status_.Heading, "  @R" + GetString("Not safe"));
    status_.Counts = SPrintF(
        "%s%s%s%s", CountText("Cards", deck.Main.NCopies()), CountText("Lands", int(lands)),
        CountText("Sideboard", deck.Sideboard.NCopies()), status_.Counts);
    const auto [x, y, width, height] = status_place_;
    RedrawRegion(x, y, x + width, y + height);
    if (statistics_)
        statistics_->FollowDeck();
}

// Returns where it ends.
int DeckEditorWindow::LayOutTop()
{
    int x = margin;
    for (GUIObject* control : on_top_) {
        control->X = x;
        control->Y = margin + (status_height - control->Height) / 2;
        x += control->Width + EditorGap;
    }
    status_place_ = {x, margin, Width - margin - x, status_height};
    if (status_place_.Width < least_status_width)
        status_place_ = {margin, margin + status_height, Width - 2 * margin, status_height};
    return status_place_.Y + status_height + margin;
}

void DeckEditorWindow::LayoutChildren()
{
    const int top = LayOutTop(), bottom = Height - margin;

    LargeCard->FollowScale();
    const int side_width = std::max(LargeCard->Width, SideWidth());
    LargeCard->X = margin + (side_width - LargeCard->Width) / 2;
    LargeCard->Y = top;

    const int below = top + LargeCard->Height + margin, right = 2 * margin + side_width;
    LayOutParts(
        {margin, below, side_width, bottom - below},
        {right, top, Width - margin - right, bottom - top});
    GUIBackdropWindow::LayoutChildren();
}

void DeckEditorWindow::DrawStatus(int x, int y) const
{
    const int left = x + status_place_.X, top = y + status_place_.Y;
    const int right = left + status_place_.Width - 1, bottom = top + status_place_.Height - 1;
    const NarrowClip clip(left, top, right, bottom);
    DrawWell(left, top, right, bottom, status_colour, 3);
    CurGfxDevice->LightenRect(left, bottom, status_place_.Width, 1);
    CurGfxDevice->LightenRect(right, top, 1, status_place_.Height);

    // Side by side where there is room, else in two lines.
    const std::string heading = "@W" + status_.Heading;
    const int room = status_place_.Width - 2 * status_padding;
    const int counts_width = MedFont->TextWidth(status_.Counts);
    if (MedFont->TextWidth(heading) + status_padding + counts_width <= room) {
        const int line = top + (status_height - MedFont->LineHeight) / 2;
        MedFont->Print(left + status_padding, line, heading);
        MedFont->Print(right - counts_width, line, status_.Counts);
    } else {
        MedFont->Print(left + status_padding, top + 1, heading);
        SmallFont->Print(left + status_padding, bottom - SmallFont->LineHeight - 1, status_.Counts);
    }
}

void DeckEditorWindow::DrawChildren(int x, int y)
{
    DrawStatus(x, y);
    GUIBackdropWindow::DrawChildren(x, y);
}

bool DeckEditorWindow::HandleKey(unsigned key, unsigned modifiers)
{
    if (key & GUIKey || MouseOwner)
        return false;
    if (key != '\n')
        return TakeKey(key, modifiers);
    MoveSelectedCardOn();
    return true;
}

bool DeckEditorWindow::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case MessageCardNameClicked:
        LargeCard->ShowCard(int(message.P1));
        return true;
    case MessageViewPressed:
        NotePlace(this); // Enter is for the chosen cards now
        for (Panel* panel : AllPanels())
            if (panel != message.P4)
                panel->ClearSelection();
        return true;
    case MessageOpenDisplayPreferences:
        OpenSettings(SettingsPage::Display);
        return true;
    case message_statistics:
        OpenStatistics();
        return true;
    case MessageViewChanged:
        GetDeckStatus();
        return true;
    case DeckEditDragContainer::MessageCardsDropped:
        return Drop(
            *static_cast<DeckEditDragContainer*>(message.P4), *static_cast<Panel*>(message.P3),
            int(message.P1), int(message.P2));
    case MessageMenuChosen:
        DoMoveMenuChoice(message.P1);
        return true;
    case MessageCardPointedAt:
    case MessageCardDoubleClicked:
    case MessageCardRightPressed:
    case MessageCardDragged:
        return HandleCardMessage(message);
    }
    return false;
}
