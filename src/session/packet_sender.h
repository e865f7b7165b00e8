#pragma once

#include "net/real_tcp_connection.h"

#include <deque>

// Sends packets to the login server.
//
// While the player is logged in, the packets count, and a copy of each waits here until the server
// has it. So a session survives a lost connection: what did not arrive is sent again on the next.
class PacketSender {
public:
    // Any thread. Without a connection the packet only waits for the next one.
    void Send(ByteView packet);

    // The server has so many packets; their copies go with the next Send. Any thread; never waits.
    void Acknowledge(uint32_t count) { acknowledged_ = count; }

    // The rest belongs to the main thread.

    // Null when there is none.
    RealTCPConnection* Connection() const { return connection_.get(); }

    // Replaces the connection. The old one is deleted, so no thread may be reading it.
    void Use(std::unique_ptr<RealTCPConnection> connection);

    // Goes on with the session on a new connection, whose server has so many packets.
    void Resume(std::unique_ptr<RealTCPConnection> connection, uint32_t count);

    // The next packet is number 1, and copies are kept or not.
    void Restart(bool counting);

private:
    void DropCopies(uint32_t count);

    // Held while a packet is counted, sent and stored, so that packets travel in the order of their
    // numbers. It guards all that follows; only the main thread changes connection_.
    std::mutex lock_;
    std::unique_ptr<RealTCPConnection> connection_;
    bool counting_ = false;
    uint32_t count_ = 0;
    std::deque<Bytes> copies_; // of the last packets, up to number count_
    size_t copied_bytes_ = 0;

    std::atomic<uint32_t> acknowledged_ = 0;
};
