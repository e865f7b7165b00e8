#pragma once

#include "base/bytes.h"

// What signing in and out asks of the rest of the client. The client's shell implements it.
// Everything is called on the main thread; what the windows show besides stands in the session
// itself.
class SessionShell {
public:
    virtual ~SessionShell() = default;

    // Session.SignInStatus has changed.
    virtual void RedrawSignInStatus() = 0;

    // No server answers where the player wants to sign in.
    virtual void ShowNoConnection() = 0;

    // Opens or closes the window with Session.SecondsToRetry.
    virtual void ShowRetryWindow(bool open) = 0;

    // Asked before a log-in counts. The test player that does nothing but sign in again and again
    // says no: then the session connects anew.
    virtual bool WantsToLogIn() = 0;

    // The player is in: the sign-in window makes room for the others.
    virtual void LoggedIn() = 0;

    // A packet that isn't the session's own.
    virtual void HandlePacket(ByteView packet) = 0;

    // Whatever belongs to the session goes. Comes at every end, also when the windows stay, and
    // before each attempt to sign in. What is sent now still precedes the log-out.
    virtual void EndSession() = 0;

    // The player is out: loads the cards and builds all windows anew. Tells the player when the
    // connection was lost.
    virtual void ReturnToSignIn(bool lost) = 0;
};
