#include "session/login_session.h"

#include "base/fail.h"
#include "base/files.h"
#include "base/log.h"
#include "base/md5.h"
#include "base/process.h"
#include "base/text_edit.h"
#include "base/text_format.h"
#include "gui/event_routing.h"
#include "session/my_profile.h"
#include "session/packet_table.h"
#include "session/passwords.h"
#include "session/user_files.h"

#include <algorithm>
#include <ctime>
#include <utility>

LoginSession Session;

namespace {

constexpr uint16_t login_port = 9896;
constexpr char default_server[] = "127.0.0.1";
constexpr char servers_file[] = "servers.txt";
constexpr size_t most_servers = 11;

constexpr int longest_silence = 60, retry_countdown = 30; // seconds

// None when the list holds anything else than names.
std::vector<std::string> ServersIn(const std::string& file)
{
    const Bytes list = ReadFile(file).value_or(Bytes());
    std::string_view names(reinterpret_cast<const char*>(list.data()), list.size());
    std::vector<std::string> servers;
    for (std::string name; StrTok(names, " \t\r\n", name);) {
        if (!std::ranges::all_of(name, [](char letter) { return letter > ' ' && letter < 0x7F; })) {
            Log("%s is damaged", file.c_str());
            return {};
        }
        servers.push_back(name);
    }
    return servers;
}

// Name and password stay: a redirect and a busy server need them once more.
void ForgetAccount(LoginSession& session)
{
    session.IsLoggedIn = false;
    session.MyUserID = session.AccountFlags = 0;
    session.MyRoomID = session.StartRoomID = 0;
    session.MyAvatar = session.MyAvatarOverlayFlags = 0;
    session.AnimAvatars.clear();
    session.DownloadUrl.clear();
}

} // namespace

void LoginSession::DoPass()
{
    if (logging_out_)
        return RevertToSignInState(Return::ToSignIn);

    for (Bytes packet; !(packet = receiver_.NextPacket()).empty();)
        Dispatch(packet);

    if (RealTCPConnection* const connection = sender_.Connection()) {
        const int64_t silence = platform::WallTime() - receiver_.LastPacketTime;
        if (silence > longest_silence)
            connection->Flags |= ConnectionClosed;
        if (connection->Flags & ConnectionClosed)
            HandleLoss();
    } else if (countdown_start_ && SecondsToRetry() < 1) {
        Connect();
    }
}

void LoginSession::ChooseServers(const std::string& named)
{
    next_server_ = platform::WallTime() & 3;
    servers_ = ServersIn(servers_file);
    if (servers_.empty() || servers_.size() > most_servers)
        if (auto given = ServersIn(GetCDPath() + servers_file); !given.empty())
            servers_ = std::move(given);
    if (servers_.size() > most_servers)
        Fail("MasterServerAddressName array needs to be larger!@!@!@!");
    if (!named.empty())
        servers_ = {named};
    else if (servers_.empty())
        servers_ = {default_server};
}

bool LoginSession::LogOn(std::string_view name, std::string_view password)
{
    if (countdown_start_)
        return false;
    if (IsLoggedIn) {
        Log("Either rying to Login While Logged!!!");
        return false;
    }
    RevertToSignInState(Return::SessionOnly);
    MyName = name;
    const bool is_digest = password.size() > DigestMark.size() && password.starts_with(DigestMark);
    password_ = is_digest ? password.substr(DigestMark.size()) : ConvertStringToMD5(password);
    NewServerAddress = servers_[next_server_++ % servers_.size()];
    port_ = login_port;
    redirected_ = false;
    Log("Trying to connect to server %s", NewServerAddress.c_str());
    Connect();
    return true;
}

void LoginSession::CancelRetry()
{
    if (!countdown_start_)
        return;
    RevertToSignInState(Return::SessionOnly);
    EndCountdown();
}

void LoginSession::TakeRefusal(bool too_busy)
{
    SetSignInStatus(SignInStep::None);
    if (!too_busy)
        CancelRetry(); // trying again would only be refused again
}

bool LoginSession::IsConnected() const
{
    return sender_.Connection() && !(sender_.Connection()->Flags & ConnectionClosed);
}

void LoginSession::LogOut()
{
    logging_out_ = true;
    WakeUpGUIMessageHandler();
}

void LoginSession::SendLogOut()
{
    HandleDatagramToLoginServer(Packet(PacketLogOut).At(20).Text(""));
}

int LoginSession::SecondsToRetry() const
{
    return int(countdown_start_ + retry_countdown - platform::WallTime());
}

void LoginSession::Dispatch(ByteView packet)
{
    using Self = LoginSession&;
    static constexpr PacketRow<void (*)(Self, ByteView)> own[] = {
        {PacketLoginAck, 532, [](Self self, ByteView account) { self.AcceptLogIn(account); }},
        {PacketLoadingCollection, 12,
         [](Self self, ByteView) { self.SetSignInStatus(SignInStep::LoadingCollection); }},
        {PacketRedirect, 18, [](Self self, ByteView redirect) { self.FollowRedirect(redirect); }},
        {PacketServersBusy, 12, [](Self self, ByteView) { self.WaitForBusyServers(); }},
        {PacketLoginAccepted, 12,
         [](Self self, ByteView) { self.SetSignInStatus(SignInStep::Accepted); }},
        {PacketEncryptionKey, 12, [](Self self, ByteView) { self.SendLogIn(); }},
    };
    if (const auto handle = FindPacketHandler(own, packet))
        handle(*this, packet);
    else
        Shell->HandlePacket(packet);
}

void LoginSession::SendLogIn()
{
    if (IsLoggedIn)
        return;
    constexpr uint32_t build = 962;
    const std::time_t now = platform::WallTime();
    const std::tm& local = *std::localtime(&now);
    ByteWriter packet = Packet(PacketLogIn);
    packet.U32(build).Text(MyName, 30).Text(password_, 34).U16(StartRoomID);
    packet.At(84).U32(((local.tm_mday * 24 + local.tm_hour) * 60 + local.tm_min) * 60);
    packet.U8(redirected_).At(92);
    HandleDatagramToLoginServer(packet);
    SetSignInStatus(SignInStep::SendingLogIn);
}

void LoginSession::AcceptLogIn(ByteView packet)
{
    if (!IsLoggedIn && !Shell->WantsToLogIn())
        return Connect();
    session_key_ = sender_.Connection()->Key();
    EndCountdown();
    if (!IsLoggedIn) {
        IsLoggedIn = true;
        sender_.Restart(true);
        next_server_ = 0;
        redirected_ = false;
        ReadAccount(packet);
        SetSignInStatus(SignInStep::Complete);
        Shell->LoggedIn();
    }
    if (IsLoggedIn && Be_MultiThreaded) // the shell handles events during the log-in
        receiver_.StartThread(SimulateASlowConnection);
}

void LoginSession::ReadAccount(ByteView packet)
{
    constexpr int most_avatars = 50;
    ByteReader reader(packet);
    MyUserID = reader.At(12).U32();
    MyAvatar = reader.U8() * 1000;
    const uint8_t overlays = reader.U8();
    MyAvatarOverlayFlags = (overlays & 0x80 ? 1 : 0) | (overlays & 0x40 ? 2 : 0);
    MyRoomID = reader.U16();
    AccountFlags = reader.U32();
    const int avatars = std::min<int>(reader.U8(), most_avatars);
    MyName = reader.At(29).Text(30);
    UserInFileNames = FileNameOfUser(MyName);
    DownloadUrl = reader.At(59).Text(255);
    AnimAvatars.clear();
    for (const uint8_t avatar : reader.At(159).Raw(avatars))
        AnimAvatars.push_back(avatar * 1000);
    MyProfile.Update(reader.At(209));

    // Behind the address stands where the patcher's list is.
    const size_t address_end = DownloadUrl.find('@');
    if (address_end == DownloadUrl.npos)
        Log("bad download url from master");
    else
        DownloadUrl.resize(address_end);

    if (!SaveFile("lastlogin.txt", ByteWriter().Text(MyName).Written()))
        Log("lastlogin.txt cannot be written");
}

void LoginSession::FollowRedirect(ByteView packet)
{
    ByteReader reader(packet);
    const uint16_t port = reader.At(12).U16();
    const NodeAddress address = reader.Array<4>();
    EndCountdown();
    RevertToSignInState(IsLoggedIn ? Return::ToSignIn : Return::SessionOnly);
    NewServerAddress = AddressText(address);
    port_ = port;
    redirected_ = true;
    Log("Redirect - trying again -> %s....", NewServerAddress.c_str());
    Connect();
}

void LoginSession::WaitForBusyServers()
{
    RevertToSignInState(IsLoggedIn ? Return::ToSignIn : Return::SessionOnly);
    countdown_start_ = platform::WallTime();
    Shell->ShowRetryWindow(true);
}

void LoginSession::EndCountdown()
{
    if (std::exchange(countdown_start_, 0))
        Shell->ShowRetryWindow(false);
}

void LoginSession::SetSignInStatus(SignInStep status)
{
    SignInStatus = status;
    Shell->RedrawSignInStatus();
}

void LoginSession::Connect()
{
    sender_.Use(
        std::make_unique<RealTCPConnection>(port_, GetAddressFromName(NewServerAddress), true));
    receiver_.LastPacketTime = platform::WallTime();
    if (sender_.Connection()->Flags & ConnectionClosed)
        HandleLoss();
}

// The connection is closed, or was never made.
void LoginSession::HandleLoss()
{
    if (IsLoggedIn)
        return Reconnect();
    if (SignInStatus != SignInStep::None && !countdown_start_)
        return RevertToSignInState(Return::ToSignInAfterLoss);

    const bool has_answered = sender_.Connection()->Flags & ConnectionEncrypted;
    sender_.Use(nullptr);
    SetSignInStatus(SignInStep::None);
    if (countdown_start_)
        countdown_start_ = platform::WallTime();
    else if (!has_answered)
        Shell->ShowNoConnection();
}

// Drops the session. For a player who was in or had begun to sign in, also builds the windows anew.
void LoginSession::RevertToSignInState(Return way)
{
    logging_out_ = false;
    Shell->EndSession();
    SendLogOut();
    receiver_.StopThread();
    receiver_.Restart();
    sender_.Use(nullptr);
    sender_.Restart(false);
    reconnection_ = {};
    ForgetAccount(*this);
    SetSignInStatus(SignInStep::None);
    if (way != Return::SessionOnly) {
        countdown_start_ = 0;
        Shell->ReturnToSignIn(way == Return::ToSignInAfterLoss);
    }
}
