#pragma once

#include "net/real_tcp_connection.h"

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

// A login server for trying the client without the service. It lets everybody in whose password
// isn't "wrong", greets them and counts what they send. Whoever has a server calls Serve again and
// again; nothing runs beside.
class PracticeServer {
public:
    // For port 0 the system chooses one. `log` gets a line for each packet.
    PracticeServer(NodeAddress address, uint16_t port, std::function<void(std::string)> log);

    uint16_t Port() const { return listener_.Port(); }

    // Answers what has come and sends what is due. Waits until there is something to do, but no
    // longer than the limit.
    void Serve(platform::nanoseconds limit);

    // Sends a packet to every player. One whose line is cut gets it on coming back.
    void Send(ByteView packet);

    // What a client must cope with.
    void CutLines();
    int BusyLogIns = 0;        // so many log-ins are put off
    uint16_t RedirectPort = 0; // log-ins are sent on to this port of the same address, if it is set
    bool Silent = false;       // it exchanges keys and listens, but says nothing

private:
    // One who has connected. Only players have an id; they stay when their line is cut.
    struct Client {
        std::unique_ptr<RealTCPConnection> Line;
        std::string Name = "somebody";
        uint32_t ID = 0;
        Rijndael::Key Key{}; // of the line on which they signed in
        uint32_t Received = 0;
        uint32_t Sent = 0;
        std::deque<Bytes> Copies = {}; // of the last packets, which the client may not have
        platform::nanoseconds NextCount{};
    };

    void Handle(Client& client, ByteView packet);
    void LogIn(Client& client, ByteView packet);
    void Resume(Client& client, ByteView packet);

    // Counts a packet and keeps a copy, and delivers it. Some are only delivered.
    void Send(Client& client, const ByteWriter& packet);
    void Deliver(Client& client, ByteView packet, uint32_t number = 0);
    static void DropCopies(Client& client, uint32_t received);

    const NodeAddress address_;
    const std::function<void(std::string)> log_;
    RealTCPConnection listener_;
    std::vector<Client> clients_;
    uint32_t last_id_ = 0;
};
