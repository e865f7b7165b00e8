#pragma once

#include "net/real_tcp_connection.h"
#include "practice/server/server_memory.h"
#include "practice/server/server_options.h"
#include "practice/server/server_subject.h"

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <typeinfo>
#include <vector>

namespace practice {

// The core of a login server for trying the client without the service. It lets everybody in whose
// password isn't "wrong", counts packets, sends again what a cut line has lost, and knows who is
// signed in. All else is the work of its subjects (all_subjects.h).
//
// Whoever has a server adds subjects, lets it listen and calls Serve again and again. Nothing runs
// beside, so a test has it in the client's thread.
class Server {
public:
    explicit Server(const std::vector<std::string>& command_line);
    ~Server();

    template <class Some>
    void Add()
    {
        subjects_.push_back(std::make_unique<Some>(*this));
        Recall(*subjects_.back());
    }

    void Listen();

    // Answers what has come and does what is due. Waits until there is something to do, but no
    // longer than the limit.
    void Serve(platform::nanoseconds limit);

    // Before the server ends, so that what their leaving brings about is remembered, too.
    void SignAllOut();

    // Another subject, which must have been added.
    template <class Some>
    Some& Get()
    {
        for (const auto& subject : subjects_)
            if (auto* const found = dynamic_cast<Some*>(subject.get()))
                return *found;
        FailForWantOf(typeid(Some));
    }

    std::vector<User*> SignedInUsers(); // by their ids

    // One who is signed in, or null.
    User* FindUser(uint32_t id);
    User* FindUser(std::string_view name);

    // One who has ever signed in, or null.
    User* KnownUser(uint32_t id);
    User* KnownUser(std::string_view name);

    bool IsOnLine(const User& user); // signed in, and his client still answers

    // Whether what players do outlasts this server.
    bool Remembers() const { return memory_.IsKept(); }

    // A user whose line is cut gets it on coming back, one who has signed out never.
    void Send(const User& user, const ByteWriter& packet);
    void Send(uint32_t user_id, const ByteWriter& packet); // nor does a resident
    void SendToAll(const ByteWriter& packet);
    void SendNotice(const User& user, std::string_view text);

    // For a subject's own lines, so that their packets are logged and watched like the others.
    void SendOnLine(
        RealTCPConnection& line, const std::string& name, ByteView packet, uint32_t number = 0);
    void NoteReceived(const std::string& name, ByteView packet, uint32_t number = 0);

    // Does something in a later pass; for a user only if his present session lasts until then.
    using Action = std::function<void()>;
    void After(platform::nanoseconds time, Action action);
    void After(platform::nanoseconds time, const User& user, Action action);

    uint32_t NewGameID() { return last_game_id_ += id_step; }
    uint32_t NewTournamentID() { return last_tournament_id_ += id_step; }

    practice::Options Options;
    const NodeAddress Address;
    const uint16_t Port;
    platform::milliseconds StepTime; // between things that a player should see one by one

    // What a client must cope with.
    void CutLines();
    void SendBeforeLogIn(const ByteWriter& packet); // to all who wait to be let in
    uint32_t BusyLogIns;                            // so many log-ins are put off
    uint16_t RedirectPort; // log-ins are sent on to this port of the same address, if it is set
    bool Silent;           // it exchanges keys and listens, but says nothing
    bool RefusesResume;    // whose line was cut has lost his session

    // For the owner: a line about each packet and event, and each packet that has come.
    std::function<void(const std::string& line)> WriteLog = [](auto&) {};
    std::function<void(const std::string& name, ByteView packet)> Watch = [](auto&, auto) {};

private:
    friend Subject;

    struct Client;
    struct Row {
        PacketKind Type;
        std::function<bool(User&, ByteReader)> Take;
    };

    [[noreturn]] static void FailForWantOf(const std::type_info& subject);

    void Wait(platform::nanoseconds limit);
    void Receive(Client& client);
    void DoWhatIsDue();
    void After(platform::nanoseconds time, Client& client, Action action);
    void PlanCut(Client& client);

    void Handle(Client& client, ByteView packet);
    void LogIn(Client& client, ByteReader packet);
    void Admit(Client& client, const std::string& password);
    void Acknowledge(Client& client);
    void Resume(Client& client, ByteReader packet);
    void LogOut(Client& client);
    void SignOut(Client& client);

    void RecallUsers();
    void Recall(Subject& subject);
    void Remember();

    Client* ClientOf(const User& user);

    // Counts a packet and keeps a copy, and delivers it. Some are only delivered.
    void SendCounted(Client& client, const ByteWriter& packet);
    void Deliver(Client& client, ByteView packet, uint32_t number = 0);

    const platform::seconds line_life_; // 0 when lines are not cut
    Memory memory_;

    static constexpr uint32_t id_step = 16; // the low bits of an id count the games of a match
    uint32_t last_game_id_ = 0;
    uint32_t last_tournament_id_ = 0x80000000;

    RealTCPConnection listener_;
    std::vector<std::shared_ptr<Client>> clients_;
    std::deque<User> users_;
    std::multimap<platform::nanoseconds, Action> agenda_;
    std::deque<Row> rows_; // in the order of asking
    std::vector<std::unique_ptr<Subject>> subjects_;
};

} // namespace practice
