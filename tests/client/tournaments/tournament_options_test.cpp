#include "base/files.h"
#include "client/games/waiting_room.h"
#include "client/lobby/room_display.h"
#include "client/tournaments/tournament_steps.h"
#include "gui/file_requestor.h"
#include "practice/server/room_plans.h"
#include "session/number_packets.h"

#include <gmock/gmock.h>

#include <set>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

void ShowRows(Player& player)
{
    player.Click(player.The<GUIToggleButton>(player.The<RoomDisplayWindow>()));
}

TEST(TournamentOptions, RowsComeAndGoWithoutGaps)
{
    Player player(AsManager);
    OpenOptionsIn(player, "Tourneys");
    const GUIObject* const window = player.The<StartTournamentWindow>();
    const auto top_of = [&](Setting setting) { return ControlOf(player, setting)->Y; };
    const int height = window->Height;
    EXPECT_EQ(top_of(Setting::RoundCount), top_of(Setting::StartingTime) + 23);

    Choose(player, Setting::StartingTime, "Specify");
    EXPECT_TRUE(player.Shows("Month / Day / Hour"));
    EXPECT_EQ(top_of(Setting::Hour), top_of(Setting::StartingTime) + 23);
    EXPECT_EQ(top_of(Setting::RoundCount), top_of(Setting::Hour) + 23);
    EXPECT_EQ(window->Height, height + 23);

    Choose(player, Setting::Size, "Min 9, Max 16, 4 rounds");
    EXPECT_FALSE(player.Shows("Playoffs"));
    EXPECT_EQ(window->Height, height);
    Choose(player, Setting::Type, "Sealed");
    player.Click(ControlOf(player, Setting::Teams));
    EXPECT_TRUE(player.Shows("Playoffs"));
}

TEST(TournamentOptions, HideWithTheRoomAndKeepWhatTheNextOneAllows)
{
    Player player(AsManager);
    OpenOptionsIn(player, "Tourneys");
    Choose(player, Setting::RoundLength, "70 min");
    SendNumber(PacketChangeRoom, practice::LeaguesRoom);
    player.Settle();
    EXPECT_THAT(player.All<StartTournamentWindow>(), IsEmpty());

    player.Click("New League");
    for (const char* text : {"New League Options", "Harbour Sealed GT", "70 min", "4 weeks"})
        EXPECT_TRUE(player.Shows(text)) << text;
    player.Type("Every ");
    Choose(player, Setting::RoundLength, "70 min");
    player.Type("evening");
    EXPECT_TRUE(player.Shows("Every evening", player.The<StartTournamentWindow>()));
    player.Click("Cancel");
    EXPECT_THAT(player.All<StartTournamentWindow>(), IsEmpty());
    EXPECT_THAT(player.ServerGot(PacketCreateTournament), IsEmpty());
}

TEST(TournamentOptions, ABoosterDraftGathersItsPlayersAndStarts)
{
    Player player;
    OpenOptionsIn(player, "Drafts");
    Choose(player, Setting::Type, "Booster Draft");
    player.Fill(ControlOf(player, Setting::Description), "Late packs");
    player.Click("OK");
    EXPECT_THAT(player.All<StartTournamentWindow>(), IsEmpty());
    const GameStatusWindow* const room = player.The<GameStatusWindow>();
    EXPECT_TRUE(player.Shows("This is a Booster Draft", room));
    player.Wait(platform::seconds(10)); // for all seats to be taken
    player.Click("Start");
    player.Until([&] { return !player.ServerGot(PacketJoinGameServer).empty(); });
    EXPECT_THAT(player.All<GameStatusWindow>(), IsEmpty());
}

TEST(TournamentOptions, AConstructedOneCarriesTheDeckAndStarts)
{
    Player player;
    OpenOptionsIn(player, "Drafts");
    player.Wait(platform::seconds(2));
    player.Click("OK");
    player.Click("Cancel");
    player.Fill(DeckField(player), "nothing.dec");
    Choose(player, Setting::RoundLength, "50 min");
    player.Click("OK");
    EXPECT_THAT(
        player.Boxes(), ElementsAre(HasSubstr("Could not find deck named \"nothing.dec\"")));
    player.Click("Yes");
    EXPECT_THAT(player.ServerGot(PacketCreateTournament), IsEmpty());

    const Bytes legal = ReadRequiredFile(LegalDeck);
    std::string deck(legal.begin(), legal.end());
    deck.insert(deck.find('\n', deck.find("[deck]")) + 1, "1 77777 - Next Year's Card\n");
    ASSERT_TRUE(SaveFile("mine.dec", Bytes(deck.begin(), deck.end())));
    player.Fill(DeckField(player), "mine.dec");
    player.Fill(ControlOf(player, Setting::Description), "Harbour cup");
    player.Click("OK");
    const Bytes request = player.ServerGot(PacketCreateTournament).at(0);
    ByteReader reader(request);
    const uint32_t main = reader.At(120).U32(), side = reader.U32();
    EXPECT_GE(main, 40u);
    EXPECT_EQ(request.size(), 156 + 4 * (main + side));
    std::multiset<uint32_t> serials;
    for (reader.At(156); reader.Left();)
        serials.insert(reader.U32());
    for (const uint32_t serial : serials)
        EXPECT_EQ(serials.count(serial), 1u);
    EXPECT_TRUE(serials.contains(0)); // for the card that nobody has

    EXPECT_THAT(player.Boxes(), ElementsAre("You have submitted cards you do not own."));
    PresetFileAnswer = LegalDeck;
    player.Click("OK");
    player.Wait(platform::seconds(10)); // for all seats to be taken
    player.Click("Start");
    player.UntilShown("mulligan");
}

TEST(TournamentOptions, TheChosenDeckOutlastsOtherChanges)
{
    Player player;
    OpenOptionsIn(player, "Drafts");
    ASSERT_TRUE(SaveFile("decks/mine.dec", ReadRequiredFile(LegalDeck)));
    player.Click("Browse");
    player.Type("mine.dec\n");
    EXPECT_EQ(DeckField(player)->Text(), "decks/mine.dec");
    EXPECT_THAT(player.ServerGot(PacketCreateTournament), IsEmpty());

    Choose(player, Setting::Product, "Lanternmouth Themes");
    ChooseInMenu(player, "Nobody Mowed.", "The Third Letter.");
    Choose(player, Setting::Structure, "Single elimination");
    EXPECT_TRUE(player.Shows("The Third Letter."));
}

TEST(TournamentOptions, AManagerDeletesWhatHeHasMade)
{
    Player player(AsManager);
    OpenOptionsIn(player, "Drafts");
    player.Click(ControlOf(player, Setting::Queue));
    player.Click("OK");
    player.The<GameStatusWindow>()->Minimize();
    ShowRows(player);
    player.Click("tester's event");
    player.Click("Delete");
    player.Click("Yes");
    EXPECT_FALSE(player.Shows("tester's event"));
    EXPECT_THAT(player.All<GameStatusWindow>(), IsEmpty());
}

} // namespace
