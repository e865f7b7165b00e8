#include "session/login_session.h"

#include <algorithm>

namespace {

// In seconds.
constexpr int longest_reconnection = 120, longest_try = 30, pause_between_tries = 3;

} // namespace

std::optional<int> LoginSession::SecondsToReconnect() const
{
    if (!reconnection_.Start)
        return {};
    const int64_t end = reconnection_.Start + longest_reconnection;
    return int(std::max<int64_t>(end - platform::WallTime(), 0));
}

// The next step on the way back to the server. Called in each pass while the connection is lost.
void LoginSession::Reconnect()
{
    receiver_.StopThread();
    const int64_t now = platform::WallTime();
    auto& [connection, start, try_start, pause_start, first] = reconnection_;
    if (!start) {
        start = now;
        pause_start = first ? 0 : now;
    }
    if (now - start > longest_reconnection)
        return RevertToSignInState(Return::ToSignInAfterLoss);
    if (!connection) {
        if (now - pause_start <= pause_between_tries)
            return;
        try_start = now;
        connection =
            std::make_unique<RealTCPConnection>(port_, GetAddressFromName(NewServerAddress), false);
    }

    connection->TryToConnect();
    if (connection->Flags & ConnectionConnected) {
        SelectSocket({connection.get()}, platform::nanoseconds(0));
        for (ByteView packet; !(packet = connection->ReceiveDatagram()).empty();) {
            if (PacketType(packet) == PacketEncryptionKey)
                AskToGoOn();
            else if (
                PacketType(packet) == PacketReconnected && connection->Flags & ConnectionEncrypted)
                return GoOn(packet);
        }
    }
    if (connection->Flags & ConnectionClosed) {
        connection.reset();
        pause_start = now;
    } else if (!(connection->Flags & ConnectionConnected) && now - try_start > longest_try) {
        RevertToSignInState(Return::ToSignInAfterLoss);
    }
}

// Proves that this is the same session, and says what has arrived of it.
void LoginSession::AskToGoOn()
{
    ByteWriter packet = Packet(PacketReconnect);
    packet.U32(MyUserID).U32(receiver_.PacketCount).Raw(session_key_);
    reconnection_.Connection->SendDatagram(packet.Written());
}

void LoginSession::GoOn(ByteView answer)
{
    ByteReader reader(answer);
    const bool refused = reader.At(12).U8();
    const uint32_t packets_at_server = reader.At(16).U32();
    if (refused || !reader.Ok())
        return RevertToSignInState(Return::ToSignInAfterLoss);
    receiver_.LastPacketTime = platform::WallTime();
    sender_.Resume(std::move(reconnection_.Connection), packets_at_server);
    reconnection_ = {.First = false};
    if (Be_MultiThreaded)
        receiver_.StartThread(SimulateASlowConnection);
}
