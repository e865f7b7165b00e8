#include "client/update/download_window.h"
#include "client/update/scripted_web.h"
#include "client/update/updates.h"
#include "gui/buttons.h"
#include "tour/tour.h"

namespace {

void ShowDownload(Player& player)
{
    ScriptedWeb::Answer half_way = ScriptedWeb::File(std::string(1000, 'x'));
    half_way.Text.resize(half_way.Text.size() - 380);
    half_way.Closes = false;
    ScriptedWeb::Join(player.TheServer()).Answers["/webhelp/draft_night.htm"] = half_way;
    player.SignIn();
    SessionDownloads()->AddNewDownload({"webhelp\\draft_night.htm"});
    player.UntilShown("62%");
}

void ShowDownloadErrors(Player& player)
{
    player.SignIn();
    for (const char* name :
         {"cardpics\\new\\09001.png", "webhelp\\rumours.htm", "sounds\\horn.wav"})
        SessionDownloads()->AddNewDownload({name});
    player.UntilShown("Welcome!");
    player.Click(player.The<GUIButton>(player.The<DownloadWindow>()));
    player.Click("Next");
}

const Station stations[] = {
    {"download", ShowDownload},
    {"download_errors", ShowDownloadErrors},
};

} // namespace
