#include "client/duel/game_boxes.h"

#include "base/localised_text.h"
#include "client/main_window.h"
#include "client/shell/outer_main_window.h"
#include "client/window_messages.h"

GUISimpleDialogBox* OpenGameBox(GUIObject& target, uint32_t game_id, SimpleDialog dialog)
{
    dialog.Target = &target;
    dialog.GameID = int(game_id);
    return new GUISimpleDialogBox(OuterMainWindow, std::move(dialog));
}

void AskWhetherToAdjourn(GUIObject& window, uint32_t game_id)
{
    ActivateWindowAndOrBeep(&window, "sounds/chirp.wav"); // a modal box would keep the tab away
    OpenGameBox(
        window, game_id,
        {
            .Title = GetString("Message Window"),
            .Text = GetString("Your opponent asks if you want to complete this game at a later "
                              "time.  Do you agree? "),
            .Yes = MessageAdjournYes,
            .No = MessageAdjournNo,
            .HelpPage = "file:webhelp/adjourn.htm",
        });
    ActivateWindowAndOrBeep(nullptr, "sounds/challeng.wav");
}

void CloseGameBoxes(uint32_t game_id)
{
    for (GUISimpleDialogBox* box : DialogsOfGame(int(game_id)))
        Destroy(box);
}
