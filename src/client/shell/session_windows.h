#pragma once

#include "client/session/session_shell.h"
#include "gui/lifetime.h"

class GUISimpleDialogBox;
class LoginRetryWindow;

// Shows the player what the session says (client/session/session_shell.h).
class SessionWindows : public SessionShell {
public:
    // Loads the cards and opens the sign-in window, in place of all windows that there are.
    void OpenSignIn();

    void RedrawSignInStatus() override;
    void ShowNoConnection() override;
    void ShowRetryWindow(bool open) override;
    bool WantsToLogIn() override;
    void LoggedIn() override;
    void ReturnToSignIn(bool lost) override;
    void ShowNotice(const ServerNotice& notice) override;
    void ShowTournament(const TournamentStatus& status) override;
    void AskQuestion(uint32_t number, const std::string& text) override;
    void OpenVoiceChat(uint32_t user_id, const std::string& name) override;
    void CloseVoiceChat(uint32_t user_id) override;

private:
    GUIRef<LoginRetryWindow> retry_window_;
    GUIRef<GUISimpleDialogBox> too_busy_box_; // the last one
};
