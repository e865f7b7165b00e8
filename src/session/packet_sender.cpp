#include "session/packet_sender.h"

#include "base/log.h"

namespace {

constexpr size_t most_copied_bytes = 0x20000;

} // namespace

void PacketSender::Send(ByteView packet)
{
    if (!FitsInFrame(packet)) // it must not take a number
        return Log("packet %d of %zu bytes cannot be sent", PacketType(packet), packet.size());
    std::lock_guard lock(lock_);
    if (connection_)
        connection_->SendDatagram(packet);
    if (!counting_)
        return;
    ++count_;
    copies_.emplace_back(packet.begin(), packet.end());
    copied_bytes_ += packet.size();
    DropCopies(acknowledged_);
}

void PacketSender::Use(std::unique_ptr<RealTCPConnection> connection)
{
    if (connection_)
        connection_->HangUp(); // whoever is sending gives the lock back
    std::lock_guard lock(lock_);
    connection_ = std::move(connection);
}

void PacketSender::Resume(std::unique_ptr<RealTCPConnection> connection, uint32_t count)
{
    std::lock_guard lock(lock_);
    connection_ = std::move(connection);
    DropCopies(count);
    // Packets that went without having arrived are missing for good. The server cannot know, so
    // those behind them take their numbers.
    const uint32_t last = count + uint32_t(copies_.size());
    if (last < count_)
        Log("%u packets to the login server are lost", count_ - last);
    count_ = last;
    for (const Bytes& copy : copies_)
        connection_->SendDatagram(copy);
}

void PacketSender::Restart(bool counting)
{
    std::lock_guard lock(lock_);
    counting_ = counting;
    count_ = 0;
    copies_.clear();
    copied_bytes_ = 0;
    acknowledged_ = 0;
}

// Those up to a number, and the oldest while they are too many.
void PacketSender::DropCopies(uint32_t count)
{
    while (!copies_.empty() &&
           (count_ - copies_.size() < count || copied_bytes_ > most_copied_bytes)) {
        copied_bytes_ -= copies_.front().size();
        copies_.pop_front();
    }
}
