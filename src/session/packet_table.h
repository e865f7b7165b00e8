#pragma once

#include "base/bytes.h"
#include "net/packet_types.h"

#include <cstddef>

// Tables that say who handles which packet of a line. The handler is a function or a member
// function with the arguments that the table's owner needs.

template <class Handler = void (*)(ByteView packet)>
struct PacketRow {
    PacketKind Type;
    size_t LeastSize; // up to the last number that the handler always reads
    Handler Handle;
};

// False for a packet of another type, and for one that is too short, which is logged.
bool IsWholePacket(ByteView packet, PacketKind type, size_t least_size);

// For a handler that finds it out itself.
void LogShortPacket(ByteView packet);

// Null when the packet is to be ignored: the table doesn't have it, or it is too short.
template <class Handler, size_t Rows>
Handler FindPacketHandler(const PacketRow<Handler> (&table)[Rows], ByteView packet)
{
    for (const PacketRow<Handler>& row : table)
        if (IsWholePacket(packet, row.Type, row.LeastSize))
            return row.Handle;
    return nullptr;
}
