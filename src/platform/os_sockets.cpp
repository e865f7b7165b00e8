#include "platform/os_sockets.h"

#include "platform/clock_waits.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <vector>

namespace platform {
namespace {

constexpr struct {
    int system, number;
    bool program_fault = false;
} errors[] = {
    {EBADF, 10009, true},    {EFAULT, 10014, true},       {EINVAL, 10022, true},
    {EMFILE, 10024},         {EAGAIN, SocketWouldWait},   {EINPROGRESS, SocketWouldWait},
    {ENOTSOCK, 10038, true}, {EADDRINUSE, 10048},         {EADDRNOTAVAIL, SocketNoAddress},
    {ENETDOWN, 10050},       {ENETUNREACH, 10051},        {ENETRESET, 10052},
    {ECONNABORTED, 10053},   {ECONNRESET, SocketReset},   {EPIPE, SocketReset},
    {ENOTCONN, 10057},       {ETIMEDOUT, SocketTimedOut}, {ECONNREFUSED, 10061},
    {EHOSTUNREACH, 10065},
};

// The result of a system call that gives -1 for an error.
SocketResult ResultOf(ssize_t value)
{
    return value < 0 ? SocketResult{0, SocketErrorNumber(errno)} : SocketResult{int(value), 0};
}

// A new socket under a number above those of the standard streams, which may be closed.
SocketResult NewSocket(int socket)
{
    if (socket < 0 || socket > STDERR_FILENO)
        return ResultOf(socket);
    const SocketResult moved = ResultOf(fcntl(socket, F_DUPFD_CLOEXEC, STDERR_FILENO + 1));
    close(socket);
    return moved;
}

SocketResult OpenSocket()
{
    return NewSocket(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
}

// Closes a socket that is of no use because of an error.
SocketResult GiveUp(int socket)
{
    const SocketResult result = ResultOf(-1);
    close(socket);
    return result;
}

sockaddr_in SystemAddress(IpAddress address, uint16_t port)
{
    sockaddr_in system{};
    system.sin_family = AF_INET;
    system.sin_port = htons(port);
    std::memcpy(&system.sin_addr, address.data(), address.size());
    return system;
}

} // namespace

int SocketErrorNumber(int system_error)
{
    const auto* error =
        std::ranges::find(errors, system_error, [](auto& row) { return row.system; });
    return error == std::end(errors) ? system_error : error->number;
}

bool IsProgramFault(int error)
{
    return std::ranges::any_of(
        errors, [error](auto& row) { return row.program_fault && row.number == error; });
}

SocketResult ConnectSocket(IpAddress address, uint16_t port)
{
    const SocketResult opened = OpenSocket();
    if (opened.Error)
        return opened;
    const sockaddr_in peer = SystemAddress(address, port);
    if (connect(opened.Value, reinterpret_cast<const sockaddr*>(&peer), sizeof peer) != 0 &&
        errno != EINPROGRESS && errno != EINTR)
        return GiveUp(opened.Value);
    return opened;
}

int ConnectError(int socket)
{
    SocketWait wait{socket, true};
    if (!WaitForSockets({&wait, 1}, nanoseconds(0)))
        return SocketWouldWait;
    int error = 0;
    socklen_t size = sizeof error;
    getsockopt(socket, SOL_SOCKET, SO_ERROR, &error, &size);
    return SocketErrorNumber(error);
}

void SendWithoutDelay(int socket)
{
    const int on = 1;
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
}

// Usually data is sent again after longer and longer pauses, so a connection outlives a failure of
// half its limit for certain, and of nearly all of it where the system knows the longest pause.
void LimitSilence(int socket)
{
    constexpr int longest_pause = 44; // TCP_RTO_MAX_MS, from Linux 6.15 on
    constexpr struct {
        int level, name, value;
    } limits[] = {
        {IPPROTO_TCP, TCP_SYNCNT, 3},            // tries to connect, after the first
        {IPPROTO_TCP, TCP_USER_TIMEOUT, 60'000}, // milliseconds
        {IPPROTO_TCP, longest_pause, 5'000},     // milliseconds
        {SOL_SOCKET, SO_KEEPALIVE, 1},           // else who sends nothing notices nothing
        {IPPROTO_TCP, TCP_KEEPIDLE, 30},         // seconds
        {IPPROTO_TCP, TCP_KEEPINTVL, 10},
    };
    for (const auto& [level, name, value] : limits)
        setsockopt(socket, level, name, &value, sizeof value);
}

SocketResult ListenOnSocket(IpAddress address, uint16_t port)
{
    const SocketResult opened = OpenSocket();
    if (opened.Error)
        return opened;
    const int yes = 1;
    setsockopt(opened.Value, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    // Of each client, so that the others seldom wait for one who has vanished.
    const int room_to_send = 1'000'000;
    setsockopt(opened.Value, SOL_SOCKET, SO_SNDBUF, &room_to_send, sizeof room_to_send);
    const sockaddr_in own = SystemAddress(address, port);
    if (bind(opened.Value, reinterpret_cast<const sockaddr*>(&own), sizeof own) != 0 ||
        listen(opened.Value, 10) != 0)
        return GiveUp(opened.Value);
    return opened;
}

uint16_t SocketPort(int socket)
{
    sockaddr_in own{};
    socklen_t size = sizeof own;
    getsockname(socket, reinterpret_cast<sockaddr*>(&own), &size);
    return ntohs(own.sin_port);
}

SocketResult AcceptSocket(int listener)
{
    return NewSocket(
        TEMP_FAILURE_RETRY(accept4(listener, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC)));
}

void CloseSocket(int socket)
{
    // Closing alone may stay unnoticed while the thread that watches sockets looks at this one.
    HangUp(socket);
    close(socket);
}

void HangUp(int socket)
{
    shutdown(socket, SHUT_RDWR);
}

SocketResult SendToSocket(int socket, std::span<const uint8_t> bytes)
{
    return ResultOf(TEMP_FAILURE_RETRY(send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL)));
}

SocketResult ReceiveFromSocket(int socket, std::span<uint8_t> bytes)
{
    return ResultOf(TEMP_FAILURE_RETRY(recv(socket, bytes.data(), bytes.size(), 0)));
}

int WaitForSockets(std::span<SocketWait> sockets, nanoseconds limit)
{
    struct ClockSet {
        const int file = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
        ~ClockSet() { close(file); }
    } clock_set;
    const ClockListener listener([&] { eventfd_write(clock_set.file, 1); });

    std::vector<pollfd> polled;
    for (const SocketWait& wait : sockets)
        polled.push_back({wait.Socket, short(wait.ToSend ? POLLOUT : POLLIN), 0});
    polled.push_back({clock_set.file, POLLIN, 0});

    const nanoseconds end = limit == NoLimit ? limit : MonotonicTime() + limit;
    int ready = 0;
    do {
        const auto left =
            std::max(std::chrono::ceil<milliseconds>(end - MonotonicTime()), milliseconds(0));
        const bool endless = left.count() > 0 && (limit == NoLimit || ClocksStopped());
        poll(polled.data(), polled.size(), endless ? -1 : int(left.count()));
        eventfd_t times;
        eventfd_read(clock_set.file, &times);
        ready = 0;
        for (size_t i = 0; i < sockets.size(); ++i)
            if ((sockets[i].Ready = polled[i].revents))
                ++ready;
    } while (!ready && MonotonicTime() < end);
    return ready;
}

IpAddress FindAddress(const std::string& host_name)
{
    addrinfo wanted{}, *found = nullptr;
    wanted.ai_family = AF_INET;
    wanted.ai_socktype = SOCK_STREAM;
    IpAddress address{};
    if (getaddrinfo(host_name.c_str(), nullptr, &wanted, &found) == 0) {
        const auto* first = reinterpret_cast<const sockaddr_in*>(found->ai_addr);
        std::memcpy(address.data(), &first->sin_addr, address.size());
        freeaddrinfo(found);
    }
    return address;
}

} // namespace platform
