#include "session/my_profile.h"

#include "net/packet_types.h"

PersonalStats MyProfile;

namespace {

// The fields of the texts in packets.
constexpr size_t email_size = 128, comment_size = 128;
constexpr size_t received_digits_size = 33, sent_digits_size = 30;

std::string DoubleAtSigns(std::string_view text)
{
    std::string doubled;
    for (const char character : text)
        doubled.append(character == '@' ? 2 : 1, character);
    return doubled;
}

ByteWriter SetProfilePacket(const PersonalStats& texts, uint32_t flags)
{
    ByteWriter packet = Packet(PacketSetProfile);
    packet.Text(texts.RealName, RealNameSize).Text(RemoveRedundantAtSigns(texts.Email), email_size);
    packet.Text(texts.Comment, comment_size).Text(texts.Digits, sent_digits_size).U32(flags);
    return packet;
}

} // namespace

Audience AudienceOf(uint32_t flags, PrivacyBits piece)
{
    if (flags & piece.NoOne)
        return Audience::NoOne;
    return flags & piece.Buddies ? Audience::Buddies : Audience::AllPlayers;
}

uint32_t FlagsFor(Audience audience, PrivacyBits piece)
{
    if (audience == Audience::AllPlayers)
        return 0;
    return audience == Audience::NoOne ? piece.NoOne : piece.Buddies;
}

void PersonalStats::Update(ByteReader profile)
{
    RealName = profile.Text(RealNameSize);
    Email = DoubleAtSigns(profile.Text(email_size));
    Comment = profile.Text(comment_size);
    Digits = profile.Text(received_digits_size);
    PrivacyFlags = profile.U32();
}

ByteWriter PersonalStats::TextsPacket() const
{
    return SetProfilePacket(*this, PrivacyUnchanged);
}

ByteWriter PersonalStats::PrivacyPacket() const
{
    return SetProfilePacket({}, PrivacyFlags);
}

std::string RemoveRedundantAtSigns(std::string_view text)
{
    std::string single;
    for (size_t i = 0; i < text.size(); i += text.substr(i).starts_with("@@") ? 2 : 1)
        single += text[i];
    return single;
}
