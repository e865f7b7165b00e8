#include "base/files.h"
#include "card_views/large_card.h"
#include "client/chat/chat_panel.h"
#include "client/chat/user_actions.h"
#include "client/collection/binder.h"
#include "client/collection/collection_files.h"
#include "client/collection/my_collection.h"
#include "client/collection/trade_window.h"
#include "client/collection/trading.h"
#include "client/guest.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "client/player.h"
#include "client/test_server.h"
#include "gui/text_box.h"
#include "practice/server/serve_collections.h"
#include "session/login_session.h"

#include <gmock/gmock.h>

#include <filesystem>

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr int warden = 1001, island = 1026;
constexpr uint32_t pemberly = 904;

// The player offers his islands, and his partner her four wardens.
struct TradingTest : testing::Test {
    explicit TradingTest(const char* partner_name = "ann")
    {
        player.SignIn();
        player.Wait(2s);
        me = Session.MyUserID;
        ann.emplace(player, partner_name);
        for (const CardCopy& copy : CopiesOf(me, island))
            MarkForTrade(copy.Serial, true);
        SyncCollectionAndDeckEditor();
        PartnerMarks(CopiesOf(ann->ID, warden), CopyForTrade);
    }

    const CardCollection& Truth(uint32_t user_id)
    {
        return player.TheServer().Get<practice::Collections>().Of(user_id);
    }

    std::vector<CardCopy> CopiesOf(uint32_t user_id, int card_id)
    {
        std::vector<CardCopy> copies = Truth(user_id).Copies();
        std::erase_if(copies, [&](const CardCopy& copy) { return copy.CardID != card_id; });
        return copies;
    }

    void PartnerMarks(std::vector<CardCopy> copies, uint8_t flags)
    {
        for (CardCopy& copy : copies)
            copy.Flags = flags;
        ann->Send(TradeMarksPackets({0, copies})[0]);
    }

    void PartnerAsks() { ann->Send(Packet(PacketTradeRequest).At(60).U32(me)); }

    void Begin()
    {
        PartnerAsks();
        player.Click("Yes");
        ASSERT_TRUE(AmITrading());
    }

    TradeState PartnersView()
    {
        return *ReadTradeState(ByteReader(ann->Got(PacketTradeState).back()));
    }
    void PartnerWants(const std::vector<CardCopy>& copies)
    {
        ann->Send(TradeWishPacket({me, 0, false, copies}));
    }
    void PartnerConfirms(const TradeState& seen)
    {
        ann->Send(TradeWishPacket({me, seen.Revision, true, seen.Get}));
    }

    CardWindow* FirstCard() { return player.All<CardWindow>(player.The<Binder>()).at(0); }

    Player player;
    std::optional<Guest> ann;
    uint32_t me = 0;
};

TEST_F(TradingTest, TwoPlayersTradeExactlyWhatTheyConfirm)
{
    CardCollection mine = Truth(me), hers = Truth(ann->ID);
    const std::vector<CardCopy> islands = CopiesOf(me, island), wardens = CopiesOf(ann->ID, warden);
    PartnerAsks();
    EXPECT_THAT(player.Boxes(), ElementsAre("ann wants to trade. Do you accept?"));
    player.Click("Yes");
    EXPECT_TRUE(player.Shows("ann: 4 cards"));
    EXPECT_EQ(ReadAddedCards(ByteReader(ann->Got(PacketCardsAdded).back()))->Copies.size(), 20u);

    player.DoubleClick(FirstCard());
    player.Click("Take", platform::ShiftHeld);
    EXPECT_TRUE(player.Shows("4 Queue Warden (GT)"));
    player.Click("Put Back");
    player.Click("Put Back");
    EXPECT_TRUE(player.Shows("You get: 2"));

    // Of her wish stays what is on offer, once.
    PartnerWants({islands[3], islands[3], CopiesOf(me, warden)[0], wardens[3]});
    EXPECT_TRUE(player.Shows("You give: 1"));

    player.Type("deal?\n");
    EXPECT_THAT(ByteReader(ann->Got(PacketChat).back()).At(24).Text(), HasSubstr("deal?"));
    ann->Send(Packet(PacketChat).U32(me).U32(CHAT_TRADE).At(24).Text("@[Island@]"));
    player.Click(
        Spot(player.The<GUIUnFramedChatBox>(CollectionWindowForUID(ann->ID))->ChatText, 45, 20));
    EXPECT_EQ(GetAttrValue(ATTR_CARD_ID, 0, player.The<LargeCardWindow>()->CardAttributes), island);

    player.Wait(1s);
    player.Click("Confirm");
    EXPECT_TRUE(player.Shows("You have confirmed. Waiting for ann."));
    PartnerConfirms(PartnersView());
    player.Wait(2s);
    EXPECT_FALSE(AmITrading());
    EXPECT_FALSE(MainWindow->Collection->IsHidden());
    EXPECT_TRUE(player.Shows("New cards"));
    EXPECT_THAT(ann->Got(PacketTradeClosed), SizeIs(1));

    const auto move = [](CardCopy copy, CardCollection& from, CardCollection& to) {
        from.RemoveCardFromCollection(copy.Serial);
        to.AddNewCardsToCollection({{{copy.Serial, copy.CardID}}});
    };
    move(wardens[0], hers, mine);
    move(wardens[1], hers, mine);
    move(islands[3], mine, hers);
    EXPECT_EQ(Truth(me).Copies(), mine.Copies());
    EXPECT_EQ(Truth(ann->ID).Copies(), hers.Copies());
    EXPECT_EQ(ReadCollection("tester.dat"), mine.Copies());
    EXPECT_THAT(ReadCollection("trades/ann.dat"), ElementsAre(wardens[2], wardens[3]));
}

TEST_F(TradingTest, TheSameOfferIsNotSentAgain)
{
    Begin();
    player.Click("Cancel Trade");
    EXPECT_FALSE(AmITrading());
    EXPECT_THAT(ann->Got(PacketTradeClosed), SizeIs(1));

    // This time he asks, through the menu of a chat line of hers.
    ann->Send(Packet(PacketChat).U32(me).U32(CHAT_PRIVATE).At(24).Text("again?"));
    player.RightClick("again?");
    player.Click("Trade");
    CardCollection his_offer;
    his_offer.AddNewCardsToCollection(CopiesOf(me, island));
    ann->Send(Packet(PacketTradeAccept).U32(me).Raw(his_offer.Digest()));
    const AddedCards sent = *ReadAddedCards(ByteReader(ann->Got(PacketCardsAdded).back()));
    EXPECT_EQ(sent.Flags, AddedCards::AreAsStored);
    EXPECT_THAT(sent.Copies, IsEmpty());
    EXPECT_TRUE(
        player.TheServer().HasLogged("tester: the stored offer is right, 0 cards are sent"));
    EXPECT_TRUE(player.Shows("ann: 4 cards"));

    player.RightClick("again?");
    EXPECT_THAT(player.ShownTexts(), testing::Not(testing::Contains("Trade")));
}

TEST_F(TradingTest, NobodyConfirmsWhatHeHasNotSeen)
{
    const std::vector<CardCopy> islands = CopiesOf(me, island), wardens = CopiesOf(ann->ID, warden);
    const MD5Digest before = Truth(me).Digest();
    Begin();
    player.DoubleClick(FirstCard());
    PartnerWants({islands[0]});
    player.Wait(1s);
    player.Click("Confirm");
    const TradeState fair = PartnersView();
    EXPECT_TRUE(fair.PartnerHasConfirmed);

    PartnerWants(islands);
    EXPECT_TRUE(player.Shows("Nobody has confirmed."));
    PartnerConfirms(fair);
    ann->Send(TradeWishPacket({me, PartnersView().Revision, true, fair.Get}));
    EXPECT_TRUE(player.Shows("Nobody has confirmed."));
    PartnerConfirms(PartnersView());
    EXPECT_TRUE(player.Shows("ann has confirmed."));

    // She keeps the warden after all, while he is pressing the button.
    player.Wait(1s);
    player.Press("Confirm");
    PartnerMarks({wardens[0]}, 0);
    player.Release();
    player.Wait(2s);
    EXPECT_TRUE(player.Shows("You get: 0"));
    EXPECT_TRUE(player.Shows("ann: 3 cards"));
    EXPECT_TRUE(player.Shows("Nobody has confirmed."));

    // Nor does a part of a trade pass for the trade, or an unknown card for none.
    ByteWriter state = Packet(PacketTradeState).U8(0).U8(1).U8(1).At(16).U32(ann->ID).U32(99);
    WriteCopies(state, {{wardens[1], {1, 77777}}});
    for (size_t size = 12; size < state.Written().size(); ++size)
        player.TheServer().Send(ByteView(state.Written()).first(size));
    player.Settle();
    EXPECT_TRUE(player.Shows("You give: 20"));
    player.ServerSends(state);
    EXPECT_TRUE(player.Shows("1 Unknown card 77777"));
    EXPECT_EQ(Truth(me).Digest(), before);
}

TEST_F(TradingTest, WhatThePartnerHasJustChangedCannotBeConfirmed)
{
    const std::vector<CardCopy> islands = CopiesOf(me, island), wardens = CopiesOf(ann->ID, warden);
    const auto HasConfirmed = [&] { return PartnersView().PartnerHasConfirmed; };
    Begin();
    player.DoubleClick(FirstCard());
    const ScreenPoint confirm = *Spot("Confirm").Find(nullptr);
    const auto ClickOnConfirm = [&] { player.Click(Spot::OnScreen(confirm.X, confirm.Y)); };
    ClickOnConfirm();
    EXPECT_TRUE(HasConfirmed()) << "his own change he has seen";

    for (size_t i = 0; i < 10; ++i) {
        PartnerWants({islands[i]});
        ClickOnConfirm();
        player.Wait(900ms);
        ClickOnConfirm();
        EXPECT_FALSE(HasConfirmed());
    }
    player.Wait(100ms);
    ClickOnConfirm();
    EXPECT_TRUE(HasConfirmed());

    // What has changed behind another tab is new to him when he comes back.
    player.OpenTab(MainWindow->Room);
    PartnerMarks({wardens[0]}, 0);
    player.Wait(5s);
    player.OpenTab(CollectionWindowForUID(ann->ID));
    ClickOnConfirm();
    EXPECT_FALSE(HasConfirmed());
    player.Wait(1s);
    ClickOnConfirm();
    EXPECT_TRUE(HasConfirmed());
}

// A server that leaves the answers to the test.
struct SlowTrades : practice::Subject {
    explicit SlowTrades(practice::Server& server) : Subject(server)
    {
        On(PacketTradeState, &SlowTrades::Swallow);
    }
    bool Swallow(practice::User&, ByteReader) { return true; }
};

TEST_F(TradingTest, OnASlowLineNoPickIsForgotten)
{
    const std::vector<CardCopy> wardens = CopiesOf(ann->ID, warden), islands = CopiesOf(me, island);
    uint32_t revision = 0;
    const auto Answer = [&](size_t get, size_t give = 0) {
        ByteWriter state = Packet(PacketTradeState).U8(0).U8(uint8_t(get)).U8(uint8_t(give));
        state.At(16).U32(ann->ID).U32(++revision);
        WriteCopies(state, std::span(wardens).first(get));
        player.ServerSends(WriteCopies(state, std::span(islands).first(give)));
    };
    const auto Wanted = [&] { return player.ServerGot(PacketTradeState).back().at(13); };
    Begin();
    player.TheServer().Add<SlowTrades>();

    player.DoubleClick(FirstCard());
    player.Click("Take");
    Answer(1);
    player.Click("Take");
    EXPECT_EQ(Wanted(), 3);
    Answer(1, 1); // she has chosen something meanwhile
    player.Click("Take");
    EXPECT_EQ(Wanted(), 4);
    Answer(2, 1);
    player.Click("Put Back");
    EXPECT_EQ(Wanted(), 3);
    Answer(0); // she keeps them
    player.Click("Take");
    EXPECT_EQ(Wanted(), 1);
    Answer(0); // it is not to be had any more
    player.Wait(5s);
    player.Click("Take");
    EXPECT_EQ(Wanted(), 1);
}

TEST_F(TradingTest, DecliningWithdrawingAndSigningOutCloseBoxOrWindow)
{
    PartnerAsks();
    player.Click("No");
    EXPECT_THAT(ann->Got(PacketTradeClosed), ElementsAre(SizeIs(48)));

    PartnerAsks();
    PartnerAsks();
    EXPECT_THAT(player.Boxes(), SizeIs(1));
    EXPECT_THAT(ann->Got(PacketNotice), SizeIs(1));
    ann->Send(TradeClosedPacket(me));
    EXPECT_THAT(player.Boxes(), IsEmpty());

    Begin();
    ann.reset();
    player.Settle();
    EXPECT_FALSE(AmITrading());
    EXPECT_FALSE(MainWindow->Collection->IsHidden());
}

TEST_F(TradingTest, ABlockedPartnerHearsNoMoreThanANo)
{
    PartnerAsks();
    player.Click("No");
    BlockUserByID(ann->ID);
    player.Settle();
    PartnerAsks();
    EXPECT_THAT(player.Boxes(), IsEmpty());
    const std::vector<Bytes> answers = ann->Got(PacketTradeClosed);
    ASSERT_THAT(answers, SizeIs(2));
    EXPECT_EQ(answers[0], answers[1]);
    EXPECT_THAT(ann->Got(PacketNotice), IsEmpty());
}

TEST_F(TradingTest, TheCollectorTradesOneForOneAcrossACutLine)
{
    ann.reset();
    RequestTradeByID(pemberly, "Pemberly");
    player.Settle();
    player.DoubleClick(FirstCard());
    player.TheServer().CutLines();
    player.Click("Take");
    player.UntilShown("You give: 2");
    player.Wait(1s);
    player.Press("Confirm");
    player.TheServer().CutLines();
    player.Release();
    player.UntilShown("New cards");
    player.Wait(2s);
    EXPECT_THAT(CopiesOf(me, island), SizeIs(18));
    EXPECT_EQ(ReadCollection("tester.dat"), Truth(me).Copies());
}

TEST_F(TradingTest, TheCollectorStillTradesAfterHeWasBoughtEmpty)
{
    ann.reset();
    const size_t islands = CopiesOf(me, island).size();
    for (const size_t given : {islands, size_t(0)}) { // once they are his, he gets nothing more
        RequestTradeByID(pemberly, "Pemberly");
        player.Settle();
        const std::vector<CardCopy> all = practice::OfferOf(Truth(pemberly));
        ASSERT_GT(all.size(), islands);
        Session.HandleDatagramToLoginServer(TradeWishPacket({pemberly, 0, false, all}));
        player.UntilShown("You give: " + std::to_string(given));
        player.Wait(1s);
        player.Click("Confirm");
        player.Wait(2s);
        EXPECT_TRUE(Truth(me).Find(all.front().Serial));
    }
    EXPECT_THAT(practice::OfferOf(Truth(pemberly)), Not(IsEmpty()));
}

struct OddPartnerTest : TradingTest {
    OddPartnerTest() : TradingTest("../cards") {}
};

TEST_F(OddPartnerTest, HisNameLeadsNowhereAndHisFileAnswersTheServersCheck)
{
    Begin();
    player.Click("Cancel Trade");
    EXPECT_FALSE(std::filesystem::exists("cards.dat"));
    const Bytes file = ReadFile("trades/.._cards.dat").value();

    const ByteWriter question = Packet(PacketTradeCacheCheck).U32(7).Text("../cards");
    player.ServerSends(question);
    const Bytes answer = player.ServerGot(PacketTradeCacheCheck).at(0);
    const Bytes expected =
        ByteWriter(question).At(46).Raw(MD5().Update(file).Final()).At(64).Written();
    EXPECT_THAT(ByteView(answer).subspan(10), ElementsAreArray(ByteView(expected).subspan(10)));
}

} // namespace
