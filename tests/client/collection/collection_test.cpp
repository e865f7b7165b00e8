#include "base/files.h"
#include "base/process.h"
#include "card_views/card_popup.h"
#include "card_views/large_card.h"
#include "client/child_process.h"
#include "client/collection/binder.h"
#include "client/collection/collection_files.h"
#include "client/collection/collection_table.h"
#include "client/collection/collection_window.h"
#include "client/main_window.h"
#include "client/player.h"
#include "client/test_server.h"
#include "gui/buttons.h"
#include "gui/drop_down_box.h"
#include "gui/event_routing.h"
#include "gui/tab_list.h"
#include "practice/server/serve_collections.h"
#include "session/login_session.h"
#include "temp_folder.h"

#include <gmock/gmock.h>

using namespace std::chrono_literals;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr int warden = 1001, island = 1026, unknown = 77777;

void OpenCollection(Player& player, const char* name = "tester")
{
    player.SignIn(name);
    player.Wait(2s);
    player.OpenTab(MainWindow->Collection);
}

const CardCollection& Truth(Player& player)
{
    return player.TheServer().Get<practice::Collections>().Of(Session.MyUserID);
}

void ExpectInStep(Player& player)
{
    EXPECT_EQ(MyCollection.Digest(), Truth(player).Digest());
    EXPECT_EQ(ReadFile(OwnCollectionFile(Session.MyName)), Truth(player).Encoded());
}

std::string Title(size_t copies)
{
    return "tester: " + std::to_string(copies) + " cards";
}

std::vector<CardWindow*> Page(Player& player)
{
    return player.All<CardWindow>(player.The<Binder>());
}

int IdOf(const CardWindow* card)
{
    return GetAttrValue(ATTR_CARD_ID, 0, card->CardAttributes);
}

std::vector<std::string> Column(Player& player, int column)
{
    std::vector<std::string> fields;
    for (const TextLine* line : player.The<CollectionTable>()->Lines())
        fields.push_back(GetNthField(column, line->Text));
    return fields;
}

enum List { Types, Rarities, Sets };
void Choose(Player& player, List list, const char* entry)
{
    player.Click(player.All<GUIDropDownBox>(MainWindow->Collection)[list]->Button);
    player.Click(entry);
}

ByteWriter Added(uint8_t flags, uint32_t serial, int card_id)
{
    return Packet(PacketCardsAdded).U8(1).U8(flags).At(24).U32(serial).U32(card_id);
}

TEST(CollectionTest, ANewPlayersCardsAreThereAtTheNextStartAndNotSentAgain)
{
    const TempFolder folder;
    ASSERT_EQ(0, InChildProcess([&] {
                  Player player({.Folder = folder.Path()});
                  player.OpenTab(MainWindow->Collection);
                  EXPECT_TRUE(player.Shows("Collection"));
                  player.OpenTab(MainWindow->Tabs->SubWindows().front());
                  OpenCollection(player);
                  EXPECT_THAT(player.All<CardPopupWindow>(), IsEmpty());
                  EXPECT_GT(MyCollection.Copies().size(), 255u);
                  EXPECT_TRUE(player.Shows(Title(MyCollection.Copies().size())));
                  ExpectInStep(player);
                  player.CloseProgram();
              }));
    Player player({.Folder = folder.Path()});
    player.OpenTab(MainWindow->Collection);
    const size_t copies = MyCollection.Copies().size();
    EXPECT_TRUE(player.Shows(Title(copies)));

    // Nothing can be done with them yet.
    player.Type("booster");
    player.DoubleClick(Page(player)[0]);
    EXPECT_THAT(player.Boxes(), IsEmpty());
    for (const GUIButton* button : player.All<GUIButton>(MainWindow->Collection))
        EXPECT_TRUE(button->Label.empty() || button->Flags & FlagDisabled) << button->Label;

    player.OpenTab(MainWindow->Tabs->SubWindows().front());
    OpenCollection(player);
    EXPECT_TRUE(
        player.TheServer().HasLogged("tester: the stored collection is right, 0 cards are sent"));
    EXPECT_EQ(MyCollection.Copies().size(), copies);
    const std::vector<Bytes> sums = player.ServerGot(PacketCollectionSums);
    ASSERT_THAT(sums, ElementsAre(SizeIs(36)));
    EXPECT_EQ(ByteReader(sums[0]).At(16).U32(), MyCollection.Copies().back().Serial);
}

TEST(CollectionTest, TheBinderTurnsPagesAndFilters)
{
    Player player;
    OpenCollection(player);
    const int first = IdOf(Page(player)[0]);
    player.PressKey(GUIKeyPageDown);
    player.Click(player.WithHelp("Next page"));
    EXPECT_TRUE(player.Shows("Page 3 of"));
    player.Click(Page(player)[1]);
    const int selected = IdOf(Page(player)[1]);
    player.PointAt(Page(player)[0]);
    EXPECT_EQ(IdOf(MainWindow->Collection->LargeCard), IdOf(Page(player)[0]));

    // The buttons are about the selected card, and page and selection outlast the change.
    player.Click("For Trade");
    EXPECT_TRUE(player.Shows("Page 3 of"));
    EXPECT_TRUE(player.Shows("1 for trade"));
    EXPECT_EQ(practice::OfferOf(MyCollection).at(0).CardID, selected);
    player.PressKey(GUIKeyPageUp);
    player.Click(player.WithHelp("Previous page"));
    player.Click(player.WithHelp("Previous page"));
    EXPECT_EQ(IdOf(Page(player)[0]), first);
    EXPECT_FALSE(player.Shows("No card is selected"));

    player.Type("queue w");
    EXPECT_THAT(Page(player), SizeIs(2));
    EXPECT_TRUE(player.Shows("No card is selected")) << "the filter hides it";
    EXPECT_TRUE(player.Shows(Title(8)));
    Choose(player, Sets, "Gilded Tide");
    ASSERT_THAT(Page(player), SizeIs(1));
    EXPECT_EQ(IdOf(Page(player)[0]), warden);
    player.Click(player.WithHelp("Red"));
    EXPECT_TRUE(player.Shows("No card passes the filter."));
    player.Click(player.WithHelp("White"));
    EXPECT_THAT(Page(player), SizeIs(1));
    Choose(player, Types, "Land");
    EXPECT_THAT(Page(player), IsEmpty());
}

TEST(CollectionTest, TheBinderTakesLargeCardsWhereFiveStandSideBySide)
{
    Player player;
    OpenCollection(player);
    const int first = IdOf(Page(player)[0]);
    for (const auto& [width, size] : {std::pair(1280, 4), {800, 3}}) {
        player.Resize(width, 700);
        for (const CardWindow* card : Page(player))
            EXPECT_EQ(card->Width, CardWidths[size]);
        EXPECT_EQ(IdOf(Page(player)[0]), first);
    }
}

TEST(CollectionTest, TheTableKeepsSortingAndSelection)
{
    constexpr int quantity = 0, name = 1, rarity = 8, for_trade = 10, paper = 11;
    const TempFolder folder;
    const Bytes on_paper = ByteWriter().U32(1).U32(1).U32(island).U32(7).Written();
    folder.Write("phys.dat", std::string(on_paper.begin(), on_paper.end()));
    Player player({.Folder = folder.Path(), .Width = 1280, .Height = 700});
    OpenCollection(player);
    player.Click(player.WithHelp("Show as a table"));
    const size_t rows = Column(player, name).size();
    player.Click("Qty");
    player.Click("Qty");
    EXPECT_EQ(Column(player, quantity).front(), "20");

    player.Click("Island");
    player.Click(Spot("For Trade").Nth(1), platform::ShiftHeld);
    player.Click("Keep");
    player.Type("island");
    EXPECT_EQ(Column(player, for_trade).at(0), "19");
    EXPECT_EQ(Column(player, paper).at(0), "7");
    player.PressKey(GUIKeyEscape);
    EXPECT_THAT(Column(player, name), SizeIs(rows));

    // A card that leaves and one that comes
    practice::Collections& server = player.TheServer().Get<practice::Collections>();
    const auto is_warden = [](const CardCopy& copy) { return copy.CardID == warden; };
    while (std::ranges::any_of(Truth(player).Copies(), is_warden))
        server.Take(
            Session.MyUserID, {{std::ranges::find_if(Truth(player).Copies(), is_warden)->Serial}});
    player.Wait(2s);
    EXPECT_THAT(Column(player, name), SizeIs(rows - 1));
    player.ServerSends(Added(0, 5, warden));
    player.Wait(2s);
    EXPECT_THAT(Column(player, name), SizeIs(rows));
    EXPECT_EQ(Column(player, quantity).front(), "20");
    const auto& lines = player.The<CollectionTable>()->Lines();
    EXPECT_EQ((*std::ranges::find(lines, true, &TextLine::Selected))->Data, island);

    Choose(player, Rarities, "Uncommon");
    EXPECT_THAT(Column(player, rarity), testing::AllOf(testing::Not(IsEmpty()), Each("Uncommon")));
    player.PressKey(GUIKeyDown);
    EXPECT_EQ(IdOf(MainWindow->Collection->LargeCard), lines[1]->Data);
}

TEST(CollectionTest, APackIsOpened)
{
    Player player;
    OpenCollection(player);
    for (const auto& [pack, cards] : {std::pair("Tide Booster", 15), {"Tide Tournament", 75}}) {
        const size_t before = MyCollection.Copies().size();
        player.Type(pack);
        player.DoubleClick(Page(player)[0]);
        player.Click("No");
        player.Click("Open");
        player.Click("Yes");
        player.Wait(2s);
        EXPECT_TRUE(player.Shows("New cards"));
        EXPECT_EQ(player.The<CardPopupWindow>()->NCards(), cards);
        Destroy(player.The<CardPopupWindow>());
        EXPECT_TRUE(player.Shows("You own 1,"));
        player.Type(std::string(20, '\b'));
        EXPECT_TRUE(player.Shows(Title(before + cards - 1)));
        ExpectInStep(player);
    }
    Session.HandleDatagramToLoginServer(
        Packet(PacketOpenObject).U32(MyCollection.Copies()[0].Serial));
    player.Settle();
    EXPECT_THAT(player.Boxes(), ElementsAre(HasSubstr("nothing that you can open")));
}

TEST(CollectionTest, MarksReachServerAndFileBeforeTheLogOutAndNobodyElses)
{
    Player player;
    OpenCollection(player, "cards");
    player.Type("island");
    player.Click(Page(player)[0]);
    for (int i = 0; i < 3; ++i)
        player.Click("For Trade");
    EXPECT_TRUE(player.Shows("3 for trade"));
    EXPECT_THAT(player.ServerGot(PacketTradeMarks), SizeIs(testing::Le(1)));
    const CardCollection& truth = Truth(player);
    Session.LogOut();
    player.Settle();
    EXPECT_THAT(practice::OfferOf(truth), SizeIs(3));
    EXPECT_EQ(ReadFile("_cards.dat"), truth.Encoded());
    EXPECT_EQ(MyCollection.Digest(), truth.Digest()) << "the last player's cards are shown";

    const size_t marks_sent = player.ServerGot(PacketTradeMarks).size();
    OpenCollection(player, "other");
    ExpectInStep(player);
    EXPECT_EQ(ReadFile("_cards.dat"), truth.Encoded());

    // From a damaged file, all comes back with its marks, and these are not sent again.
    Session.LogOut();
    player.Settle();
    ASSERT_TRUE(SaveFile("_cards.dat", ByteView(truth.Encoded()).first(100)));
    OpenCollection(player, "cards");
    EXPECT_THAT(player.ClientLog(), HasSubstr("_cards.dat is passed over"));
    ExpectInStep(player);
    EXPECT_THAT(player.ServerGot(PacketTradeMarks), SizeIs(marks_sent));
}

TEST(CollectionTest, MarksAreSentAndSavedAtTheProgramsEnd)
{
    const TempFolder folder;
    ASSERT_EQ(0, InChildProcess([&] {
                  Player player({.Folder = folder.Path()});
                  OpenCollection(player);
                  player.Click(Page(player)[0]);
                  player.Click("For Trade");
                  player.Click("For Trade");
                  static const CardCollection& truth = Truth(player);
                  static Server& server = player.TheServer();
                  EXPECT_THAT(practice::OfferOf(truth), SizeIs(testing::Lt(2)));
                  ExitCallback = [] { // the server reads up to the log-out
                      while (!server.SignedInUsers().empty())
                          server.Serve(1ms);
                      EXPECT_THAT(practice::OfferOf(truth), SizeIs(2));
                  };
                  player.CloseProgram();
              }));
    Player player({.Folder = folder.Path()});
    EXPECT_THAT(practice::OfferOf(MyCollection), SizeIs(2));
}

TEST(CollectionTest, CutPacketsChangeNothingAndUnknownCardsAreKept)
{
    Player player;
    OpenCollection(player);
    const CardCollection before = MyCollection;
    const uint32_t serial = before.Copies()[0].Serial;
    const ByteWriter packets[] = {
        Added(2, 5, warden).U32(6).U32(warden).At(12).U8(2),
        Packet(PacketCardsRemoved).U32(2).U32(serial).U32(serial + 1),
        Packet(PacketTradeMarks).U32(2).U32(0).U32(serial).U32(1).U32(1).At(44),
        Packet(PacketTradeRequest).Text("ann").At(60).U32(7),
        Packet(PacketTradeClosed).At(48),
        Packet(PacketTradeCacheCheck).At(16),
    };
    for (const ByteWriter& whole : packets)
        for (size_t size = 12; size < whole.Written().size(); ++size)
            player.TheServer().Send(ByteView(whole.Written()).first(size));
    player.Wait(2s);
    EXPECT_EQ(MyCollection.Copies(), before.Copies());
    EXPECT_THAT(player.Boxes(), IsEmpty());
    EXPECT_THAT(player.ClientLog(), HasSubstr("Packet 95 is too short for its cards"));

    // The first change is followed at once, the next a second later, also by a hidden browser.
    player.ServerSends(Added(0, 5, unknown));
    player.ServerSends(Added(0, 6, island));
    EXPECT_TRUE(player.Shows(Title(before.Copies().size())));
    EXPECT_THAT(ReadCollection("tester.dat"), SizeIs(before.Copies().size() + 1));
    MainWindow->Collection->Disable();
    player.Wait(2s);
    EXPECT_THAT(ReadCollection("tester.dat"), SizeIs(before.Copies().size() + 2));

    Session.LogOut();
    player.Settle();
    OpenCollection(player);
    ExpectInStep(player);
}

} // namespace
