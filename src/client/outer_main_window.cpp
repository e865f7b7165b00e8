#include "client/outer_main_window.h"

#include "base/log.h"
#include "client/chat/voice_chat_window.h"
#include "client/main_window.h"
#include "client/tournaments/tournament_window.h"
#include "client/update/download_window.h"
#include "gfx/gfx_device.h"
#include "gui/fonts.h"
#include "gui/redraw.h"
#include "gui/task_bar.h"
#include "session/login_session.h"
#include "session/server_clock.h"

#include <algorithm>

GUIRef<ValdrinOuterMainWindow> OuterMainWindow;

namespace {

constexpr int line_height = 13, clock_width = 50;
constexpr int voice_width = 128, tournament_width = 180; // the latter at most

} // namespace

ValdrinOuterMainWindow::ValdrinOuterMainWindow()
    : GUIBackdropWindow(CurGfxDevice->LoadTexture("playarea/bigtile.tga"), 0, 0),
      clock_(new KestTimeClock), task_bar_(new GUIIconifiedTaskbar(0, 0))
{
    Flags |= FlagFollowsWindowSize;
    BottomBorder = line_height;
    MainWindow = new ValdrinMainWindow;
    task_bar_->Font = CardTextRenderingFonts[5];
    for (GUIObject* child : std::initializer_list<GUIObject*>{clock_, task_bar_, MainWindow})
        AddChild(child);
}

void ValdrinOuterMainWindow::ShowTournament(const TournamentStatus& status)
{
    if (TournMessageWindow* const shown = FindTournament(status.TournamentID)) {
        std::erase(tournaments_, shown);
        Log("TESLOG (%s) Deleting %d", Session.MyName.c_str(), int(status.TournamentID));
        Destroy(shown);
    }
    if (status.EndTime) {
        AddChildToHead(tournaments_.emplace_back(new TournMessageWindow(status)));
        tournaments_.back()->HandleTimerTick(); // its ticking goes on without a gap
    }
    LayOutScreen();
}

TournMessageWindow* ValdrinOuterMainWindow::FindTournament(uint32_t id) const
{
    for (TournMessageWindow* window : tournaments_)
        if (window->Status.TournamentID == id)
            return window;
    return nullptr;
}

void ValdrinOuterMainWindow::UpdateClock()
{
    clock_->HandleTimerTick();
}

void ValdrinOuterMainWindow::LayoutChildren()
{
    Width = GfxDevice::Width;
    Height = GfxDevice::Height;
    MainWindow->Width = Width;
    MainWindow->Height = Height - line_height;

    // Beside the task bar's buttons, from right to left
    int right = Width;
    const auto place = [&](GUIObject* object, int width) {
        right -= width;
        object->PlaceAt({right, Height - line_height, width, line_height});
    };
    place(clock_, clock_width);
    MainWindow->SignIn ? clock_->Disable() : clock_->Enable();
    if (VoiceWindow) {
        right -= 1;
        place(VoiceWindow, voice_width);
        right -= 1;
    }
    const int room = VoiceWindow ? 230 : 360;
    for (TournMessageWindow* window : tournaments_)
        place(window, std::min(room / int(tournaments_.size()), tournament_width));
    TaskBarMessageWidth = clock_->X - right;
    right = Width;
    place(task_bar_, Width);
    if (DownloadWin) {
        DownloadWin->Y = task_bar_->Y;
        if (!DownloadWin->IsHidden())
            DownloadWin->BringToFront();
    }
    GUIBackdropWindow::LayoutChildren();
}

bool ValdrinOuterMainWindow::HandleMessage(const GUIMessage& message)
{
    return RouteMainWindowMessage(message);
}
