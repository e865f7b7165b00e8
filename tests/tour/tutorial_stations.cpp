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

// The layouts that the practice script has no use for.
void SeePicturePopups(Player& player)
{
    player.SignIn();
    StartScript(player, R"((SETPREFS "scripts/tutorial.cfg")
        (POPUPQUERY "Which of these three cards stays on the table and fights for you?"
            "tutorial/welcome.png"
            ("The land" "The creature" "The spell" "None of them: a goat fights only for itself" 2)
            ("Right" "tutorial/welcome.png") ("No, it is the goat in the middle." "tutorial/welcome.png" 4)))");
    TakePicture(player, "question");
    DoAsTold(player);
    TakePicture(player, "beside");
}

const Station stations[] = {
    {"tutorial", TakeTheTutorial, {.Server = {"--duel", "tutorial"}}},
    {"tutorial_pictures", SeePicturePopups},
};

} // namespace
