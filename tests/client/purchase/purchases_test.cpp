#include "card_views/card_popup.h"
#include "client/main_window.h"
#include "client/player.h"
#include "client/purchase/payment_window.h"
#include "client/purchase/prize_list.h"
#include "client/purchase/prize_window.h"
#include "client/purchase/purchases.h"
#include "client/sent_packets.h"
#include "client/test_server.h"
#include "gui/buttons.h"
#include "gui/number_gadget.h"
#include "gui/scroll_bar.h"
#include "practice/server/serve_collections.h"
#include "practice/server/serve_purchases.h"
#include "session/login_session.h"

#include <gmock/gmock.h>

using namespace std::chrono_literals;
using practice::BoosterID;
using practice::TicketID;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr int warden = 1001, island = 1026, unknown = 77777;

struct Customer : Player {
    explicit Customer(const PlayerOptions& options = {}) : Player(options)
    {
        SignIn();
        Wait(2s);
    }

    void IsOffered(const PrizeOffer& offer)
    {
        TheServer().Get<practice::Purchases>().Offer(Me(), offer);
        Settle();
    }
    PaymentWindow* IsAskedFor(const practice::Side& first, const practice::Side& alternate = {})
    {
        TheServer().Get<practice::Purchases>().Demand(Me(), first, alternate);
        Settle();
        return PWinList.empty() ? nullptr : PWinList.back().Get();
    }
    void IsGiven(const std::vector<int>& card_ids)
    {
        TheServer().Get<practice::Collections>().Give(Session.MyUserID, card_ids);
        Wait(1s);
    }

    const practice::User& Me() { return *TheServer().FindUser(Session.MyUserID); }
    GUINumberGadget* Quantity(size_t row) { return All<PrizeOptionWindow>().at(row)->Quantity; }

    // What the last answer to a demand paid with.
    std::vector<uint32_t> Paid()
    {
        const Bytes answer = ServerGot(PacketPayment).back();
        ByteReader reader(answer);
        std::vector<uint32_t> serials(reader.At(144).U8());
        reader.At(16);
        for (uint32_t& serial : serials)
            serial = reader.U32();
        return serials;
    }
};

std::vector<uint32_t> Owned(int card_id)
{
    std::vector<uint32_t> serials;
    for (const CardCopy& copy : MyCollection.Copies())
        if (copy.CardID == card_id)
            serials.push_back(copy.Serial);
    return serials;
}

bool IsOff(const GUIObject* control)
{
    return control->Flags & FlagDisabled;
}

TEST(PrizesTest, PointsBecomeCardsUntilNoneAreLeft)
{
    Customer player;
    const size_t wardens = Owned(warden).size();
    player.IsOffered({25, {{warden, 10, 3}, {island, 30, 3}, {TicketID, 25, 1}}});
    ASSERT_THAT(player.All<PrizeOptionWindow>(), SizeIs(2));
    EXPECT_TRUE(player.Shows("3 for 10 Prize Points."));
    player.Click(player.Quantity(0)->Up);
    player.Click(player.Quantity(0)->Up);
    EXPECT_TRUE(player.Shows("(5 Points Remaining)"));
    EXPECT_EQ(player.Quantity(0)->Value, 6);
    EXPECT_TRUE(IsOff(player.Quantity(0)->Up) && IsOff(player.Quantity(1)->Up));
    player.Click(player.Quantity(0)->Down);
    EXPECT_TRUE(player.Shows("(15 Points Remaining)"));
    player.Click(player.Quantity(0)->Up);

    player.Click("OK");
    EXPECT_THAT(
        SentPackets(player, PacketPrizeChoice),
        ElementsAre(Packet(PacketPrizeChoice).U32(1).U32(warden).U32(2).At(528).Written()));
    EXPECT_THAT(Owned(warden), SizeIs(wardens + 6));
    player.Wait(1s);
    Destroy(player.The<CardPopupWindow>());
    EXPECT_TRUE(player.Shows("(5 Points Remaining)"));
    EXPECT_EQ(player.Quantity(0)->Value, 0);
    EXPECT_TRUE(IsOff(player.Quantity(0)->Up) && IsOff(player.Quantity(0)->Down));

    // A new offer also replaces one that has been put away.
    player.Click(PrzWinList->DragBar->MinimiseGadget);
    EXPECT_TRUE(PrzWinList->IsMinimized());
    player.IsOffered({1, {{island, 1, 1}}});
    EXPECT_EQ(std::ranges::count(IconifiedFramedWindowArray, PrzWinList.Get()), 0);
    EXPECT_FALSE(player.Shows("5 Points"));
    EXPECT_TRUE(player.Shows("1 for 1 Prize Point."));
    player.Click(player.Quantity(0)->Up);
    player.Click("OK");
    EXPECT_EQ(PrzWinList, nullptr);
}

TEST(PrizesTest, RowsScrollUntilTheWindowHoldsThemAll)
{
    Customer player({.Server = {"--prizes", "40"}, .Width = 1024, .Height = 1080});
    ASSERT_THAT(player.All<PrizeOptionWindow>(), SizeIs(8));
    EXPECT_FALSE(player.Shows("Forest"));
    const GUIScrollBar* const bar = player.The<GUIScrollBar>(PrzWinList);
    player.Drag(bar->Slider, bar->Forward);
    EXPECT_TRUE(player.Shows("Forest"));
    player.Click(player.Quantity(7)->Up);
    EXPECT_TRUE(player.Shows("(39 Points Remaining)"));

    const int middle = PrzWinList->AbsoluteX() + PrzWinList->Width / 2;
    player.Drag("Redemption", Spot::OnScreen(middle, 40));
    player.Drag({PrzWinList, 100, PrzWinList->Height - 1}, Spot::OnScreen(middle, 1000));
    EXPECT_THAT(player.All<GUIScrollBar>(PrzWinList), IsEmpty());
    EXPECT_TRUE(player.Shows("Gilded Tide Booster") && player.Shows("Forest"));
}

TEST(PaymentTest, WhatIsMissingIsBoughtAndThenPaidWith)
{
    Customer player({.Server = {"--prizes", "40"}});
    const PaymentWindow* const window = player.IsAskedFor({{2, TicketID}});
    EXPECT_THAT(
        player.ShownTexts(window),
        ElementsAre(
            "Payment Window", "Entry to the Lanternmouth Open", "(2) Event Ticket",
            "The following objects must be purchased:", "(1) Event Ticket", "Buy", "Cancel"));
    player.Click("Buy");
    EXPECT_THAT(
        SentPackets(player, PacketPurchaseObject),
        ElementsAre(Packet(PacketPurchaseObject).U32(TicketID).Written()));
    EXPECT_THAT(player.All<CardPopupWindow>(), IsEmpty());
    EXPECT_TRUE(PrzWinList->IsMinimized());

    const std::vector<uint32_t> tickets = Owned(TicketID);
    ASSERT_THAT(tickets, SizeIs(2));
    player.Click("OK");
    EXPECT_EQ(player.Paid(), tickets);
    EXPECT_THAT(Owned(TicketID), IsEmpty());
    EXPECT_THAT(player.All<PaymentWindow>(), IsEmpty());
}

TEST(PaymentTest, TheAlternatePaysCancelDeclinesAndAnEmptySideCostsNothing)
{
    Customer player;
    const uint32_t booster = Owned(BoosterID).at(0);
    player.IsAskedFor({{2, TicketID}}, {{1, BoosterID}});
    EXPECT_TRUE(player.Shows("ALTERNATE PAYMENT"));
    player.Click("OK");
    EXPECT_THAT(player.Paid(), ElementsAre(booster));
    EXPECT_THAT(player.Boxes(), ElementsAre(HasSubstr("you have paid")));
    player.Click("OK");

    player.IsAskedFor({{1, TicketID}});
    player.Click("Cancel");
    EXPECT_EQ(
        SentPackets(player, PacketPayment).at(1),
        Packet(PacketPayment).U32(2).At(145).U8(1).At(148).Written());

    player.IsAskedFor({}, {{2, TicketID}});
    player.Click("OK");
    EXPECT_THAT(player.ServerGot(PacketPayment), SizeIs(3));
    EXPECT_THAT(player.Paid(), IsEmpty());
}

TEST(PaymentTest, WindowsFollowTheCollectionAndEndWithTheSession)
{
    Customer player;
    player.IsAskedFor({{1, TicketID}});
    player.Click(Spot("OK").In(player.IsAskedFor({{1, TicketID}})));
    EXPECT_TRUE(player.Shows("Buy"));

    // One of the tickets is expected; a pack is none.
    player.IsGiven({BoosterID, TicketID, TicketID});
    EXPECT_EQ(player.The<CardPopupWindow>()->NCards(), 2);
    Destroy(player.The<CardPopupWindow>());
    EXPECT_FALSE(player.Shows("Buy"));
    player.ServerSends(Packet(PacketCollectionMismatch));
    EXPECT_TRUE(player.Shows("Buy"));

    player.IsOffered({1, {{island, 1, 1}}});
    Session.LogOut();
    player.Settle();
    player.SignIn();
    EXPECT_FALSE(player.Shows("Payment Window") || player.Shows("Prize"));
}

TEST(PaymentTest, APurchaseThatFailsLeavesNoButtonUntilTheCollectionChanges)
{
    Customer player;
    const PaymentWindow* const window = player.IsAskedFor({{3, unknown}});
    EXPECT_TRUE(player.Shows("(3) Token"));
    player.Click("Buy");
    EXPECT_THAT(player.ServerGot(PacketPurchaseObject), SizeIs(3));
    EXPECT_FALSE(player.Shows("must be purchased") || player.Shows("Buy"));
    EXPECT_THAT(player.All<GUIButton>(window), SizeIs(1));
    player.IsGiven({unknown});
    Destroy(player.The<CardPopupWindow>());
    EXPECT_TRUE(player.Shows("Buy"));
}

TEST(PaymentTest, SomeAccountsBuyOnTheStoresPage)
{
    Customer player({.Server = {"--payment", "2", "--account", "0x10"}});
    player.Click("Buy");
    EXPECT_THAT(player.OpenedPage(), HasSubstr("store.htm"));
    EXPECT_THAT(player.ServerGot(PacketPurchaseObject), IsEmpty());
    EXPECT_TRUE(player.Shows("Buy"));
}

TEST(PaymentTest, TheTestPlayerPaysByItself)
{
    Player player(
        {.Server = {"--payment", "2"},
         .Client = {"-U", "robot", "-P", "secret", "-R", "8", "-N", "0"}});
    player.Until([&] { return !player.ServerGot(PacketPayment).empty(); });
    EXPECT_THAT(player.ServerGot(PacketPurchaseObject), SizeIs(1));
    EXPECT_EQ(ByteReader(player.ServerGot(PacketPayment).at(0)).At(144).U8(), 2);
    EXPECT_THAT(Owned(TicketID), IsEmpty());
}

TEST(PaymentTest, DamagedPacketsGiveNoCardAway)
{
    Customer player;
    const std::vector<CardCopy> before = MyCollection.Copies();
    const ByteWriter packets[] = {
        Packet(PacketPaymentRequest).U32(5).U32(1).U32(TicketID).At(81).Text("Fee"),
        Packet(PacketPrizeOffer)
            .U32(9)
            .U32(0xFFFFFFFF)
            .U32(island)
            .U32(1)
            .U32(0)
            .U32(warden)
            .U32(1)
            .U32(1),
    };
    for (const ByteWriter& whole : packets)
        for (size_t size = 12; size <= whole.Written().size(); ++size)
            player.TheServer().Send(ByteView(whole.Written()).first(size));
    player.Settle();
    EXPECT_THAT(player.All<PaymentWindow>(), SizeIs(5)) << "only the description may be cut";
    EXPECT_THAT(player.All<PrizeOptionWindow>(), SizeIs(1));
    EXPECT_THAT(player.ClientLog(), HasSubstr("packet 145 of 80 bytes is too short"));
    EXPECT_THAT(player.ClientLog(), HasSubstr("comes in lots of 0"));
    EXPECT_THAT(player.ServerGot(PacketPayment), IsEmpty());

    player.IsAskedFor({{1, TicketID}}, {{0xFFFFFFFF, island}});
    EXPECT_THAT(player.All<PaymentWindow>(), SizeIs(5));
    ASSERT_THAT(player.ServerGot(PacketPayment), SizeIs(1));
    EXPECT_THAT(player.Paid(), IsEmpty());
    EXPECT_EQ(MyCollection.Copies(), before);
}

} // namespace
