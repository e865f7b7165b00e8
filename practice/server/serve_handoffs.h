#pragma once

#include "net/real_tcp_connection.h"
#include "practice/server/server_subject.h"
#include "session/game_server_handoff.h"

#include <functional>
#include <memory>

namespace practice {

// A player's place on the game port. It outlives his connection, so that he can join again, and
// closes when its owner lets it go.
class GameLine {
public:
    GameLine(Server& server, const User& user, GameServerHandoffPacket handoff);

    const User& Player;
    const GameServerHandoffPacket Handoff;

    // For the owner. Either may let the line go.
    std::function<void()> Joined = [] {}; // also when he comes back
    std::function<void(ByteView packet)> Received = [](ByteView) {};

    // Lost while he has no connection.
    void Send(const ByteWriter& packet);
    bool IsConnected() const { return connection_ != nullptr; }
    bool IsSilent() const; // a connected player's client says something every ten seconds
    void Cut() { connection_.reset(); }

private:
    friend class Handoffs;

    Server& server_;
    std::unique_ptr<RealTCPConnection> connection_;
    platform::nanoseconds last_heard_{};
};

// The game and draft server, on a port of its own: hands players off to it and lets them join.
// What is played there is the work of those who own the lines.
class Handoffs : public Subject {
public:
    explicit Handoffs(Server& server);

    // Fills in address, port and a fresh key, and sends the hand-off.
    [[nodiscard]] std::shared_ptr<GameLine>
    HandOff(const User& user, GameServerHandoffPacket handoff);

private:
    void AddSockets(std::vector<SocketConnection*>& sockets) override;
    void Work() override;

    void Admit(std::unique_ptr<RealTCPConnection> connection, ByteView packet);
    std::vector<std::shared_ptr<GameLine>> Lines();

    RealTCPConnection listener_;
    uint32_t named_port_;                                       // in hand-offs
    std::vector<std::unique_ptr<RealTCPConnection>> strangers_; // who have not joined yet
    std::vector<std::weak_ptr<GameLine>> lines_;
};

ByteWriter HandoffPacket(const GameServerHandoffPacket& handoff);

} // namespace practice
