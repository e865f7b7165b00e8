#include "card_views/card_face.h"
#include "client/draft/draft_layout.h"
#include "client/draft/draft_state.h"
#include "net/packet_types.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Cards = std::vector<DraftCard>;

constexpr DraftCard a = {11, 1}, b = {12, 2}, c = {13, 3}, d = {14, 4}, taken = {};

DraftSequel Show(DraftState& state, Cards cards, bool my_turn, int last_picker = 1)
{
    return state.TakeTable({{.Cards = std::move(cards)}, my_turn ? 0 : 1, 2, last_picker, my_turn});
}

std::array<int, 4> Sides(const Area& area)
{
    return {area.X, area.Y, area.Width, area.Height};
}

TEST(DraftPackets, HaveTheirFieldsWhereServersPutThem)
{
    ByteWriter packet = Packet(PacketRochesterTable).U32(77).U32(0xFFFFFFFF);
    packet.U8(200).U8(5).U8(6).U8(3).U8(0xFF).U8(2).U8(1).At(32).U32(41);
    packet.At(60).U32(11).U32(1).U32(12).U32(2).U32(13); // it ends within its third card
    const RochesterTablePacket table = ReadRochesterTable(packet.Written());
    EXPECT_EQ(table.Pack.Cards, (Cards{a, b}));
    EXPECT_THAT(
        (std::array{
            int(table.Pack.Token), table.Pack.TimeLeft, table.Pack.PacksLeft, table.Pack.PicksMade,
            table.CurrentPicker, table.NextPicker, table.LastPicker, int(table.MyTurn),
            table.LastPicks[1]}),
        ElementsAre(77, 0, 5, 6, 3, NoSeat, 2, 1, 41));

    ByteWriter pack = Packet(PacketDraftPack).At(20).U8(99).At(24).U32(11).U32(1).At(999);
    EXPECT_EQ(ReadDraftPack(pack.Written()).Cards.size(), 15u);
    EXPECT_EQ(ReadDraftPack(pack.Written()).Cards[0], a);

    ByteWriter result = Packet(PacketDraftPickResult).U32(11).At(204).U8(255).At(208).U32(12);
    EXPECT_EQ(ReadDraftPickResult(result.Written()).Picks.size(), 48u);
    EXPECT_EQ(ReadDraftPickResult(result.Written()).OwnPick, 12);
}

TEST(DraftState, ABoosterPickEmptiesTheOfferAndCtrlOnlyReserves)
{
    DraftState state(false, 8);
    EXPECT_TRUE(state.TakePack({.Cards = {a, b}}).Chirp);
    EXPECT_EQ(state.Click(a, true).Reserve, 1u);
    EXPECT_FALSE(state.Click(a, true).Reserve);
    EXPECT_EQ(state.Click(b, true).Reserve, 2u);
    EXPECT_THAT(state.Reserves, ElementsAre(b));

    (void)state.TakePack({.Cards = Cards(15, c)});
    EXPECT_EQ(state.Offer.size(), 15u);
    EXPECT_EQ(state.Offer[1], b);

    EXPECT_EQ(state.Click(a, false).Pick, 1u);
    EXPECT_THAT(state.Offer, IsEmpty());
    EXPECT_THAT(state.Picks, IsEmpty()); // until the server says so
}

TEST(DraftState, ReservesWaitForTheTurn)
{
    DraftState state(true, 4);
    (void)Show(state, {a, b, c, d}, false);
    for (const DraftCard& card : {a, b, c, d})
        EXPECT_FALSE(state.Click(card, card == c).Reserve);
    EXPECT_THAT(state.Reserves, ElementsAre(a, b, c));
    (void)state.Click(b, false);
    EXPECT_THAT(state.Reserves, ElementsAre(a, c));

    // The first choice goes just as the turn comes.
    const DraftSequel sequel = Show(state, {taken, b, c, d}, true);
    EXPECT_EQ(sequel.Pick, c.Serial);
    EXPECT_EQ(sequel.Fly->CardID, a.CardID);
    EXPECT_THAT(state.Picks, IsEmpty());
    EXPECT_FALSE(Show(state, {taken, b, taken, d}, false).Pick);
    EXPECT_THAT(state.Picks, ElementsAre(c.CardID));
    EXPECT_THAT(state.Reserves, IsEmpty());
}

TEST(DraftState, ATurnIsOnePickAndNoneDuringAHold)
{
    DraftState state(true, 4);
    (void)Show(state, {a, b}, true);
    state.SetHold(true);
    EXPECT_FALSE(state.Click(a, false).Pick);
    EXPECT_THAT(state.Reserves, ElementsAre(a));
    state.SetHold(false);
    EXPECT_EQ(state.Click(b, false).Pick, b.Serial);
    EXPECT_FALSE(state.Click(a, false).Pick);
}

TEST(DraftState, TheFirstCardThatWentFliesToASeatThatExists)
{
    for (const int seat : {3, 4, NoSeat, 100}) {
        DraftState state(true, 4);
        (void)Show(state, {a, b, c}, true);
        const DraftSequel sequel = Show(state, {a, taken, taken}, false, seat);
        EXPECT_THAT(state.Picks, ElementsAre(b.CardID));
        ASSERT_EQ(sequel.Fly.has_value(), seat == 3);
        EXPECT_TRUE(!sequel.Fly || (sequel.Fly->Place == 1 && sequel.Fly->Seat == 3));
    }
}

TEST(DraftState, APacksLastCardCountsOnce)
{
    DraftState state(true, 4);
    (void)Show(state, {taken, b}, true);
    const DraftSequel sequel = state.TakeResult({{a.CardID, b.CardID}, b.CardID});
    EXPECT_EQ(sequel.Fly->Place, 1);
    EXPECT_EQ(state.LastPicks[0], b.CardID);
    EXPECT_EQ(state.CurrentPicker, NoSeat);
    EXPECT_FALSE(Show(state, {c, d}, false).Fly);
    EXPECT_THAT(state.Picks, ElementsAre(a.CardID, b.CardID));
}

TEST(DraftState, TheTestPlayerTakesTheFirstCardIfThereIsOne)
{
    DraftState booster(false, 8, true), rochester(true, 8, true);
    EXPECT_FALSE(booster.TakePack({}).Pick);
    EXPECT_EQ(booster.TakePack({.Cards = {b, a}}).Pick, b.Serial);
    EXPECT_FALSE(Show(rochester, {a, b}, false).Pick);
    EXPECT_EQ(Show(rochester, {taken, b}, true).Pick, b.Serial);
    EXPECT_FALSE(Show(rochester, {taken, taken}, true).Pick);
}

TEST(DraftState, TheLastSecondsBlinkAndGrowLouder)
{
    DraftState state(false, 8);
    (void)state.TakePack({.TimeLeft = 384});
    EXPECT_FALSE(state.CountDown() || state.Ticking);
    EXPECT_TRUE(state.CountDown() && state.Ticking && state.Blink);
    EXPECT_EQ(state.TickVolume(), 95);
    EXPECT_TRUE(state.CountDown() && !state.Blink);
    EXPECT_EQ(state.TickVolume(), 99);

    (void)state.TakePack({.TimeLeft = 1});
    EXPECT_FALSE(state.Ticking);
    EXPECT_TRUE(state.CountDown());
    EXPECT_EQ(state.TickVolume(), 127);
    EXPECT_FALSE(state.CountDown());

    DraftState watching(true, 8);
    (void)watching.TakeTable({{.TimeLeft = 100}});
    EXPECT_TRUE(watching.CountDown() && watching.Ticking && !watching.Blink);
}

TEST(DraftLayout, ThePickAreaTakesTheGridOfItsShape)
{
    EXPECT_THAT(Sides(PlaceInPickArea(6, 700, 400)), ElementsAre(106, 138, 90, 122));
    EXPECT_THAT(Sides(PlaceInPickArea(14, 1508, 150)), ElementsAre(1408, 8, 92, 123));
    EXPECT_THAT(Sides(PlaceInPickArea(0, 500, 0)), ElementsAre(8, 8, 5, 5));
}

TEST(DraftLayout, FiveSeatsAreThreeAndTwo)
{
    EXPECT_THAT(Sides(LayOutRochesterSeat(2, 5, 600, 600).Face), ElementsAre(464, 103, 72, 68));
    EXPECT_THAT(Sides(LayOutRochesterSeat(3, 5, 600, 600).Face), ElementsAre(414, 429, 72, 68));
    EXPECT_EQ(LayOutRochesterSeat(4, 5, 600, 600).Card.X, 114);
}

TEST(DraftLayout, RochesterCardsShowTheirTextInTheSmallestWindow)
{
    const Area picks = LayOutDraftRoom(true, 784, 530).PickArea;
    EXPECT_GT(PlaceInPickArea(0, picks.Width, picks.Height).Width, WidestCardWithoutText);
}

TEST(DraftLayout, TheArrowShowsTheWayRoundTheTable)
{
    for (const int seats : {4, 5, 8}) {
        const int top = (seats + 1) / 2;
        for (int seat = 0; seat < seats; ++seat) {
            SCOPED_TRACE(testing::Message() << seat << " of " << seats);
            const bool on_top = seat < top;
            const auto way = [](bool right) { return right ? TurnArrow::Right : TurnArrow::Left; };
            EXPECT_EQ(TurnArrowOf(seat, (seat + 1) % seats, seats), way(on_top));
            EXPECT_EQ(TurnArrowOf(seat, (seat + seats - 1) % seats, seats), way(!on_top));
            EXPECT_EQ(TurnArrowOf(seat, seat, seats), TurnArrow::Both);
        }
    }
}

} // namespace
