#include "client/admin/administration_window.h"
#include "client/main_window.h"
#include "gui/string_gadget.h"
#include "tour/tour.h"

using namespace std::chrono_literals;

namespace {

void ShowAdministration(Player& player)
{
    player.SignIn();
    player.OpenTab(MainWindow->AdminWindow);
    player.Wait(12s);
    TakePicture(player);
    player.Click(player.Near<GUIStringGadget>("New User Name"));
    player.Type("newcomer\tsecret");
    player.Click("Create");
    player.RightClick("Torvald");
    TakePicture(player, "at_work");
    player.Click("Mute user");
    TakePicture(player, "mute");
}

const Station stations[] = {
    {"administration",
     ShowAdministration,
     {.Server = {"--account", "0x188"}, .Width = 1280, .Height = 800}},
};

} // namespace
