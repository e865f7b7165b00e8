#pragma once

#include "net/aes.h"

// How packets travel.
//
// Every packet begins with 12 bytes: its length in two, eight that only the connection uses, and
// its type in two. Until a connection has a key, packets travel as they are. Then each is
// compressed and encrypted and travels in a frame that begins with its own length.

constexpr size_t PacketHeaderSize = 12;
constexpr size_t LargestFrame = 0x7FFF;  // also of packets that are sent
constexpr size_t LargestPacket = 0xFFFF; // that can be unpacked from a frame

inline uint16_t PacketType(ByteView packet)
{
    return ByteReader(packet).At(10).U16();
}

// Whether a packet can travel. Near the limit, that depends on how well it is compressed.
bool FitsInFrame(ByteView packet);

// Needs a packet of PacketHeaderSize to LargestFrame bytes.
Bytes EncodeFrame(ByteView packet, const Rijndael& cipher);

// Decrypts the frame in place and unpacks its packet into a buffer of LargestPacket bytes. Gives
// the packet, or nothing when the frame is damaged: the log then says how.
[[nodiscard]] ByteView
DecodeFrame(std::span<uint8_t> frame, const Rijndael& cipher, std::span<uint8_t> buffer);
