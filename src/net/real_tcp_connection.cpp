#include "net/real_tcp_connection.h"

#include "base/fail.h"
#include "base/log.h"
#include "base/process.h"
#include "net/packet_types.h"

#include <algorithm>
#include <utility>

namespace {

// The packet with a side's public value for the exchange of keys.
constexpr size_t value_offset = 12, value_size_offset = 4108, key_packet_size = 4112;

} // namespace

RealTCPConnection::RealTCPConnection(uint16_t port, NodeAddress address, bool blocking)
{
    if (InitSocket(port, address, blocking))
        platform::LimitSilence(Socket());
}

void RealTCPConnection::Listen(uint16_t port, NodeAddress address)
{
    const auto [socket, error] = platform::ListenOnSocket(address, port);
    if (error)
        Fail("failed to bind(), port=%d err=%d", port, error);
    UseSocket(socket);
}

std::unique_ptr<RealTCPConnection> RealTCPConnection::Accept(bool limits_silence)
{
    const auto [socket, error] = platform::AcceptSocket(Socket());
    if (error) {
        if (error != platform::SocketWouldWait)
            NoteError("Failed to accept...", error);
        return nullptr;
    }
    platform::SendWithoutDelay(socket); // else the second packet of an answer waits for 40 ms
    if (limits_silence)
        platform::LimitSilence(socket);
    auto client = std::make_unique<RealTCPConnection>();
    client->UseSocket(socket);
    return client;
}

void RealTCPConnection::SendDatagram(ByteView packet)
{
    {
        std::lock_guard lock(send_lock_);
        SendPacket(packet);
    }
    SendAnswers();
}

void RealTCPConnection::SendAnswer(ByteView packet)
{
    {
        std::lock_guard lock(answers_lock_);
        answers_.emplace_back(packet.begin(), packet.end());
    }
    SendAnswers();
}

// Whoever has held the send lock comes here afterwards, so no answer is forgotten.
void RealTCPConnection::SendAnswers()
{
    for (;;) {
        std::unique_lock waiting(answers_lock_);
        if (answers_.empty())
            return;
        const std::unique_lock sending(send_lock_, std::try_to_lock);
        if (!sending)
            return;
        const std::vector<Bytes> answers = std::exchange(answers_, {});
        waiting.unlock();
        for (const Bytes& answer : answers)
            SendPacket(answer);
    }
}

void RealTCPConnection::SendPacket(ByteView packet)
{
    Bytes frame;
    if (packet.size() >= PacketHeaderSize && packet.size() <= LargestFrame)
        frame = encryptor_ ? EncodeFrame(packet, *encryptor_)
                           : ByteWriter().Raw(packet).At(0).U16(packet.size()).Written();
    if (frame.empty() || frame.size() > LargestFrame)
        Log("packet %d of %zu bytes cannot be sent", PacketType(packet), packet.size());
    else
        SendAll(frame);
}

ByteView RealTCPConnection::ReceiveDatagram()
{
    if (Flags & ConnectionClosed || !Gather(2))
        return {};
    const size_t size = ByteReader(received_).At(taken_).U16();
    if (size < PacketHeaderSize || size > largest_frame_) {
        Log("ERROR: frame of %zu bytes", size);
        Close();
        return {};
    }
    if (!Gather(size))
        return {};
    const std::span<uint8_t> frame = std::span(received_).subspan(taken_, size);
    taken_ += size;

    if (!decryptor_) {
        if (PacketType(frame) == PacketEncryptionKey && !TakePeerValue(frame))
            return {};
        return frame;
    }
    const ByteView packet = DecodeFrame(frame, *decryptor_, packet_);
    if (packet.empty())
        Close();
    // Who sends packets above the limit may also send such frames.
    while (packet.size() > largest_frame_)
        largest_frame_ += 4096;
    return packet;
}

// Makes sure that so much of the next frame is there. False when the rest has not come yet.
bool RealTCPConnection::Gather(size_t size)
{
    if (gathered_ - taken_ >= size)
        return true;
    if (taken_ + LargestPacket > received_.size()) {
        std::copy(received_.begin() + taken_, received_.begin() + gathered_, received_.begin());
        gathered_ -= std::exchange(taken_, 0);
    }
    gathered_ += Receive(std::span(received_).subspan(gathered_));
    return gathered_ - taken_ >= size;
}

void RealTCPConnection::GenerateKey()
{
    if (Flags & ConnectionEncrypted)
        return;
    const Bytes value = PublicValue(secret_);
    ByteWriter packet = Packet(PacketEncryptionKey);
    packet.At(value_offset).Raw(value);
    packet.At(value_size_offset).U32(value.size());
    SendDatagram(packet.Written());
    Flags |= ConnectionEncrypted;
}

bool RealTCPConnection::TakePeerValue(ByteView packet)
{
    const uint32_t size = ByteReader(packet).At(value_size_offset).U32();
    std::optional<Rijndael::Key> key;
    if (packet.size() == key_packet_size && size % 2 == 0 &&
        size <= value_size_offset - value_offset)
        key = SharedKey(packet.subspan(value_offset, size), secret_);
    if (!key) {
        Log("ERROR: key packet of %zu bytes with a value of %u", packet.size(), size);
        Close();
        return false;
    }
    GenerateKey();
    secret_ = 0;
    InitEncryption(*key);
    return true;
}

void RealTCPConnection::InitEncryption(const Rijndael::Key& key)
{
    key_ = key;
    decryptor_.emplace(key);
    std::lock_guard lock(send_lock_);
    encryptor_.emplace(key);
    Flags |= ConnectionEncrypted;
}
