#include "practice/server/serve_tournaments.h"

#include "base/text_format.h"
#include "gfx/text_markup.h"
#include "practice/server/practice_server.h"
#include "practice/server/serve_games.h"
#include "practice/server/serve_rooms.h"
#include "session/login_session.h"

namespace practice {

namespace {

std::string FieldsOf(ByteReader request)
{
    std::string line;
    const auto add = [&](const char* name, uint32_t value) {
        line += StringPrintF(" %s=%u", name, value);
    };
    request.At(12);
    for (const char* name :
         {"type", "pick_time", "min", "max", "cut_to", "playoffs", "type_after_cut", "start"})
        add(name, request.U32());
    for (const char* name :
         {"weekly", "rounds", "pause", "round_length", "rounds_before_cut", "structure",
          "deck_time", "options", "weeks", "pack_days", "k", "tickets", "prizes"})
        add(name, request.U8());
    add("min_rating", request.At(58).U16());
    add("max_rating", request.U16());
    add("qualifier", request.At(64).U32());
    add("deck", request.At(120).U32());
    add("sideboard", request.U32());
    return line;
}

} // namespace

Tournaments::Tournaments(Server& server) : Subject(server)
{
    On(PacketCreateTournament, &Tournaments::Create);
    On(PacketDeleteTournament, &Tournaments::Remove);
    On(PacketFinishTournament, &Tournaments::Remove);
}

void Tournaments::Create(User& user, ByteReader packet)
{
    constexpr size_t description_size = 50;
    const uint32_t type = packet.U32(), pick_time = packet.U32(), start = packet.At(40).U32();
    const platform::seconds deck_time(60 * packet.At(50).U8());
    const std::string description = PlainText(packet.At(68).Text(description_size));
    const std::string title = description.empty() ? user.Name + "'s event" : description;
    const uint32_t deck_size = packet.At(120).U32();
    server_.WriteLog(user.Name + " sets up \"" + title + "\":" + FieldsOf(packet));

    Games& games = server_.Get<Games>();
    Game& game = games.Open({
        .ID = server_.NewTournamentID(),
        .Type = type,
        .PlayFormat = TwoToEightPlayers,
        .Host = user.ID,
        .Room = server_.Get<Rooms>().RoomOf(user),
        .Title = title,
        .DeckTime = deck_time,
        .PicksAreTimed = pick_time != 0,
        .Time = start,
    });
    // A manager may come without one, and plays with the toy game's own.
    const bool needs_no_deck = deck_size == 0 && user.Account.Flags & AccountManagesEvents;
    if (needs_no_deck || games.AcceptDeck(user, game, packet.At(156), deck_size, 0))
        games.Seat(game, user);
}

void Tournaments::Remove(User& user, ByteReader packet)
{
    if (user.Account.Flags & AccountManagesEvents)
        server_.Get<Games>().Remove(packet.U32());
}

} // namespace practice
