#include "practice/server/serve_accounts.h"

#include "practice/server/practice_server.h"
#include "practice/server/room_pictures.h"
#include "practice/server/serve_rooms.h"
#include "session/my_profile.h"
#include "session/passwords.h"

#include <numeric>

namespace practice {

Accounts::Accounts(Server& server)
    : Subject(server),
      offers_no_avatars_(server.Options.Flag("--no-avatars", "lets nobody choose an avatar"))
{
    On(PacketSetAvatar, &Accounts::SetAvatar);
    On(PacketChangePassword, &Accounts::ChangePassword);
    On(PacketSetProfile, &Accounts::SetProfile);
}

void Accounts::FillAccount(User& user)
{
    std::vector<uint8_t>& avatars = user.Account.Avatars;
    avatars.resize(offers_no_avatars_ ? 0 : AvatarCount);
    std::iota(avatars.begin(), avatars.end(), 1);
}

void Accounts::SetAvatar(User& user, ByteReader packet)
{
    user.Account.Avatar = uint8_t(packet.U32() / AvatarFrameNumber(1, 0, 0));
    server_.Get<Rooms>().ShowAnew(user);
}

void Accounts::ChangePassword(User& user, ByteReader packet)
{
    const std::string password = packet.Text(DigestFieldSize);
    if (packet.Text(DigestFieldSize) != user.Password)
        return server_.SendNotice(user, "That is not your current password. It stays as it was.");
    user.Password = password;
    user.PasswordIsFixed = true;
}

void Accounts::SetProfile(User& user, ByteReader packet)
{
    Account& account = user.Account;
    if (const uint32_t flags = ByteReader(packet).At(328).U32(); flags != PrivacyUnchanged) {
        account.PrivacyBits = flags;
        return;
    }
    account.RealName = packet.Text(30);
    account.EMail = packet.Text(128);
    account.Comment = packet.Text(128);
    account.Digits = packet.Text(30);
}

} // namespace practice
