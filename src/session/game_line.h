#pragma once

#include "base/bytes.h"

#include <deque>
#include <memory>
#include <optional>

class RealTCPConnection;

// The line of a duel or a draft to its server. It owns the connection; without one it sends
// nothing. While something moves on the table, what comes in is held back, in its order. Main
// thread only.
class GameLine {
public:
    explicit GameLine(std::unique_ptr<RealTCPConnection> connection);
    ~GameLine();

    RealTCPConnection* Connection() const { return connection_.get(); }
    void Close();

    // The server has closed it, and all that it had sent has been taken.
    bool IsLost() const;

    // On the wall clock: a window that has lost its line is not to come back sooner.
    int64_t EarliestReturn() const;

    void Send(const ByteWriter& packet);
    void SendPreferences(
        std::string_view background, uint32_t own_turn_stops, uint32_t others_turn_stops,
        uint32_t auto_yields);

    // A state gets one answer. False, and nothing is sent, when it has had it.
    bool SendAnswer(const ByteWriter& packet);
    bool Answered() const { return answered_; }
    void NoteNewState() { answered_ = false; }

    // At each tick: keeps an encrypted line alive, and reports once a minute that a duel's clock
    // shows.
    void SendWhatIsDue(bool clock_shows = false);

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
    const int64_t opened_at_; // on the wall clock, as are the next
    int64_t last_keep_alive_, last_clock_report_;
    bool answered_ = false;
};
