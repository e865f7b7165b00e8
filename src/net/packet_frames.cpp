#include "net/packet_frames.h"

#include "base/log.h"
#include "base/lzs.h"

#include <algorithm>
#include <optional>

namespace {

// What is encrypted: the packet from here on, first its checksum, behind a length whose highest bit
// says that the packet was not compressed.
constexpr size_t checksum_offset = 8;
constexpr int not_compressed = 0x8000;

// Of everything behind the checksum itself.
uint16_t Checksum(ByteView packet)
{
    unsigned sum = 0;
    for (const uint8_t byte : packet.subspan(checksum_offset + 2))
        sum = byte ? 2 * sum + byte : sum;
    return uint16_t(sum);
}

// Without the bytes at the end that count themselves. At least one zero byte stands behind what we
// encrypt; other peers may fill up with 1 to 15 such bytes.
std::optional<ByteView> RemovePadding(ByteView plain)
{
    const size_t count = plain.back();
    if (count >= Rijndael::BlockSize)
        return {};
    const auto is_count = [count](uint8_t byte) { return byte == count; };
    if (!std::ranges::all_of(plain.last(count), is_count))
        return {};
    return plain.first(plain.size() - count);
}

} // namespace

bool FitsInFrame(ByteView packet)
{
    if (packet.size() < PacketHeaderSize || packet.size() > LargestFrame)
        return false;
    return packet.size() + Rijndael::BlockSize <= LargestFrame ||
           EncodeFrame(packet, Rijndael(Rijndael::Key())).size() <= LargestFrame;
}

Bytes EncodeFrame(ByteView packet, const Rijndael& cipher)
{
    ByteWriter body;
    body.U16(Checksum(packet)).Raw(packet.subspan(checksum_offset + 2));
    const Bytes& plain = body.Written();
    const Bytes packed = LZSEncode(plain);
    const bool compressed = packed.size() <= plain.size();
    const Bytes& sent = compressed ? packed : plain;

    const size_t blocks = (2 + sent.size()) / Rijndael::BlockSize + 1;
    const size_t size = 2 + blocks * Rijndael::BlockSize;
    ByteWriter writer;
    writer.U16(uint16_t(size));
    writer.U16(uint16_t(sent.size() | (compressed ? 0 : not_compressed))).Raw(sent).At(size);
    Bytes frame = writer.Written();
    cipher.Encrypt(std::span(frame).subspan(2));
    return frame;
}

ByteView DecodeFrame(std::span<uint8_t> frame, const Rijndael& cipher, std::span<uint8_t> buffer)
{
    const std::span<uint8_t> blocks = frame.subspan(2);
    std::optional<ByteView> plain;
    if (!blocks.empty() && blocks.size() % Rijndael::BlockSize == 0) {
        cipher.Decrypt(blocks);
        plain = RemovePadding(blocks);
    }
    if (!plain) {
        Log("padDecrypt error -7");
        return {};
    }

    ByteReader reader(*plain);
    const int length = reader.U16();
    const ByteView received = reader.Raw(length & ~not_compressed);
    const std::span<uint8_t> body = buffer.subspan(checksum_offset);
    size_t size = received.size();
    if (length & not_compressed)
        std::ranges::copy(received, body.begin());
    else
        size = LZSDecode(received, body).value_or(0);
    const ByteView packet = buffer.first(checksum_offset + size);
    if (packet.size() < PacketHeaderSize) {
        Log("ERROR: packet cannot be unpacked, length=%d of %zu", length, plain->size());
        return {};
    }

    if (Checksum(packet) != ByteReader(packet).At(checksum_offset).U16()) {
        Log("ERROR: packet checksum failed, pktln=%zu", size + 2);
        Log("p->PktType = %d", PacketType(packet));
        Log("p->SizeBuf[0] = %d", frame[0]);
        Log("p->SizeBuf[1] = %d", frame[1]);
        Log("p->RoutingType = %d", frame[2]);
        return {};
    }
    buffer[0] = uint8_t(packet.size());
    buffer[1] = uint8_t(packet.size() >> 8);
    return packet;
}
