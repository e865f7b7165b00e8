#include "base/text_format.h"
#include "client/tutorial/pupil.h"
#include "tour/tour.h"

namespace {

void TakeTheTutorial(Player& player)
{
    player.SignIn();
    player.WaitUntilNothingMoves();
    for (int lesson = 1; !PlayWindows.empty(); ++lesson) {
        TakePicture(player, StringPrintF("%02d", lesson));
        DoAsTold(player);
    }
}

const Station stations[] = {
    {"tutorial", TakeTheTutorial, {.Server = {"--duel", "tutorial"}}},
};

} // namespace
