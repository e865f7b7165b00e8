#include "practice/server/practice_server.h"

#include "base/fail.h"
#include "base/md5.h"
#include "base/process.h"
#include "base/text_edit.h"
#include "base/text_format.h"

#include <algorithm>
#include <utility>

using namespace std::chrono_literals;

namespace practice {

namespace {

constexpr uint16_t usual_port = 9896;
constexpr auto acknowledgement_period = 20s;

// A closed laptop comes back to its game. Whoever stays away longer has left.
constexpr auto longest_absence = 15min;

constexpr const char* users_part = "users"; // of the memory

// Marks a player's privacy bits there. Without it they are from before anybody heeded them, when
// the default hid since when he is there.
constexpr uint32_t heeded = 0x80000000, unheeded_default = 0x38;

// Whether it is this machine's. With an empty one the server would be open to all networks.
bool IsOwn(const NodeAddress& address)
{
    const auto [socket, error] = platform::ListenOnSocket(address, 0);
    if (!error)
        platform::CloseSocket(socket);
    return !error && address != NodeAddress();
}

ByteWriter Notice(bool ends_log_in, std::string_view text)
{
    return Packet(PacketNotice).U8(ends_log_in).Text(text);
}

ByteWriter AccountPacket(const User& user)
{
    const Account& account = user.Account;
    ByteWriter packet = Packet(PacketLoginAck);
    packet.U32(user.ID).U8(account.Avatar).At(18).U16(account.Room).U32(account.Flags);
    packet.U8(uint8_t(account.Avatars.size()));
    packet.At(29).Text(user.Name, 30).Text(account.DownloadUrl, 100).Raw(account.Avatars);
    packet.At(209).Text(account.RealName, 30).Text(account.EMail, 128);
    packet.Text(account.Comment, 128).Text(account.Digits, 33).U32(account.PrivacyBits);
    return packet;
}

std::string Describe(ByteView packet, uint32_t number)
{
    std::string text = StringPrintF("%d, %zu bytes", PacketType(packet), packet.size());
    return number ? text + ", number " + std::to_string(number) : text;
}

} // namespace

// One who has connected. Once he has signed in he stays when his line is cut.
struct Server::Client : std::enable_shared_from_this<Client> {
    bool IsGone() const { return !Line && !SignedIn; }

    void DropCopies(uint32_t received)
    {
        while (!Copies.empty() && Sent - Copies.size() < received)
            Copies.pop_front();
    }

    std::unique_ptr<RealTCPConnection> Line;
    std::string Name = "somebody";
    User* SignedIn = nullptr;
    Rijndael::Key Key{}; // of the line on which he signed in
    platform::nanoseconds LastOnLine{}, LastHeard{};
    uint32_t Received = 0;
    uint32_t Sent = 0;
    std::deque<Bytes> Copies; // of the last packets, which he may not have
};

void Subject::AddRow(PacketKind type, bool may_decline, std::function<bool(User&, ByteReader)> take)
{
    auto& rows = server_.rows_;
    rows.insert(may_decline ? rows.begin() : rows.end(), {type, std::move(take)});
}

Server::Server(const std::vector<std::string>& command_line)
    : Options(command_line),
      Address(GetAddressFromName(
          Options.Text("--address A", "listens on this own address, not 127.0.0.1", "127.0.0.1"))),
      Port(uint16_t(Options.Number("--port P", "listens on this port, not 9896", usual_port))),
      StepTime(Options.Number("--step MS", "takes so many milliseconds for each step")),
      BusyLogIns(Options.Number("--busy N", "is too busy for the first N log-ins")),
      RedirectPort(uint16_t(Options.Number("--redirect P", "sends log-ins on to port P"))),
      Silent(Options.Flag("--silent", "lets clients connect and says nothing")),
      RefusesResume(Options.Flag("--refuse-resume 1", "lets nobody go on after a cut line")),
      line_life_(
          Options.Number("--cut S", "cuts a player's login line each time it is S seconds old")),
      memory_(Options.Text("--memory FILE", "keeps there what players have and do"))
{
    if (!IsOwn(Address))
        Fail("--address must be an IPv4 address of this machine, as \"hostname -I\" lists them.");
    RecallUsers();
}

Server::~Server() = default;

void Server::FailForWantOf(const std::type_info& subject)
{
    Fail("the practice server lacks the subject %s", subject.name());
}

void Server::Listen()
{
    listener_.Listen(Port, Address);
    if (!memory_.Problem().empty())
        WriteLog(memory_.Problem());
}

void Server::Serve(platform::nanoseconds limit)
{
    Wait(limit);
    while (auto line = listener_.Accept()) {
        line->GenerateKey();
        clients_.push_back(std::make_shared<Client>());
        clients_.back()->Line = std::move(line);
    }
    for (const auto& client : clients_)
        Receive(*client);
    for (const auto& subject : subjects_)
        subject->Work();
    DoWhatIsDue();
    std::erase_if(clients_, [](const auto& client) { return client->IsGone(); });
    Remember();
}

// Ids go on where they stopped: the players' own files still have the old ones.
void Server::RecallUsers()
{
    const Bytes& part = memory_.Parts[users_part];
    ByteReader reader(part);
    last_game_id_ = reader.U32();
    last_tournament_id_ = std::max(last_tournament_id_, reader.U32());
    while (reader.Ok() && reader.Left() > 0) {
        User& user = users_.emplace_back(User{uint32_t(users_.size() + 1), reader.Text()});
        Account& account = user.Account;
        account.Avatar = reader.U8();
        const uint32_t privacy = reader.U32();
        if (privacy != unheeded_default)
            account.PrivacyBits = privacy & ~heeded;
        for (std::string* const text :
             {&account.RealName, &account.EMail, &account.Comment, &account.Digits})
            *text = reader.Text();
    }
}

void Server::Recall(Subject& subject)
{
    const Bytes& part = memory_.Parts[typeid(subject).name()];
    if (!part.empty())
        subject.Recall(ByteReader(part));
}

void Server::Remember()
{
    if (!Remembers())
        return;
    ByteWriter users;
    users.U32(last_game_id_).U32(last_tournament_id_);
    for (const User& user : users_) {
        const Account& account = user.Account;
        users.Text(user.Name).U8(account.Avatar).U32(account.PrivacyBits | heeded);
        for (const std::string& text :
             {account.RealName, account.EMail, account.Comment, account.Digits})
            users.Text(text);
    }
    memory_.Parts[users_part] = users.Written();
    for (const auto& subject : subjects_) {
        ByteWriter part;
        subject->Remember(part);
        memory_.Parts[typeid(*subject).name()] = part.Written();
    }
    if (!memory_.Save())
        WriteLog("the memory could not be written");
}

void Server::Wait(platform::nanoseconds limit)
{
    std::vector<SocketConnection*> lines = {&listener_};
    for (const auto& client : clients_)
        if (client->Line)
            lines.push_back(client->Line.get());
    for (const auto& subject : subjects_)
        subject->AddSockets(lines);
    if (!agenda_.empty())
        limit = std::min(limit, agenda_.begin()->first - platform::MonotonicTime());
    SelectSocket(lines, limit);
}

void Server::Receive(Client& client)
{
    for (ByteView packet; client.Line && !(packet = client.Line->ReceiveDatagram()).empty();) {
        client.LastHeard = platform::MonotonicTime();
        Handle(client, Bytes(packet.begin(), packet.end())); // it may end the line
    }
    if (client.Line && client.Line->Flags & ConnectionClosed)
        client.Line.reset();
    const platform::nanoseconds now = platform::MonotonicTime();
    if (client.Line)
        client.LastOnLine = now;
    else if (now - client.LastOnLine > longest_absence)
        SignOut(client);
}

// What these actions ask for in turn waits for the next pass.
void Server::DoWhatIsDue()
{
    std::vector<Action> due;
    while (!agenda_.empty() && agenda_.begin()->first <= platform::MonotonicTime())
        due.push_back(std::move(agenda_.extract(agenda_.begin()).mapped()));
    for (const Action& action : due)
        action();
}

void Server::After(platform::nanoseconds time, Action action)
{
    agenda_.emplace(platform::MonotonicTime() + time, std::move(action));
}

void Server::After(platform::nanoseconds time, const User& user, Action action)
{
    if (Client* const client = ClientOf(user))
        After(time, *client, std::move(action));
}

void Server::After(platform::nanoseconds time, Client& client, Action action)
{
    After(time, [known = client.weak_from_this(), act = std::move(action)] {
        if (const auto still = known.lock(); still && !still->IsGone())
            act();
    });
}

void Server::CutLines()
{
    for (const auto& client : clients_)
        client->Line.reset();
    WriteLog("all lines are cut");
}

// The time runs from a log-in or a resumption: a cut during the log-in would end the session.
void Server::PlanCut(Client& client)
{
    if (line_life_ == 0s)
        return;
    After(line_life_, client, [this, &client] {
        client.Line.reset();
        WriteLog("the line of " + client.Name + " is cut");
    });
}

void Server::Handle(Client& client, ByteView packet)
{
    const int type = PacketType(packet);
    const bool counts = client.SignedIn && type != PacketAcknowledgeAnswer;
    client.Received += counts;
    NoteReceived(client.Name, packet, counts ? client.Received : 0);

    const ByteReader reader = ByteReader(packet).At(PacketHeaderSize);
    switch (type) {
    case PacketLogIn:
        return LogIn(client, reader);
    case PacketAcknowledgeAnswer:
        return client.DropCopies(ByteReader(reader).U32());
    case PacketReconnect:
        return Resume(client, reader);
    case PacketLogOut:
        if (const bool only_reports = ByteReader(reader).U8() == 1; !only_reports)
            return LogOut(client);
    }
    if (!client.SignedIn)
        return;
    for (const Row& row : rows_)
        if (row.Type == type && row.Take(*client.SignedIn, reader))
            return;
}

void Server::LogIn(Client& client, ByteReader packet)
{
    if (client.SignedIn)
        return;
    client.Name = packet.At(16).Text(30);
    const std::string password = packet.Text(34);
    const bool redirected = packet.At(88).U8();
    WriteLog(client.Name + " signs in" + (redirected ? " after a redirect" : ""));
    if (BusyLogIns > 0) {
        --BusyLogIns;
        return SendCounted(client, Packet(PacketServersBusy));
    }
    if (RedirectPort)
        return SendCounted(client, Packet(PacketRedirect).U16(RedirectPort).Raw(Address));

    const User* const user = KnownUser(client.Name);
    const bool is_fixed = user && user->PasswordIsFixed;
    const char* refusal = nullptr;
    if (client.Name.find_first_not_of(' ') == client.Name.npos)
        refusal = "Enter a user name.";
    else if (is_fixed ? password != user->Password : password == ConvertStringToMD5("wrong"))
        refusal = "This is not your password.";
    if (refusal) {
        SendCounted(client, Notice(true, refusal));
        client.Line.reset();
        return;
    }
    After(StepTime, client, [this, &client] {
        SendCounted(client, Packet(PacketLoadingCollection));
    });
    After(2 * StepTime, client, [this, &client] {
        SendCounted(client, Packet(PacketLoginAccepted));
    });
    After(3 * StepTime, client, [this, &client, password] { Admit(client, password); });
}

void Server::Admit(Client& client, const std::string& password)
{
    if (client.SignedIn)
        return;
    User* user = KnownUser(client.Name);
    if (!user)
        user = &users_.emplace_back(User{uint32_t(users_.size() + 1), client.Name});
    if (Client* const former = ClientOf(*user))
        SignOut(*former);

    user->IsSignedIn = true;
    user->Password = password;
    user->Account.DownloadUrl = StringPrintF("http://127.0.0.1:%d/@x", Port);
    client.SignedIn = user;
    client.Key = client.Line->Key();
    for (const auto& subject : subjects_)
        subject->FillAccount(*user);
    SendCounted(client, AccountPacket(*user));
    SendCounted(client, Packet(PacketLoginComplete));
    Acknowledge(client);
    PlanCut(client);
    for (const auto& subject : subjects_)
        subject->LoggedIn(*user);
}

// Tells him from time to time how many of his packets have come.
void Server::Acknowledge(Client& client)
{
    After(acknowledgement_period, client, [this, &client] {
        Deliver(client, Packet(PacketAcknowledge).U32(client.Received).Written());
        Acknowledge(client);
    });
}

// Goes on with what a user has begun on another line.
void Server::Resume(Client& client, ByteReader packet)
{
    User* const user = FindUser(packet.U32());
    const uint32_t received = packet.U32();
    Client* const former = user ? ClientOf(*user) : nullptr;
    const bool is_his = former && former != &client && former->Key == packet.Array<16>();
    if (is_his && RefusesResume)
        SignOut(*former);
    if (!is_his || RefusesResume)
        return Deliver(client, Packet(PacketReconnected).U8(1).At(20).Written());

    former->Line = std::move(client.Line);
    former->LastHeard = client.LastHeard;
    Deliver(*former, Packet(PacketReconnected).At(16).U32(former->Received).Written());
    former->DropCopies(received);
    uint32_t number = former->Sent - uint32_t(former->Copies.size());
    for (const Bytes& copy : former->Copies)
        Deliver(*former, copy, ++number);
    PlanCut(*former);
    for (const auto& subject : subjects_)
        subject->CameBack(*user);
}

// Nobody handles what he has sent afterwards, but the log tells of it.
void Server::LogOut(Client& client)
{
    for (ByteView late; !(late = client.Line->ReceiveDatagram()).empty();)
        if (PacketType(late) != PacketLogOut)
            WriteLog(client.Name + " sends " + Describe(late, 0) + " after signing out");
    SignOut(client);
}

void Server::SignOut(Client& client)
{
    client.Line.reset();
    User* const user = std::exchange(client.SignedIn, nullptr);
    if (!user)
        return;
    user->IsSignedIn = false;
    for (const auto& subject : subjects_)
        subject->SignedOut(*user);
}

void Server::SignAllOut()
{
    SendToAll(Notice(false, "The practice server has been closed."));
    for (const auto& client : clients_)
        SignOut(*client);
    Remember();
}

std::vector<User*> Server::SignedInUsers()
{
    std::vector<User*> signed_in;
    for (User& user : users_)
        if (user.IsSignedIn)
            signed_in.push_back(&user);
    return signed_in;
}

User* Server::FindUser(uint32_t id)
{
    User* const user = KnownUser(id);
    return user && user->IsSignedIn ? user : nullptr;
}

User* Server::FindUser(std::string_view name)
{
    User* const user = KnownUser(name);
    return user && user->IsSignedIn ? user : nullptr;
}

User* Server::KnownUser(uint32_t id)
{
    const auto user = std::ranges::find(users_, id, &User::ID);
    return user != users_.end() ? &*user : nullptr;
}

User* Server::KnownUser(std::string_view name)
{
    auto user = std::ranges::find(users_, name, &User::Name);
    if (user == users_.end())
        user = std::ranges::find(
            users_, LowerCase(name), [](const User& known) { return LowerCase(known.Name); });
    return user != users_.end() ? &*user : nullptr;
}

Server::Client* Server::ClientOf(const User& user)
{
    const auto client = std::ranges::find(clients_, &user, &Client::SignedIn);
    return client != clients_.end() ? client->get() : nullptr;
}

bool Server::IsOnLine(const User& user)
{
    const Client* const client = ClientOf(user);
    return client && client->Line &&
           platform::MonotonicTime() - client->LastHeard < acknowledgement_period + 5s;
}

void Server::Send(const User& user, const ByteWriter& packet)
{
    if (Client* const client = ClientOf(user))
        SendCounted(*client, packet);
}

void Server::Send(uint32_t user_id, const ByteWriter& packet)
{
    if (const User* const user = FindUser(user_id))
        Send(*user, packet);
}

void Server::SendBeforeLogIn(const ByteWriter& packet)
{
    for (const auto& client : clients_)
        if (!client->SignedIn)
            SendCounted(*client, packet);
}

void Server::SendToAll(const ByteWriter& packet)
{
    for (const User* const user : SignedInUsers())
        Send(*user, packet);
}

void Server::SendNotice(const User& user, std::string_view text)
{
    Send(user, Notice(false, text));
}

void Server::SendCounted(Client& client, const ByteWriter& packet)
{
    client.Copies.push_back(packet.Written());
    Deliver(client, client.Copies.back(), ++client.Sent);
}

void Server::Deliver(Client& client, ByteView packet, uint32_t number)
{
    if (client.Line && !Silent)
        SendOnLine(*client.Line, client.Name, packet, number);
}

void Server::SendOnLine(
    RealTCPConnection& line, const std::string& name, ByteView packet, uint32_t number)
{
    WriteLog(name + " gets " + Describe(packet, number));
    line.SendDatagram(packet);
}

void Server::NoteReceived(const std::string& name, ByteView packet, uint32_t number)
{
    WriteLog(name + " sends " + Describe(packet, number));
    Watch(name, packet);
}

} // namespace practice
