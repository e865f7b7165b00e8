#include "session/packet_table.h"

#include "base/log.h"
#include "net/packet_frames.h"

bool IsWholePacket(ByteView packet, PacketKind type, size_t least_size)
{
    if (PacketType(packet) != type)
        return false;
    if (packet.size() >= least_size)
        return true;
    LogShortPacket(packet);
    return false;
}

void LogShortPacket(ByteView packet)
{
    Log("packet %d of %zu bytes is too short", PacketType(packet), packet.size());
}
