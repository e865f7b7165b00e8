#include "client/tutorial/pupil.h"

#include "base/fail.h"
#include "client/duel/question.h"
#include "client/test_server.h"
#include "gui/buttons.h"
#include "gui/pop_up_menu.h"
#include "practice/server/serve_duels.h"

#include <filesystem>
#include <fstream>

namespace {

void UseCard(Player& player, const AwaitedInput& awaited)
{
    ValdrinCardWindow* const card = FindNamedCard(TheDuel(), awaited.Card, Halves::Counted);
    if (!card)
        player.GiveUp("the awaited card isn't there: " + awaited.Card.Name);
    if (awaited.Drag == AwaitedInput::AtCard)
        return player.Drag(card, FindNamedCard(TheDuel(), awaited.Target, Halves::Counted));
    if (awaited.Drag != AwaitedInput::Nothing)
        return player.Drag(card, FaceOf(awaited.Drag == AwaitedInput::AtOpponent));
    player.Click(card);
    if (awaited.MenuEntry != 0)
        player.Click(Spot("Add").In(player.The<GUIMenuObject>()).Nth(awaited.MenuEntry - 1));
}

Spot ItemOf(const AwaitedInput& awaited)
{
    PlayerStatusWindow* const panel = PanelOf(awaited.Seat);
    const int x = panel->Width * 4 / 5;
    for (int y = 0; y < panel->Height; ++y)
        if (panel->GUIObjectType(panel->AbsoluteX() + x, panel->AbsoluteY() + y) == awaited.ClickId)
            return {panel, x, y + 4};
    return panel;
}

} // namespace

Tutorial& TheTutorial()
{
    auto* const tutorial = dynamic_cast<Tutorial*>(&TheDuel().Script());
    if (!tutorial)
        Fail("the duel is no tutorial");
    return *tutorial;
}

ScriptPopupDialog* ThePopup(Player& player)
{
    const std::vector<ScriptPopupDialog*> shown = player.All<ScriptPopupDialog>(&TheDuel());
    return shown.empty() ? nullptr : shown[0];
}

void InstallScript(uint32_t number, const std::string& commands)
{
    std::filesystem::create_directories("scripts");
    std::ofstream("scripts/" + std::to_string(number) + ".scr") << "(" << commands << ")";
}

void StartTutorial(Player& player, uint32_t number)
{
    Server& server = player.TheServer();
    server.Get<practice::Duels>().StartTutorial(*server.SignedInUsers().at(0), number);
    player.Settle();
    player.WaitUntilNothingMoves();
}

void StartScript(Player& player, const std::string& commands)
{
    static uint32_t number = 100;
    InstallScript(++number, commands);
    StartTutorial(player, number);
}

void DoAsTold(Player& player, int answer)
{
    const AwaitedInput awaited = TheTutorial().Script.Awaited();
    switch (awaited.WaitFor) {
    case WaitForClick:
        player.Click(ThePopup(player)->OKButton);
        break;
    case WaitForButton:
        player.Click(ThePopup(player)->AnswerButtons.at(answer));
        break;
    case WaitForCard:
        UseCard(player, awaited);
        break;
    case WaitForCard | WaitForClick:
        player.Click(ItemOf(awaited));
        break;
    case WaitForCard | WaitForButton:
        player.Click(awaited.ClickId == PromptNo ? "No" : "OK");
        break;
    default:
        player.GiveUp("the script doesn't wait for the player");
    }
    if (!PlayWindows.empty())
        player.WaitUntilNothingMoves();
}
