#include "practice/server/serve_notices.h"

#include "practice/server/practice_server.h"

using namespace std::chrono_literals;

namespace practice {

namespace {

enum TournamentState : uint32_t { NotStarted = 1, InRound = 4 };

ByteWriter Tournament(uint32_t id, uint32_t room, TournamentState state, platform::seconds left)
{
    constexpr uint8_t round = 1;
    const auto end = uint32_t(platform::WallTime() + left.count());
    return Packet(PacketTournamentStatus).U32(id).U32(room).U32(state).U32(end).U8(round).At(32);
}

} // namespace

Notices::Notices(Server& server)
    : Subject(server),
      wanted_(server.Options.Flag("--notices", "greets in a box and shows two tournaments"))
{
}

void Notices::LoggedIn(User& user)
{
    if (!wanted_)
        return;
    server_.Send(user, Tournament(1, user.Account.Room, NotStarted, 10min));
    server_.Send(user, Tournament(2, user.Account.Room, InRound, 50s));
    server_.SendNotice(user, "Welcome to the practice server, " + user.Name + ".");
}

} // namespace practice
