#include "loopback.h"
#include "net/packet_types.h"
#include "platform/os_window.h"
#include "session/voice_chat.h"

// One end of a voice chat, for a test: talks with the user of this number through the server on
// this port of the loopback address, until the server closes the connection. Packets without speech
// go back, which shows that all speech before them has been taken.
int main(int, char** arguments)
{
    platform::ScreenSize(); // connects to the desktop, as every program does first
    static RealTCPConnection server(uint16_t(std::atoi(arguments[1])), loopback, true);
    SendVoicePacket = [](const ByteWriter& packet) { server.SendDatagram(packet.Written()); };
    SetVoiceChatUID(uint32_t(std::atoi(arguments[2])));
    for (Bytes packet; !(packet = NextPacket(server)).empty();) {
        if (PacketType(packet) == PacketVoiceData)
            HandleVoiceDataPacket(packet);
        else
            server.SendDatagram(packet);
    }
    EndVoiceChat();
}
