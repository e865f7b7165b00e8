#include "client/shell/packet_dispatch.h"

#include "cards/string_constants.h"
#include "client/session/login_session.h"
#include "client/session/packet_table.h"
#include "client/shell/server_messages.h"
#include "client/shell/tournament_window.h"
#include "client/shell/voice_chat_window.h"

namespace {

// What the subjects ask when the server is ready for it, in this order.
void SendFirstRequests(ByteView)
{
    Session.HandleDatagramToLoginServer(Packet(PacketBuddyStatusRequest));
    Session.HandleDatagramToLoginServer(Packet(PacketStringTableSize).U32(ConstantStringTable.N()));
}

// By ascending type. A packet that isn't here is ignored.
constexpr PacketRow<> handlers[] = {
    {PacketNotice, 13, HandleNoticePacket},
    {PacketTournamentStatus, 29, HandleTournamentStatusPacket},
    {PacketServerQuestion, 16, HandleQuestionPacket},
    {PacketVoiceChatStarted, 16, HandleVoiceChatStartPacket},
    {PacketVoiceChatEnded, 16, HandleVoiceChatEndPacket},
    {PacketLoginComplete, 12, SendFirstRequests},
};

} // namespace

void DispatchLoginServerPacket(ByteView packet)
{
    if (const auto handle = FindPacketHandler(handlers, packet))
        handle(packet);
}
