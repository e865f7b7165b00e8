#include "net/socket_connection.h"

#include "base/fail.h"
#include "base/log.h"
#include "base/process.h"
#include "base/text_format.h"
#include "net/socks_proxy.h"

#include <cctype>
#include <charconv>
#include <optional>
#include <thread>
#include <utility>

using namespace std::chrono_literals;

namespace {

const std::thread::id main_thread = std::this_thread::get_id();

// Four numbers from 0 to 255 and nothing that would make them part of a name. Blanks in front and
// other things behind, such as a port, don't count.
std::optional<NodeAddress> ReadAddress(std::string_view text)
{
    const char* at = text.data();
    const char* const end = at + text.size();
    while (at != end && std::isspace(uint8_t(*at)))
        ++at;
    NodeAddress address;
    for (uint8_t& number : address) {
        if (&number != &address[0] && (at == end || *at++ != '.'))
            return {};
        const auto [next, error] = std::from_chars(at, end, number);
        if (error != std::errc())
            return {};
        at = next;
    }
    if (at != end && (std::isalnum(uint8_t(*at)) || *at == '-' || *at == '.'))
        return {};
    return address;
}

} // namespace

NodeAddress GetAddressFromName(std::string_view name)
{
    // A reconnection must not wait for the name server again.
    static std::string last_name;
    static NodeAddress last_address;
    if (const auto address = ReadAddress(name))
        return *address;
    if (name != last_name) {
        const NodeAddress address = platform::FindAddress(std::string(name));
        if (address == NodeAddress())
            return address;
        last_name = name;
        last_address = address;
    }
    return last_address;
}

SocketConnection::~SocketConnection()
{
    if (socket_)
        platform::CloseSocket(socket_);
}

bool SocketConnection::InitSocket(uint16_t port, NodeAddress address, bool blocking, bool no_proxy)
{
    const auto fail = [this](int error) {
        LastError = error;
        Flags |= ConnectionClosed | ConnectionFailed;
        if (socket_)
            platform::CloseSocket(std::exchange(socket_, 0));
        return false;
    };
    if (address == NodeAddress())
        return fail(platform::SocketNoAddress);
    if (!no_proxy && SocksProxyAddress != NodeAddress()) {
        behind_proxy_ = std::exchange(address, SocksProxyAddress);
        port_behind_proxy_ = std::exchange(port, SocksProxyPort);
    }
    const auto [socket, error] = platform::ConnectSocket(address, port);
    if (error)
        return fail(error);
    socket_ = socket;
    is_client_ = true;
    platform::WatchSocket(socket_, true);
    if (!blocking)
        return true;

    platform::SocketWait connected{socket_, true};
    if (!platform::WaitForSockets({&connected, 1}, 10s))
        return fail(platform::SocketTimedOut);
    TryToConnect();
    return !(Flags & ConnectionClosed) || fail(LastError);
}

void SocketConnection::TryToConnect()
{
    if (Flags & (ConnectionConnected | ConnectionClosed))
        return;
    const int error = platform::ConnectError(socket_);
    if (error == platform::SocketWouldWait)
        return;
    if (error) {
        LastError = error;
        Log("TryToConnect(): Error=%d", error);
        Flags |= ConnectionClosed;
        return;
    }
    const bool connected = behind_proxy_ == NodeAddress() ||
                           NegotiateSock5Proxy(*this, behind_proxy_, port_behind_proxy_);
    Flags |= connected ? ConnectionConnected : ConnectionClosed | ConnectionFailed;
    platform::WatchSocket(socket_);
}

void SocketConnection::UseSocket(int socket)
{
    socket_ = socket;
    Flags |= ConnectionConnected;
}

bool SocketConnection::Send(ByteView bytes)
{
    std::lock_guard lock(send_lock_);
    return SendAll(bytes);
}

bool SocketConnection::SendAll(ByteView bytes)
{
    const auto patience = is_client_ ? 60s : 10s; // a server's other clients wait meanwhile
    auto give_up = platform::MonotonicTime() + patience;
    while (!bytes.empty() && !(Flags & ConnectionClosed)) {
        auto [count, error] = platform::SendToSocket(socket_, bytes);
        if (!error) {
            bytes = bytes.subspan(count);
            give_up = platform::MonotonicTime() + patience;
            continue;
        }
        if (error == platform::SocketWouldWait) {
            platform::SocketWait room{socket_, true};
            if (platform::WaitForSockets({&room, 1}, 500ms) || platform::MonotonicTime() < give_up)
                continue;
            error = platform::SocketTimedOut;
        } else if (error == platform::SocketReset && !is_client_) {
            return false; // Receive still gives what the client had sent, and then finds the end
        }
        Close();
        send_lock_.unlock(); // the program's end waits for threads that may want it
        NoteError("Failed To send network data ->", error);
        send_lock_.lock();
    }
    return !(Flags & ConnectionClosed);
}

size_t SocketConnection::Receive(std::span<uint8_t> bytes)
{
    const auto [count, error] = platform::ReceiveFromSocket(socket_, bytes);
    const bool readable = Flags.fetch_and(~ConnectionReadable) & ConnectionReadable;
    const bool ended = !error && count == 0;
    if (error && error != platform::SocketWouldWait) {
        Close();
        NoteError("Failed To receive network data ->", error);
    } else if (ended && readable) {
        Log("The other side has closed the connection");
        Close();
    } else if (!ended && size_t(count) < bytes.size() && is_client_) {
        platform::WatchSocket(socket_);
    }
    return count;
}

void SocketConnection::HangUp()
{
    Close();
    if (socket_)
        platform::HangUp(socket_);
}

void SocketConnection::NoteError(const char* what, int error)
{
    LastError = error;
    if (platform::IsProgramFault(error) && std::this_thread::get_id() == main_thread)
        Fail("%s %d", what, error);
    Log("%s %d", what, error);
}

void SocketConnection::Close()
{
    Flags |= ConnectionClosed;
    platform::Wake();
}

int SelectSocket(const std::vector<SocketConnection*>& connections, platform::nanoseconds limit)
{
    std::vector<SocketConnection*> open;
    std::vector<platform::SocketWait> waits;
    for (SocketConnection* connection : connections) {
        if ((connection->Flags & (ConnectionConnected | ConnectionClosed)) != ConnectionConnected)
            continue;
        open.push_back(connection);
        waits.push_back({connection->Socket()});
    }
    if (waits.empty())
        return 0;
    const int ready = platform::WaitForSockets(waits, limit);
    for (size_t i = 0; i < open.size(); ++i)
        if (waits[i].Ready)
            open[i]->Flags |= ConnectionReadable;
    return ready;
}

std::string AddressText(const NodeAddress& address)
{
    return SPrintF("%d.%d.%d.%d", address[0], address[1], address[2], address[3]);
}
