#pragma once

#include "base/fail.h"
#include "base/text_format.h"
#include "practice/server/all_subjects.h"
#include "practice/server/practice_server.h"

#include <unistd.h>

#include <algorithm>
#include <string>
#include <vector>

constexpr uint16_t login_port = 9896;

// Tests run side by side, so each process has an address of its own.
inline const NodeAddress address = [](unsigned id) -> NodeAddress {
    return {127, uint8_t(1 + (id >> 16)), uint8_t(id >> 8), uint8_t(id)};
}(getpid());
inline const std::string address_text =
    StringPrintF("%d.%d.%d.%d", address[0], address[1], address[2], address[3]);

using Lines = std::vector<std::string>;

// The practice server's core, without subjects. It works whenever the test lets the client work.
// Options are the words of its command line: {"--busy", "2"}.
struct Server : practice::Server {
    explicit Server(const Lines& options = {}) : Server(options, [](auto&) {}) {}
    ~Server() { std::erase(running, this); }

    // Any bytes, to all who are signed in.
    void Send(ByteView packet) { SendToAll(ByteWriter().Raw(packet)); }
    using practice::Server::Send;

    bool HasLogged(const std::string& line) const { return std::ranges::count(Log, line) > 0; }

    // The packets of a type that have come, on any line, the oldest first.
    std::vector<Bytes> Got(int type) const
    {
        std::vector<Bytes> packets;
        for (const Arrival& arrival : Arrivals)
            if (PacketType(arrival.Packet) == type)
                packets.push_back(arrival.Packet);
        return packets;
    }

    struct Arrival {
        std::string From;
        Bytes Packet;
    };
    std::vector<Arrival> Arrivals;
    Lines Log;
    static inline std::vector<Server*> running;

protected:
    Server(Lines options, void (*add_subjects)(practice::Server&))
        : practice::Server(WithOwnAddress(std::move(options)))
    {
        WriteLog = [this](const std::string& line) { Log.push_back(line); };
        Watch = [this](const std::string& name, ByteView packet) {
            Arrivals.push_back({name, Bytes(packet.begin(), packet.end())});
        };
        add_subjects(*this);
        if (const std::string problems = Options.Problems(); !problems.empty())
            Fail("%s", problems.c_str());
        Listen();
        running.push_back(this);
    }

private:
    static Lines WithOwnAddress(Lines options)
    {
        options.insert(options.end(), {"--address", address_text});
        return options;
    }
};

// The same with all subjects. They use the cards that the client has loaded.
struct WholeServer : Server {
    explicit WholeServer(const Lines& options = {}) : Server(options, practice::AddAllSubjects) {}
};
