#include "session/number_packets.h"

#include "session/login_session.h"

uint32_t FirstNumber(ByteView packet)
{
    return ByteReader(packet).At(12).U32();
}

void SendNumber(PacketKind type, uint32_t number)
{
    Session.HandleDatagramToLoginServer(Packet(type).U32(number));
}
