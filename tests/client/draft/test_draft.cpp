#include "client/draft/test_draft.h"

#include "client/test_server.h"

#include <algorithm>

namespace {

std::shared_ptr<practice::GameLine> HandOff(Server& server, uint32_t game_type, int seats)
{
    GameServerHandoffPacket table = {
        .GameID = server.NewGameID() | 7,
        .TournamentID = server.NewTournamentID(),
        .GameType = game_type,
        .NSeats = uint8_t(seats),
    };
    for (int seat = 0; seat < std::min(seats, DraftSeats); ++seat)
        table.Seats[seat] = {900u + seat, "Seat" + std::to_string(seat), "", uint16_t(seat + 1)};
    return server.Get<practice::Handoffs>().HandOff(*server.SignedInUsers().at(0), table);
}

} // namespace

TestDraft::TestDraft(Player& player, uint32_t game_type, int seats)
    : Line(HandOff(player.TheServer(), game_type, seats)), player_(player)
{
    player.Settle();
}

void TestDraft::Send(const ByteWriter& packet)
{
    Line->Send(packet);
    player_.Settle();
}

std::vector<DraftCard> SomeDraftCards(int count)
{
    std::vector<int> ids = practice::CardStock().CollectorsCards();
    ids.erase(std::ranges::unique(ids).begin(), ids.end());
    std::vector<DraftCard> cards;
    for (int i = 0; i < count; ++i)
        cards.push_back({ids.at(i), uint32_t(i + 1)});
    return cards;
}

DraftWindow& TheDraft()
{
    return *DraftWindows.at(DraftWindows.size() - 1);
}

DraftCardWindow* CardOnOffer(Player& player, int place)
{
    return player.The<CardSelectionWindow>()->Cards().at(place);
}

void AwaitPick(Player& player, Caller caller)
{
    const auto may_pick = [] {
        return !DraftWindows.empty() && !TheDraft().State().Offer.empty() &&
               TheDraft().State().MayPick();
    };
    player.Until(may_pick, platform::seconds(60), caller);
    player.Wait(platform::seconds(1)); // in which a new pack takes no click
}

void PassTheToss(Player& player)
{
    player.Click("Yes");
    player.Until([&] { return !player.Boxes().empty(); });
    player.Click("Yes");
}
