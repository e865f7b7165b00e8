#include "client/decks/deck_helpers.h"

#include "cards/card_database.h"
#include "client/decks/card_list_box.h"
#include "client/decks/statistics_window.h"
#include "client/decks/visual_deck_window.h"
#include "client/main_window.h"
#include "gui/buttons.h"
#include "gui/file_requestor.h"
#include "gui/tab_list.h"

#include <algorithm>
#include <ranges>

ConstructedEditorWindow& OpenDeckEditor(Player& player)
{
    player.OpenTab(MainWindow->ConstructedDeckEditor);
    return *MainWindow->ConstructedDeckEditor;
}

void LoadDeck(Player& player, const std::string& file)
{
    PresetFileAnswer = file;
    player.Click("Load");
}

Panel& PoolOf(const ConstructedEditorWindow& editor)
{
    const auto is_pool = [](GUIObject* child) {
        const auto* const panel = dynamic_cast<Panel*>(child);
        return panel && panel->Is == Panel::Pool;
    };
    return dynamic_cast<Panel&>(**std::ranges::find_if(editor.Children(), is_pool));
}

std::vector<int> CardIDsOf(const ValdrinCardList& list)
{
    std::vector<int> ids;
    for (const ValdrinCardEntry& entry : list.Entries)
        ids.push_back(entry.CardID);
    return ids;
}

Spot CardIn(Player& player, Panel& panel, std::string_view name)
{
    const auto has_name = [&](const ValdrinCardEntry* entry) {
        return entry && entry->Shown && CardnameFromId(entry->CardID) == name;
    };
    for (const TextLine* row : panel.Rows->Lines()) {
        if (!has_name(panel.EntryOf(row)))
            continue;
        panel.Rows->MakeLineVisible(row);
        const auto& rows = panel.Rows->Lines();
        const int below_top = int(std::ranges::find(rows, row) - rows.begin()) -
                              panel.Rows->FirstDisplayedVerticalElement();
        return {
            panel.Rows, 60,
            panel.Rows->TopExclusion() + below_top * panel.Rows->LineHeightPixels() + 5};
    }
    const std::vector<ValdrinCardEntry*> entries = EntriesFromTheBottomUp(panel.List);
    for (const ValdrinCardEntry* entry : std::views::reverse(entries)) {
        if (!has_name(entry))
            continue;
        panel.Pictures->ScrollTo(*entry);
        if (entry->CardPtr)
            return {entry->CardPtr, 20, 5};
    }
    player.GiveUp("The panel has no " + std::string(name));
}

Spot EmptyPlaceIn(const Panel& panel)
{
    return {panel.Pictures, panel.Pictures->Width - 3, panel.Pictures->Height - 3};
}

void SwitchView(Player& player, const Panel& panel)
{
    player.Click(player.The<GUIToggleButton>(&panel));
}

StatisticsWindow& OpenStatistics(Player& player)
{
    player.Click("Statistics");
    return *player.The<StatisticsWindow>();
}

void OpenStatisticsTab(Player& player, const StatisticsWindow& window, int tab)
{
    constexpr int tab_width = 71;
    player.Click({window.Tabs, tab * tab_width + tab_width / 2, 10});
}

std::string ShownCounts(Player& player)
{
    for (const std::string& text : player.ShownTexts())
        if (text.starts_with("Cards "))
            return text;
    return {};
}
