#include "session/passwords.h"

#include "base/md5.h"
#include "net/packet_types.h"

#include <algorithm>

namespace {

constexpr size_t shortest_password = 6;
constexpr size_t packet_size = 80;

bool HasOnly(std::string_view text, char first, char last)
{
    return std::ranges::all_of(
        text, [=](char letter) { return letter >= first && letter <= last; });
}

} // namespace

std::string_view ValidateNewPassword(std::string_view password, std::string_view confirmation)
{
    if (password != confirmation)
        return "New password and confirmation of new password do not match. Your password has not "
               "been changed.";
    if (password.size() < shortest_password)
        return "Passwords must be at least six characters long. Your password has not been "
               "changed.";
    if (HasOnly(password, 'a', 'z') || HasOnly(password, 'A', 'Z'))
        return "Password must contain either a mixture of upper and lower case letters or at least "
               "one non-alphabetic character. Your password has not been changed.";
    if (password.starts_with(DigestMark))
        return "Passwords must not begin with #~. Your password has not been changed.";
    return {};
}

ByteWriter ChangePasswordPacket(std::string_view current, std::string_view password)
{
    ByteWriter packet = Packet(PacketChangePassword);
    packet.Text(ConvertStringToMD5(password), DigestFieldSize);
    packet.Text(ConvertStringToMD5(current), DigestFieldSize).At(packet_size);
    return packet;
}
