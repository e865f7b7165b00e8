#pragma once

#include "base/bytes.h"

#include <memory>
#include <string>
#include <vector>

class Player;
class RealTCPConnection;

// A second player: a line to the practice server through which the test speaks. It is signed in
// while it lives.
class Guest {
public:
    Guest(Player& player, const std::string& name);
    ~Guest();
    Guest(const Guest&) = delete;
    Guest& operator=(const Guest&) = delete;

    const std::string Name;
    uint32_t ID = 0;

    // Returns when server and client have done what follows from it.
    void Send(const ByteWriter& packet);

    // The packets of a type that have come, the oldest first.
    std::vector<Bytes> Got(int type) const;

    // For the Player, in each pass.
    static void LetAllReceive();

private:
    Player& player_;
    std::unique_ptr<RealTCPConnection> line_;
    std::vector<Bytes> received_;
};
