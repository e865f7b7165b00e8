#pragma once

#include "client/player.h"

#include <algorithm>

// What the server got of a type, without what the line writes into a header. So it compares with
// Packet(type).U32(7).Written().
inline std::vector<Bytes> SentPackets(const Player& player, int type)
{
    constexpr size_t type_offset = 10;
    std::vector<Bytes> packets = player.ServerGot(type);
    for (Bytes& packet : packets)
        std::fill_n(packet.begin(), type_offset, 0);
    return packets;
}
