#pragma once

#include <cstdint>
#include <string>

// A message from the server.
struct ServerNotice {
    std::string Text;
    std::string HelpLink; // behind a help button; empty for none
    bool TooBusy;         // comes again and again: one box is enough
};

// What happens in a tournament, for its window on the task bar's line.
struct TournamentStatus {
    uint32_t TournamentID, RoomID, State;
    uint32_t EndTime; // of this state, in seconds since 1970; 0 takes the window away
    uint8_t Round;
};

// What the session asks of the client's windows. The client's shell implements it. Everything is
// called on the main thread; what the windows show besides stands in the session itself.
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

    // The player is out: loads the cards and builds all windows anew. Tells the player when the
    // connection was lost.
    virtual void ReturnToSignIn(bool lost) = 0;

    virtual void ShowNotice(const ServerNotice& notice) = 0;
    virtual void ShowTournament(const TournamentStatus& status) = 0;
};
