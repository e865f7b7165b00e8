#include "session/packet_receiver.h"

#include "base/ticks.h"
#include "gui/event_routing.h"
#include "net/packet_types.h"
#include "session/packet_table.h"
#include "session/voice_chat.h"

#include <utility>

namespace {

// When more wait, the connection is not read until the main thread has taken some.
constexpr size_t most_packets = 20;

} // namespace

void PacketReceiver::StartThread(bool slow)
{
    if (read_by_thread_)
        return;
    slow_ = slow;
    read_by_thread_ = sender_.Connection();
    stopping_ = false;
    thread_.Start([this, &connection = *read_by_thread_] { Run(connection); });
}

void PacketReceiver::StopThread()
{
    if (!read_by_thread_)
        return;
    read_by_thread_->HangUp();
    {
        std::lock_guard lock(lock_);
        stopping_ = true;
        room_.notify_one();
    }
    thread_.Join();
    read_by_thread_ = nullptr;
    slow_ = false;
}

Bytes PacketReceiver::NextPacket()
{
    {
        std::lock_guard lock(lock_);
        if (!packets_.empty()) {
            Bytes packet = std::move(packets_.front());
            packets_.pop_front();
            room_.notify_one();
            LastPacketTime = platform::WallTime(); // the thread may have waited for room
            return packet;
        }
    }
    RealTCPConnection* const connection = sender_.Connection();
    if (read_by_thread_ || !connection)
        return {};
    SelectSocket({connection}, platform::nanoseconds(0)); // notices that the server has hung up
    const ByteView packet = Read(*connection);
    return {packet.begin(), packet.end()};
}

void PacketReceiver::Restart()
{
    packets_.clear();
    PacketCount = 0;
}

void PacketReceiver::Run(RealTCPConnection& connection)
{
    while (!(connection.Flags & ConnectionClosed)) {
        for (ByteView packet; !(packet = Read(connection)).empty();) {
            Bytes copy(packet.begin(), packet.end());
            std::unique_lock lock(lock_);
            room_.wait(lock, [this] { return packets_.size() < most_packets || stopping_; });
            packets_.push_back(std::move(copy));
            WakeUpGUIMessageHandler();
        }
        SelectSocket({&connection}, platform::NoLimit);
    }
}

// The next packet that is for the main thread.
ByteView PacketReceiver::Read(RealTCPConnection& connection)
{
    for (;;) {
        const ByteView packet = connection.ReceiveDatagram();
        if (packet.empty())
            return packet;
        LastPacketTime = platform::WallTime();
        if (slow_)
            Delay(std::max(1, int(packet.size()) * 64 / 1500));
        switch (PacketType(packet)) {
        case PacketEncryptionKey:
            return packet;
        case PacketAcknowledge:
            Acknowledge(connection, packet);
            break;
        case PacketVoiceData:
            ++PacketCount;
            HandleVoiceDataPacket(packet);
            break;
        default:
            ++PacketCount;
            return packet;
        }
    }
}

// The server says how many packets it has, and wants to know the same.
void PacketReceiver::Acknowledge(RealTCPConnection& connection, ByteView packet)
{
    ByteReader reader(packet);
    const uint32_t count = reader.At(12).U32();
    if (!reader.Ok())
        return LogShortPacket(packet);
    sender_.Acknowledge(count);
    if (connection.Flags & ConnectionEncrypted)
        connection.SendAnswer(Packet(PacketAcknowledgeAnswer).U32(PacketCount).Written());
}
