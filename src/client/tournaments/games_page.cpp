#include "client/tournaments/games_page.h"

#include "base/localised_text.h"
#include "client/duel/duels.h"
#include "gui/buttons.h"
#include "gui/columnar_text_box.h"
#include "gui/form_layout.h"
#include "gui/time_compare.h"
#include "gui/toolkit_messages.h"
#include "net/packet_types.h"
#include "session/number_packets.h"

#include <algorithm>

namespace {

constexpr int button_width = 110, gap = 2;
constexpr int units_in_width = 34, date_column = 1;

// What a line knows of its game.
constexpr auto game_id = &TextLine::Data, completed = &TextLine::Data2, date = &TextLine::Data4;

bool CanReplay(const TextLine* line)
{
    return line && line->*completed;
}

bool CanRestore(const TextLine* line)
{
    return line && !(line->*completed) && !FindDuel(uint32_t(line->*game_id));
}

void AskForGame(const TextLine* line)
{
    if (!CanReplay(line) && !CanRestore(line))
        return;
    const PacketKind request = CanReplay(line) ? PacketReplayGame : PacketResumeGame;
    SendNumber(request, uint32_t(line->*game_id));
}

} // namespace

GameDisplayWindow::GameDisplayWindow(int width)
    : RecordPage("icons/igames.tga"),
      restore_(new GUIButton(0, 0, button_width, "Restore", MessageRestore)),
      replay_(new GUIButton(0, 0, button_width, "Replay", MessageReplay)),
      help_(AddAHelpButton(0, 0, button_width, "file:webhelp/mygames.htm"))
{
    constexpr Column columns[] = {
        {"Game #", 4},   {"Date", 10, TimeCompare},
        {"# Plyrs", 3},  {"Winner(s)", 4},
        {"Players", 10}, {"Type", 5},
        {"Format", 7},   {"Status", 4},
    };
    restore_->HelpString = GetString("Continue Game");
    replay_->HelpString = GetString("Watch Replay");
    for (GUIObject* button : {restore_, replay_, help_})
        AddChild(button);
    table_ = AddTable(columns, width / units_in_width);
}

void GameDisplayWindow::RebuildGameBox(std::span<const GameInfo> games)
{
    ColumnarSettings as_left;
    table_->SaveSettings(as_left, game_id);
    table_->BeginUpdate();
    table_->ClearText();
    for (const GameInfo& game : games) {
        if (!game.HasOpponents())
            continue;
        TextLine* const line = table_->AddLineAtBottom(GameLineText(game), game.ID);
        line->*completed = game.Completed != 0;
        line->*date = game.Date;
    }
    table_->EndUpdate();
    table_->RestoreSettings(as_left, game_id);
    OfferButtons();
}

void GameDisplayWindow::SortByDate()
{
    table_->SortBy(date_column, 0);
}

void GameDisplayWindow::ClearSelection()
{
    table_->ResetAllSelections();
    OfferButtons();
}

const TextLine* GameDisplayWindow::SelectedLine() const
{
    const auto line = std::ranges::find(table_->Lines(), true, &TextLine::Selected);
    return line == table_->Lines().end() ? nullptr : *line;
}

void GameDisplayWindow::OfferButtons()
{
    CanReplay(SelectedLine()) ? replay_->Enable() : replay_->Disable();
    CanRestore(SelectedLine()) ? restore_->Enable() : restore_->Disable();
    Redraw();
}

void GameDisplayWindow::LayoutChildren()
{
    for (GUIObject* button : {restore_, replay_})
        PlaceButtons(*this, {help_, button}, {.Right = gap, .Bottom = gap, .Between = gap});
    table_->PlaceAt({0, 0, Width, help_->Y - gap});
    RecordPage::LayoutChildren();
}

bool GameDisplayWindow::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case MessageLineDoubleClicked:
        AskForGame(static_cast<TextLine*>(static_cast<GUIObject*>(message.P4)));
        return true;
    case MessageRestore:
    case MessageReplay:
        AskForGame(SelectedLine());
        return true;
    case MessageLinePressed:
    case MessageLineRightPressed:
    case MessageLineSelectedByKey:
    case MessageNoLinePressed:
        OfferButtons();
        return true;
    }
    return false;
}
