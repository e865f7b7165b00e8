#include "client/duel/game_boxes.h"

#include "client/shell/outer_main_window.h"

GUISimpleDialogBox* OpenGameBox(GUIObject& target, uint32_t game_id, SimpleDialog dialog)
{
    dialog.Target = &target;
    dialog.GameID = int(game_id);
    return new GUISimpleDialogBox(OuterMainWindow, std::move(dialog));
}

void CloseGameBoxes(uint32_t game_id)
{
    for (GUISimpleDialogBox* box : DialogsOfGame(int(game_id)))
        Destroy(box);
}
