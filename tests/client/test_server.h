#pragma once

#include "base/text_format.h"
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

// A practice server that works whenever the test lets the client work.
struct Server : PracticeServer {
    explicit Server(uint16_t port = login_port)
        : PracticeServer(address, port, [this](std::string line) { Log.push_back(line); })
    {
        running.push_back(this);
    }
    ~Server() { std::erase(running, this); }

    bool HasLogged(const std::string& line) const { return std::ranges::count(Log, line) > 0; }

    Lines Log;
    static inline std::vector<Server*> running;
};
