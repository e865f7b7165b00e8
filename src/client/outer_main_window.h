#pragma once

#include "gui/backdrop_window.h"

#include <vector>

class BuddyListWindow;
class DownloadErrorReportingWindow;
class DownloadWindow;
class GUIIconifiedTaskbar;
class KestTimeClock;
class TournMessageWindow;
class VoiceChatStatusWindow;
struct TournamentStatus;

// All that the player sees: the main window, and below it the task bar's line with the clock and
// the status of tournaments. Dialog boxes and loose windows are its children. Every return to the
// sign-in window makes it anew.
class ValdrinOuterMainWindow : public GUIBackdropWindow {
public:
    ValdrinOuterMainWindow();

    GUIRef<VoiceChatStatusWindow> VoiceWindow;           // null when the player talks with nobody
    GUIRef<BuddyListWindow> BuddyList;                   // null until the server has sent one
    GUIRef<DownloadWindow> DownloadWin;                  // null before the log-in
    GUIRef<DownloadErrorReportingWindow> DownloadErrors; // null unless it is open

    // Shows what happens in a tournament, in place of what was shown of it.
    void ShowTournament(const TournamentStatus& status);
    TournMessageWindow* FindTournament(uint32_t id) const; // or null

    // The server has told its time.
    void UpdateClock();

    void LayoutChildren() override;

protected:
    ~ValdrinOuterMainWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    KestTimeClock* const clock_;
    GUIIconifiedTaskbar* const task_bar_;
    std::vector<TournMessageWindow*> tournaments_;
};

extern GUIRef<ValdrinOuterMainWindow> OuterMainWindow;
