#include "practice/server/serve_notices.h"

#include "practice/server/practice_server.h"
#include "practice/server/serve_tournaments.h"

using namespace std::chrono_literals;

namespace practice {

namespace {

ByteWriter Tournament(uint32_t id, uint32_t room, TournamentState state, platform::seconds left)
{
    return TournamentStatusPacket(id, room, state, uint32_t(platform::WallTime() + left.count()));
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
