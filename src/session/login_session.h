#pragma once

#include "net/packet_types.h"
#include "session/packet_receiver.h"
#include "session/packet_sender.h"
#include "session/session_shell.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// How far signing in has come. The sign-in window has a text for each step.
enum class SignInStep { None, Connecting, SendingLogIn, LoadingCollection, Accepted, Complete };

// Bits of LoginSession::AccountFlags.
constexpr uint32_t AccountIsAdministrator = 0x8; // may make accounts and restore games
constexpr uint32_t AccountBuysInStore = 0x10;    // on its web page, not through the client
constexpr uint32_t AccountManagesEvents = 0x20;
constexpr uint32_t AccountIsModerator = 0x40; // may kick and mute
constexpr uint32_t AccountSeesUserIDs =
    AccountIsAdministrator | AccountIsModerator; // either of them
constexpr uint32_t AccountHasAdminPage = 0x80;
constexpr uint32_t AccountReplaysAnyGame = 0x100;
constexpr uint32_t AccountWritesInAllRooms = 0x200;
constexpr uint32_t AccountIsForTests = 0x400;
constexpr uint32_t AccountHasSupplement = 0x800; // its owner may use the cards of the supplement
constexpr uint32_t AccountDeletesClans = 0x1000;
constexpr uint32_t AccountMayNotTrade = 0x2000;
constexpr uint32_t AccountSetsEventPrices = 0x10000;

// The session with a login server, from signing in to signing out.
//
// A lost connection doesn't end it: for two minutes the session tries to come back, and then both
// sides send again what the other has missed.
//
// Everything belongs to the main thread, except for HandleDatagramToLoginServer.
class LoginSession {
public:
    // The client's windows, set before anything else happens.
    SessionShell* Shell = nullptr;

    // Sends what began as Packet(type). Any thread.
    void HandleDatagramToLoginServer(const ByteWriter& packet) { sender_.Send(packet.Written()); }

    // Handles what has come from the server and what is due by the clock. The main loop calls it in
    // each pass, and makes one at least twice a second.
    void DoPass();

    // The servers to sign in to, which take turns: the one that the player has named, or those of
    // servers.txt.
    void ChooseServers(const std::string& named = "");

    // Connects to the next server and signs in. False when this is not the time to do so.
    bool LogOn(std::string_view name, std::string_view password);

    // No longer waits for servers that are too busy.
    void CancelRetry();

    // The server has told the player why it refuses the log-in.
    void TakeRefusal(bool too_busy);

    // The player leaves. The next pass goes back to the sign-in window.
    void LogOut();

    // For the program's end. Shut may come after a fatal error, even one in the midst of sending.
    void SendLogOut();
    void Shut() { receiver_.StopThread(); }

    // For the sign-in window and the one that waits for busy servers.
    SignInStep SignInStatus = SignInStep::None;
    void SetSignInStatus(SignInStep status);
    std::string NewServerAddress;
    int SecondsToRetry() const; // below 1 while it connects

    // Whether there is a line to the server right now.
    bool IsConnected() const;

    // The time that a lost connection has left to come back, or nothing when none is lost.
    std::optional<int> SecondsToReconnect() const;

    // The player.
    bool IsLoggedIn = false;
    std::string MyName;
    uint32_t MyUserID = 0;
    uint32_t AccountFlags = 0;
    uint16_t MyRoomID = 0;    // where the server has put them
    uint16_t StartRoomID = 0; // where they have gone since; 0 for nowhere
    int MyAvatar = 0;
    uint8_t MyAvatarOverlayFlags = 0;
    std::vector<int> AnimAvatars; // the avatars that they may choose from
    std::string DownloadUrl;

    // How the connection is read while the player is logged in: on a thread, or slowly on a thread.
    bool Be_MultiThreaded = true;
    bool SimulateASlowConnection = false;

private:
    void Dispatch(ByteView packet);
    void SendLogIn();
    void AcceptLogIn(ByteView packet);
    void ReadAccount(ByteView packet);
    void FollowRedirect(ByteView packet);
    void WaitForBusyServers();

    void Connect();
    void HandleLoss();
    void EndCountdown();
    enum class Return { SessionOnly, ToSignIn, ToSignInAfterLoss };
    void RevertToSignInState(Return way);

    void Reconnect();
    void AskToGoOn();
    void GoOn(ByteView answer);

    PacketSender sender_;
    PacketReceiver receiver_{sender_};

    std::vector<std::string> servers_;
    uint8_t next_server_ = 0;
    uint16_t port_ = 0;
    bool redirected_ = false; // the server was named by another one
    std::string password_;    // as it is sent: a digest
    bool logging_out_ = false;
    int64_t countdown_start_ = 0; // 0 while no busy server is waited for

    Rijndael::Key session_key_{}; // of the connection on which the log-in was accepted

    struct Reconnection {
        std::unique_ptr<RealTCPConnection> Connection; // the one that is being tried
        int64_t Start = 0;                             // 0 while nothing is lost
        int64_t TryStart = 0, PauseStart = 0;
        bool First = true; // since the log-in: it begins without a pause
    } reconnection_;
};

extern LoginSession Session;
