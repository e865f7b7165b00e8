#include "practice/server/serve_drafts.h"

#include "cards/play_formats.h"
#include "practice/server/practice_server.h"
#include "practice/server/residents.h"
#include "practice/server/serve_channels.h"
#include "practice/server/serve_rooms.h"
#include "session/game_types.h"

namespace practice {

namespace {

constexpr uint32_t draft_bits = 7; // of a game id

bool IsRochester(uint32_t game_type)
{
    return (game_type & GameTypeIDMask) == GameTypeRochesterDraft;
}

} // namespace

Drafts::Drafts(Server& server)
    : Subject(server),
      type_after_log_in_(server.Options.Number(
          "--draft TYPE", "begins a draft after the log-in: 3 with boosters, 35 Rochester")),
      seats_after_log_in_(server.Options.Number(
          "--drafters N", "so many sit at that draft's table",
          IsRochester(type_after_log_in_) ? 4 : DraftSeats))
{
    const uint32_t type = type_after_log_in_;
    if (type != 0 && type != GameTypeBoosterDraft && type != GameTypeRochesterDraft)
        server.Options.Refuse("--draft is 3 or 35");
    if (seats_after_log_in_ < 1 || seats_after_log_in_ > DraftSeats)
        server.Options.Refuse("--drafters is from 1 to 8");
    On(PacketResign, &Drafts::Resign);
}

DraftServer* Drafts::Start(
    const User& user, uint32_t tournament_id, uint32_t game_type,
    const std::vector<uint32_t>& seats, const DeckBuilding::StartGame& start_game,
    platform::seconds deck_time)
{
    const LegalityFormat* const format = FindLegalityFmt(int(game_type));
    if (!format || format->LIMITED_DESC.Children.empty())
        return nullptr;
    std::erase_if(
        Tables, [&](const auto& old) { return &old->Line->Player == &user && old->IsOver(); });

    GameServerHandoffPacket table = {
        .GameID = server_.NewGameID() | draft_bits,
        .TournamentID = tournament_id,
        .GameType = game_type,
    };
    for (const uint32_t id : seats)
        if (const RoomPerson person = server_.Get<Rooms>().PersonOf(id); person.ID)
            table.Seats.at(table.NSeats++) = {id, person.Name, "", uint16_t(person.Avatar)};

    const auto make = IsRochester(game_type) ? NewRochesterDraft : NewBoosterDraft;
    DraftServer& draft =
        *Tables.emplace_back(make(server_, server_.Get<Handoffs>().HandOff(user, table)));
    draft.Finished = [=, this, &user, &draft] {
        server_.Get<DeckBuilding>().Begin(
            user, tournament_id, int(game_type), draft.Picks, start_game, deck_time);
    };
    return &draft;
}

void Drafts::SendLine(uint32_t tournament_id, uint32_t writer_id, std::string_view line)
{
    for (const auto& draft : Tables)
        if (draft->Line->Handoff.TournamentID == tournament_id && !draft->IsOver())
            draft->Line->Send(
                ChatPacket({CHAT_DRAFT, draft->Line->Handoff.GameID}, writer_id, line));
}

void Drafts::LoggedIn(User& user)
{
    bool is_drafting = false;
    for (const auto& draft : Tables) {
        if (&draft->Line->Player != &user || draft->IsOver())
            continue;
        is_drafting = true;
        server_.Send(user, HandoffPacket(draft->Line->Handoff));
    }
    if (!type_after_log_in_ || is_drafting)
        return;
    std::vector<uint32_t> seats = {user.ID};
    while (seats.size() < seats_after_log_in_)
        seats.push_back(Residents[seats.size()].ID);
    Start(user, server_.NewTournamentID(), type_after_log_in_, seats);
}

bool Drafts::Resign(User& user, ByteReader packet)
{
    const uint32_t game_id = packet.U32();
    for (const auto& draft : Tables) {
        if (&draft->Line->Player == &user && draft->Line->Handoff.GameID == game_id) {
            draft->Close();
            return true;
        }
    }
    return false;
}

} // namespace practice
