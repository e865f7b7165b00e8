#pragma once

#include "base/bytes.h"

#include <deque>
#include <memory>
#include <optional>

class RealTCPConnection;

// A duel's line to its game server. It owns the connection; without one it sends nothing. While
// something moves on the table, what comes in is held back, in its order. Main thread only.
class GameLine {
public:
    explicit GameLine(std::unique_ptr<RealTCPConnection> connection);
    ~GameLine();

    RealTCPConnection* Connection() const { return connection_.get(); }
    void Close();

    // The server has closed it, and all that it had sent has been taken.
    bool IsLost() const;

    void Send(const ByteWriter& packet);
    void SendPreferences(
        std::string_view background, uint32_t own_turn_stops, uint32_t others_turn_stops,
        uint32_t auto_yields);

    // A state gets one answer. False, and nothing is sent, when it has had it.
    bool SendAnswer(const ByteWriter& packet);
    bool Answered() const { return answered_; }
    void NoteNewState() { answered_ = false; }

    // At each tick: keeps an encrypted line alive, and reports once a minute that a clock shows.
    void SendWhatIsDue(bool clock_shows);

    // Ask until nothing comes. During a hold only sounds do.
    std::optional<Bytes> NextPacket(bool hold);

    // No hold is to last longer than five seconds.
    bool HasFlowedLately() const;
    bool HasHeldTooLong() const;

private:
    struct HeldPacket {
        Bytes Packet;
        uint32_t Since;
    };

    std::unique_ptr<RealTCPConnection> connection_;
    std::deque<HeldPacket> held_;
    uint32_t last_packet_tick_;
    int64_t last_keep_alive_, last_clock_report_; // on the wall clock
    bool answered_ = false;
};
