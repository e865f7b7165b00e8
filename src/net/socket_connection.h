#pragma once

#include "base/bytes.h"
#include "platform/os_sockets.h"

#include <atomic>
#include <mutex>
#include <string_view>
#include <vector>

using NodeAddress = platform::IpAddress; // all zeros for none

std::string AddressText(const NodeAddress& address); // as "127.0.0.1"

// The address that a text such as "127.0.0.1" or a host name stands for. Waits for the answer.
// Main thread only.
NodeAddress GetAddressFromName(std::string_view name);

// The bits of SocketConnection::Flags.
enum ConnectionFlag : unsigned {
    ConnectionClosed = 0x1, // for good: anyone may set it, then nothing more is sent
    ConnectionReadable = 0x2,
    ConnectionConnected = 0x4,
    ConnectionEncrypted = 0x8,
    ConnectionFailed = 0x1000, // it was never connected
};

// A stream of bytes to a server. Trouble ends it: that shows in Flags and in the log, and the owner
// makes a new one. The main thread makes and deletes it; one thread receives, any may send.
class SocketConnection {
public:
    SocketConnection() = default;
    ~SocketConnection();
    SocketConnection(const SocketConnection&) = delete;
    SocketConnection& operator=(const SocketConnection&) = delete;

    // Connects, through the proxy if one is set (net/socks_proxy.h). When blocking, it returns
    // after ten seconds at most, connected or failed; otherwise call TryToConnect until Flags say
    // so. False after a failure.
    bool InitSocket(uint16_t port, NodeAddress address, bool blocking, bool no_proxy = false);
    void TryToConnect();

    // Returns when everything is sent. False when the connection is closed.
    bool Send(ByteView bytes);

    // Gives the number of bytes that were there. When it could have been more, new data wakes the
    // main loop again: so read until nothing comes.
    size_t Receive(std::span<uint8_t> bytes);

    // Closes the connection, and a thread that waits for its data goes on.
    void HangUp();

    int Socket() const { return socket_; }

    std::atomic<unsigned> Flags = 0;
    std::atomic<int> LastError = 0;

protected:
    // Takes over a socket that listens or is connected.
    void UseSocket(int socket);

    // Sends while the caller holds send_lock_.
    bool SendAll(ByteView bytes);

    // Logs an error. Fatal on the main thread when only a fault of the program explains it.
    void NoteError(const char* what, int error);

    void Close();

    std::mutex send_lock_; // held by whoever sends, so that nothing comes in between

private:
    int socket_ = 0;
    bool is_client_ = false;     // its new data wakes the main loop
    NodeAddress behind_proxy_{}; // where the proxy is to connect to
    uint16_t port_behind_proxy_ = 0;
};

// Marks the connections that have data or were closed by their peer as readable. Only a readable
// one notices that its peer has closed it. Returns their number, as soon as there is one or the
// time is over; at once when none is connected.
int SelectSocket(const std::vector<SocketConnection*>& connections, platform::nanoseconds limit);
