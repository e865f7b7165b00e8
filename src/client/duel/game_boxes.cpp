#include "client/duel/game_boxes.h"

#include "base/localised_text.h"
#include "client/main_window.h"
#include "client/message_boxes.h"
#include "client/window_messages.h"

void AskWhetherToAdjourn(GUIObject& window, uint32_t game_id)
{
    ActivateWindowAndOrBeep(&window, "sounds/chirp.wav"); // a modal box would keep the tab away
    OpenBox({
        .Text = GetString("Your opponent asks if you want to complete this game at a later "
                          "time.  Do you agree? "),
        .Yes = MessageAdjournYes,
        .No = MessageAdjournNo,
        .HelpPage = "file:webhelp/adjourn.htm",
        .Target = &window,
        .GameID = int(game_id),
    });
    ActivateWindowAndOrBeep(nullptr, "sounds/challeng.wav");
}

void CloseGameBoxes(uint32_t game_id)
{
    for (GUISimpleDialogBox* box : DialogsOfGame(int(game_id)))
        Destroy(box);
}
