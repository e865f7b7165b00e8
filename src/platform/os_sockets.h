#pragma once

#include "platform/os_clock.h"

#include <array>
#include <cstdint>
#include <span>
#include <string>

// Connections over TCP and IPv4. A socket is a number above 0. Only WaitForSockets and FindAddress
// wait. Any thread may call everything here.
namespace platform {

using IpAddress = std::array<uint8_t, 4>; // as it is written: 127, 0, 0, 1

// A socket or a count of bytes, or why there is none. Errors have the numbers that the log and the
// player's messages show.
struct SocketResult {
    int Value;
    int Error; // 0 for none
};

// The errors that the program itself looks at.
enum SocketError {
    SocketWouldWait = 10035, // nothing to read or accept, no room to send, or not connected yet
    SocketNoAddress = 10049,
    SocketReset = 10054, // the other end has gone
    SocketTimedOut = 10060,
};

// The number for an errno.
int SocketErrorNumber(int system_error);

// Whether an error can only come from a fault in the program, not from the network.
bool IsProgramFault(int error);

// Begins to connect. ConnectError then tells how it went: 0 for well, SocketWouldWait for not yet.
[[nodiscard]] SocketResult ConnectSocket(IpAddress address, uint16_t port);
int ConnectError(int socket);

// Small packets go out at once, instead of waiting for more.
void SendWithoutDelay(int socket);

// Packets may vanish without an error, and the system takes a quarter of an hour to notice it, or
// never does. From here on an attempt to connect ends after fifteen seconds at most, and a
// connection when its other end has not answered for a minute. The error is SocketTimedOut.
void LimitSilence(int socket);

// Listens on a port of an own address. For port 0 the system chooses one.
[[nodiscard]] SocketResult ListenOnSocket(IpAddress address, uint16_t port);
uint16_t SocketPort(int socket);
[[nodiscard]] SocketResult AcceptSocket(int listener);

void CloseSocket(int socket);

// Ends a connection whose socket stays open: whoever waits for it stops waiting.
void HangUp(int socket);

// What the system takes or has at once. Receiving 0 bytes without an error means that the peer has
// closed the connection.
[[nodiscard]] SocketResult SendToSocket(int socket, std::span<const uint8_t> bytes);
[[nodiscard]] SocketResult ReceiveFromSocket(int socket, std::span<uint8_t> bytes);

struct SocketWait {
    int Socket;
    bool ToSend = false; // waits for room to send or the end of connecting, otherwise for data
    bool Ready = false;  // the answer, also when the connection has broken
};

constexpr nanoseconds NoLimit = nanoseconds::max();

// Returns the number of sockets that are ready, as soon as there is one or the time is over.
int WaitForSockets(std::span<SocketWait> sockets, nanoseconds limit);

// The first address of a host name, or all zeros.
IpAddress FindAddress(const std::string& host_name);

} // namespace platform
