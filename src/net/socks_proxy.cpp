#include "net/socks_proxy.h"

#include "base/log.h"

using namespace std::chrono_literals;

NodeAddress SocksProxyAddress;
uint16_t SocksProxyPort;

void SetSocksProxy(std::string_view host, uint16_t port)
{
    SocksProxyAddress = GetAddressFromName(host);
    SocksProxyPort = port;
}

namespace {

enum AddressType { ip4 = 1, host_name = 3, ip6 = 4 };

// One answer of the proxy.
struct Answer {
    SocketConnection& connection;
    const char* const name;
    const platform::nanoseconds end = platform::MonotonicTime() + 4s;
    Bytes bytes = {};

    // Waits for the next bytes, and takes no more: behind the answer comes what the server sends.
    bool Read(size_t count)
    {
        size_t gathered = bytes.size();
        bytes.resize(gathered + count);
        while (gathered < bytes.size() && !(connection.Flags & ConnectionClosed)) {
            platform::SocketWait wait{connection.Socket()};
            if (!platform::WaitForSockets({&wait, 1}, end - platform::MonotonicTime())) {
                Log("proxy receive %s timedout", name);
                return false;
            }
            connection.Flags |= ConnectionReadable; // so that Receive notices a hang-up
            gathered += connection.Receive(std::span(bytes).subspan(gathered));
        }
        return gathered == bytes.size();
    }
};

bool Send(SocketConnection& connection, const Bytes& request, const char* purpose)
{
    if (connection.Send(request))
        return true;
    const int error = connection.LastError;
    Log("proxy couldn't %s! %x %d", purpose, error, error);
    return false;
}

} // namespace

bool NegotiateSock5Proxy(SocketConnection& connection, NodeAddress address, uint16_t port)
{
    // Version 5; one method, no authentication.
    if (!Send(connection, {5, 1, 0}, "connect"))
        return false;
    Answer method{connection, "method"};
    if (!method.Read(2))
        return false;
    if (method.bytes[1] == 0xFF) {
        Log("Proxy connect: No acceptable methods");
        return false;
    }

    // Version 5; connect; reserved; the address and the port, high byte first.
    const auto [a, b, c, d] = address;
    const Bytes request = {5, 1, 0, ip4, a, b, c, d, uint8_t(port >> 8), uint8_t(port)};
    if (!Send(connection, request, "negotiate"))
        return false;
    Answer reply{connection, "connect"};
    if (!reply.Read(4))
        return false;
    size_t address_size;
    switch (const int type = reply.bytes[3]) {
    case ip4:
        address_size = 4;
        break;
    case ip6:
        address_size = 16;
        break;
    case host_name:
        if (!reply.Read(1))
            return false;
        address_size = reply.bytes[4];
        break;
    default:
        Log("unknown address type %d in ProxyReceiveBuffered", type);
        return false;
    }
    if (!reply.Read(address_size + 2))
        return false;
    if (const int code = reply.bytes[1]) {
        Log("proxy reply did not succeed %d", code);
        return false;
    }
    const auto bound = ByteReader(reply.bytes).At(4).Array<4>();
    const size_t size = reply.bytes.size();
    Log("Socks5ProxyConnected received(%zu) socks connect ver. %d add %d.%d.%d.%d port %d", size,
        reply.bytes[0], bound[0], bound[1], bound[2], bound[3],
        reply.bytes[size - 2] << 8 | reply.bytes[size - 1]);
    return true;
}
