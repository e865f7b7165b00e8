#include "platform/os_sockets.h"

#include <gtest/gtest.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

#include <cerrno>

namespace {

TEST(SocketsTest, ALostNetworkIsNoFaultOfTheProgram)
{
    const struct {
        int system_error, number;
        bool program_fault;
    } cases[] = {
        {0, 0, false},
        {EAGAIN, platform::SocketWouldWait, false},
        {EHOSTUNREACH, 10065, false},
        {ENETUNREACH, 10051, false},
        {EPIPE, 10054, false},
        {ENOMEM, ENOMEM, false},
        {EBADF, 10009, true},
    };
    for (const auto& [system_error, number, program_fault] : cases) {
        EXPECT_EQ(platform::SocketErrorNumber(system_error), number);
        EXPECT_EQ(platform::IsProgramFault(number), program_fault) << number;
    }
}

// Without these options the system takes a quarter of an hour to notice it, or never does.
TEST(SocketsTest, NeitherEndWaitsLongForOneThatHasVanished)
{
    constexpr platform::IpAddress loopback = {127, 0, 0, 1};
    const int listener = platform::ListenOnSocket(loopback, 0).Value;
    const int client = platform::ConnectSocket(loopback, platform::SocketPort(listener)).Value;
    platform::SocketWait connected{listener};
    platform::WaitForSockets({&connected, 1}, std::chrono::seconds(20));
    const int server = platform::AcceptSocket(listener).Value;
    for (const int end : {client, server}) {
        int limit = 0, asks = 0;
        socklen_t size = sizeof limit;
        getsockopt(end, IPPROTO_TCP, TCP_USER_TIMEOUT, &limit, &size);
        getsockopt(end, SOL_SOCKET, SO_KEEPALIVE, &asks, &size);
        EXPECT_TRUE(limit && asks);
    }
    for (const int socket : {client, server, listener})
        platform::CloseSocket(socket);
}

} // namespace
