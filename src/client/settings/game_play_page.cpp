#include "client/settings/game_play_page.h"

#include "base/process.h"
#include "client/main_window.h"
#include "client/settings/choice_box.h"
#include "client/window_messages.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gui/default_fonts.h"
#include "gui/fonts.h"
#include "preferences/preferences.h"

namespace {

using Page = GamePlayPreferencesWindow;

constexpr int message_default = 0x4000006F;

// By their bits.
constexpr struct {
    const char* Name;
    int Icon;
} steps[] = {
    {"Upkeep", 2},
    {"Draw", 3},
    {"Main (precombat)", 4},
    {"Beginning of combat", 6},
    {"Declare attackers", 7},
    {"Declare blockers", 8},
    {"Combat damage", 9},
    {"End of combat", 10},
    {"Main (postcombat)", 11},
    {"End of turn", 13},
    {"Cleanup", 14},
};
constexpr int step_count = std::size(steps);
constexpr uint32_t main_phases = 1 << 2 | 1 << 8, blockers = 1 << 5, end_of_turn = 1 << 9;

// The two columns of stops.
constexpr struct Turn {
    const char* Title;
    int TitleX, X;
    uint32_t RestorablePrefs::*Stops;
    uint32_t DefaultStops;
    int FirstMessage;
} turns[] = {
    {"Your Turn", 10, 18, &RestorablePrefs::MyTurnStops, main_phases | blockers,
     Page::MessageMyStop},
    {"Other Players' Turns", 126, 176, &RestorablePrefs::OthersTurnStops, blockers | end_of_turn,
     Page::MessageOthersStop},
};

constexpr int stops_top = 58, stop_size = 28;
constexpr int yields_x = 290, yields_top = 40, yield_names_x = 310, yield_names_width = 220;
constexpr size_t most_yields = 25;

uint32_t MaskOf(const AutoYieldNode& yield)
{
    return 1u << (yield.Bit - 1);
}

void TakeDefaults()
{
    for (const Turn& turn : turns)
        GlobalPrefs.*turn.Stops = turn.DefaultStops;
    GlobalPrefs.AutoYields = 0;
    for (const AutoYieldNode& yield : AutoYieldList)
        if (yield.InitialState)
            GlobalPrefs.AutoYields |= MaskOf(yield);
}

// False if the message is of no stop and no yield.
bool Flip(int message)
{
    for (const Turn& turn : turns) {
        if (message >= turn.FirstMessage && message < turn.FirstMessage + step_count) {
            GlobalPrefs.*turn.Stops ^= 1u << (message - turn.FirstMessage);
            return true;
        }
    }
    const size_t yield = size_t(message) - Page::MessageYield;
    if (yield >= AutoYieldList.size())
        return false;
    GlobalPrefs.AutoYields ^= MaskOf(AutoYieldList[yield]);
    return true;
}

} // namespace

GamePlayPreferencesWindow::GamePlayPreferencesWindow()
    : SettingsPageWindow("icons/igameply.tga", "file:webhelp/game_prefs.htm")
{
    auto* const defaults = new GUIButton(0, 0, ButtonWidth, "Default", message_default);
    defaults->HelpString = "Default";
    AddButton(defaults);
    AddStops();
    AddYields();
}

void GamePlayPreferencesWindow::AddStops()
{
    for (int step = 0; step < step_count; ++step) {
        const std::string icon = StringPrintF("icons/status%02d.tga", steps[step].Icon);
        const int y = stops_top + step * stop_size;
        for (const Turn& turn : turns)
            AddChild(NewPictureButton(turn.X, y, icon, turn.FirstMessage + step));
    }
}

void GamePlayPreferencesWindow::AddYields()
{
    if (AutoYieldList.size() > most_yields)
        Fail("maxed out generated yield buttons -- up the count!");
    int y = yields_top, message = MessageYield;
    for (const AutoYieldNode& yield : AutoYieldList) {
        const auto is_on = [mask = MaskOf(yield)] { return (GlobalPrefs.AutoYields & mask) != 0; };
        AddChild(new ChoiceBox(yields_x, y, message++, is_on));
        YieldLabel& label = yield_labels_.emplace_back(yield.Name, y);
        y += SmallFont->TextSizeAndWrap(label.Text, yield_names_width).Height + 2;
    }
}

void GamePlayPreferencesWindow::Apply()
{
    for (const Turn& turn : turns)
        GlobalPrefs.*turn.Stops &= (1u << step_count) - 1;
    uint32_t named = 0;
    for (const AutoYieldNode& yield : AutoYieldList)
        named |= MaskOf(yield);
    GlobalPrefs.AutoYields &= named;
}

bool GamePlayPreferencesWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code == message_default)
        TakeDefaults();
    else if (!Flip(message.Code))
        return SettingsPageWindow::HandleMessage(message);
    Apply();
    Redraw();
    Send(MainWindow, {.Code = MessageGamePreferencesChanged});
    return true;
}

void GamePlayPreferencesWindow::DrawTexts(int x, int y) const
{
    MedFont->Print(x + 76, y + 10, "@W@zSet Stops");
    for (const Turn& turn : turns)
        MedFont->PrintF(x + turn.TitleX, y + 38, "@W@z%s", turn.Title);
    for (int step = 0; step < step_count; ++step) {
        const int top = y + stops_top + step * stop_size;
        SmallFont->PrintF(x + 50, top + 6, "@W@z%s", steps[step].Name);
        for (const Turn& turn : turns)
            if (!(GlobalPrefs.*turn.Stops & 1u << step))
                CurGfxDevice->DarkenRect(x + turn.X, top, stop_size, stop_size);
    }
    for (const YieldLabel& label : yield_labels_)
        SmallFont->PrintF(x + yield_names_x, y + label.Y, "@W@z%s", label.Text);
}
