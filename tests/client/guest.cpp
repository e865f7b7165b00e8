#include "client/guest.h"

#include "base/md5.h"
#include "client/player.h"
#include "client/test_server.h"

namespace {

constexpr uint32_t build = 962;

std::vector<Guest*> guests;

} // namespace

Guest::Guest(Player& player, const std::string& name)
    : Name(name), player_(player),
      line_(std::make_unique<RealTCPConnection>(player.TheServer().Port, address, true))
{
    guests.push_back(this);
    player_.Until([this] { return !Got(PacketEncryptionKey).empty(); });
    Send(Packet(PacketLogIn).U32(build).Text(Name, 30).Text(ConvertStringToMD5("secret")).At(92));
    player_.Until([this] { return !Got(PacketLoginComplete).empty(); });
    ID = ByteReader(Got(PacketLoginAck).front()).At(12).U32();
}

Guest::~Guest()
{
    Send(Packet(PacketLogOut).At(20).Text(""));
    std::erase(guests, this);
}

void Guest::Send(const ByteWriter& packet)
{
    line_->SendDatagram(packet.Written());
    player_.Settle();
}

std::vector<Bytes> Guest::Got(int type) const
{
    std::vector<Bytes> packets = received_;
    std::erase_if(packets, [type](const Bytes& packet) { return PacketType(packet) != type; });
    return packets;
}

void Guest::LetAllReceive()
{
    for (Guest* const guest : guests)
        for (ByteView packet; !(packet = guest->line_->ReceiveDatagram()).empty();)
            guest->received_.emplace_back(packet.begin(), packet.end());
}
