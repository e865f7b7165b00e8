#pragma once

#include "gui/lifetime.h"
#include "session/session_shell.h"

class LoginRetryWindow;

// Does what the session asks (session/session_shell.h). Here stands what the subjects do at
// a log-in and at the end of a session.
class SessionWindows : public SessionShell {
public:
    // Loads the cards and opens the sign-in window, in place of all windows that there are.
    void OpenSignIn();

    void RedrawSignInStatus() override;
    void ShowNoConnection() override;
    void ShowRetryWindow(bool open) override;
    bool WantsToLogIn() override;
    void LoggedIn() override;
    void HandlePacket(ByteView packet) override;
    void EndSession() override;
    void ReturnToSignIn(bool lost) override;

private:
    GUIRef<LoginRetryWindow> retry_window_;
};
