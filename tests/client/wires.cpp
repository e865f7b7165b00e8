#include "client/wires.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/ioctl.h>
#include <sys/socket.h>

#include <array>

namespace {

constexpr int most_files = 256;

void SetOption(int socket, int option, int value)
{
    setsockopt(socket, IPPROTO_TCP, option, &value, sizeof value);
}

// False for a file that is no TCP socket.
bool Flush(int socket)
{
    int no_delay = 0;
    socklen_t size = sizeof no_delay;
    if (getsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &no_delay, &size) != 0)
        return false;
    SetOption(socket, TCP_NODELAY, 1);
    SetOption(socket, TCP_NODELAY, no_delay);
    return true;
}

} // namespace

std::vector<WireEnd> FlushWires()
{
    std::array<pollfd, most_files> files;
    for (int file = 0; file < most_files; ++file)
        files[file] = {.fd = file};
    poll(files.data(), files.size(), 0);

    std::vector<pollfd> sockets;
    for (const pollfd& file : files)
        if (!(file.revents & POLLNVAL) && Flush(file.fd))
            sockets.push_back({.fd = file.fd, .events = POLLIN | POLLOUT | POLLRDHUP});
    for (const pollfd& socket : sockets)
        SetOption(socket.fd, TCP_QUICKACK, 1); // what has arrived counts as delivered
    poll(sockets.data(), sockets.size(), 0);

    std::vector<WireEnd> ends;
    for (const pollfd& socket : sockets) {
        WireEnd& end = ends.emplace_back(WireEnd{socket.fd, socket.revents});
        ioctl(socket.fd, FIONREAD, &end.UnreadBytes);
        if (!(socket.revents & POLLHUP))
            ioctl(socket.fd, TIOCOUTQ, &end.UndeliveredBytes);
    }
    return ends;
}
