#include "base/files.h"
#include "card_views/card_collection.h"
#include "card_views/large_card.h"
#include "cards/card_database.h"
#include "cards/play_formats.h"
#include "client/child_process.h"
#include "client/decks/card_list_box.h"
#include "client/decks/deck_helpers.h"
#include "client/decks/drag_container.h"
#include "client/decks/visual_deck_window.h"
#include "client/main_window.h"
#include "client/test_server.h"
#include "client/window_messages.h"
#include "gfx/texture_cache.h"
#include "gui/buttons.h"
#include "gui/event_routing.h"
#include "gui/file_requestor.h"
#include "gui/redraw.h"
#include "gui/tab_list.h"
#include "practice/server/serve_collections.h"
#include "preferences/preferences.h"
#include "session/login_session.h"
#include "temp_folder.h"

#include <gmock/gmock.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <random>

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

namespace {

constexpr char autosave[] = "autosave/unsaved.dec";
constexpr char only_owned[] = "Only display cards I own.";
constexpr char multiple_sets[] = "Display cards from multiple sets";

std::string DeckText(const std::string& deck, const std::string& sideboard = "")
{
    return "Valdrin deck 1\n[deck] piles\n" + deck + "[sideboard] piles\n" + sideboard;
}

void WriteFile(const std::string& name, const std::string& text)
{
    std::filesystem::create_directories("decks");
    std::ofstream(name) << text;
}

ConstructedEditorWindow& SignInAndOpen(Player& player)
{
    player.SignIn();
    player.Wait(2s);
    return OpenDeckEditor(player);
}

struct DeckEditorTest : testing::Test {
    Player player{{.Width = 1280, .Height = 800}};
    ConstructedEditorWindow& editor = SignInAndOpen(player);
    Panel &pool = PoolOf(editor), &deck = *editor.Own->Main, &sideboard = *editor.Own->Sideboard;

    Spot In(Panel& panel, std::string_view name) { return CardIn(player, panel, name); }
    std::string Text() const { return editor.Own->Deck.Text(); }
    void Switch(const char* label) { player.Click(player.Near<GUIToggleButton>(label)); }

    void Load(const std::string& text)
    {
        WriteFile("decks/Mine.dec", text);
        LoadDeck(player, "decks/Mine.dec");
    }

    void SaveAs(const std::string& file, const char* button = "Save As")
    {
        PresetFileAnswer = file;
        player.Click(button);
    }
};

TEST_F(DeckEditorTest, ANewPlayerBuildsSavesAndLoads)
{
    // In pictures
    for (const char* name : {"Gull with a Plan", "Seal of Approval", "Brass Usher", "Ballast"})
        for (int i = 0; i < 4; ++i)
            player.DoubleClick(In(pool, name));
    player.Drag(In(pool, "Island"), {deck.Pictures, 400, 20});
    player.Click(In(pool, "Island"));
    player.Type(std::string(19, '\n'));
    player.RightClick(In(pool, "Final Notice"));
    player.Click("Move to sideboard");
    player.Drag(In(deck, "Ballast"), {sideboard.Pictures, 120, 15});
    EXPECT_EQ(ShownCounts(player), "Cards 35 Lands 20 Sideboard 2 Not owned 0");

    // In rows
    SwitchView(player, pool);
    SwitchView(player, deck);
    player.Click(In(pool, "Plains"));
    player.Type(std::string(21, '\n')); // he has twenty
    player.Click(In(pool, "Kiln Apprentice"));
    player.Click(In(pool, "Lamplighter's Mate"), platform::ShiftHeld);
    player.Drag(In(pool, "Kiln Apprentice"), deck.Rows);
    for (int i = 0; i < 5; ++i) // he has eight, of two printings
        player.DoubleClick(In(pool, "Queue Warden"));
    EXPECT_THAT(
        player.LinesOf(deck.Rows), testing::Contains(testing::StartsWith("4&Queue Warden")));
    player.RightClick(In(deck, "Queue Warden"));
    player.Click("Move to card pool");
    EXPECT_EQ(ShownCounts(player), "Cards 60 Lands 40 Sideboard 2 Not owned 0");
    EXPECT_EQ(GetAttrValueString(ATTR_CARD_NAME, editor.LargeCard->CardAttributes), "Queue Warden");

    SwitchView(player, deck);
    std::set<std::string> layouts;
    for (const char* rule : {"name", "color", "converted mana cost", "rarity"}) {
        player.RightClick({deck.Pictures, 2, 2});
        player.Click(std::string("Piles by ") + rule);
        layouts.insert(Text());
    }
    EXPECT_THAT(layouts, SizeIs(4));

    const std::string built = Text();
    EXPECT_TRUE(player.Shows("Untitled *"));
    EXPECT_EQ(player.ReadFile(autosave), built);
    player.Click("Save");
    player.Type("First\n");
    EXPECT_EQ(player.ReadFile("decks/First.dec"), built);
    EXPECT_EQ(LastDeckLoaded, "decks/First.dec");
    EXPECT_FALSE(player.Shows("First *") || FindFile(autosave));

    player.Click("New");
    EXPECT_EQ(ShownCounts(player), "Cards 0 Lands 0 Sideboard 0 Not owned 0");
    player.Click("Load");
    player.DoubleClick("First.dec");
    EXPECT_EQ(Text(), built);
    EXPECT_EQ(ShownCounts(player), "Cards 60 Lands 40 Sideboard 2 Not owned 0");
}

TEST_F(DeckEditorTest, TheRubberBandSelectsWhatIsSeenAndCardsKeepTheirPlaces)
{
    GlobalPrefs.DeckEditorCardSize = 1;
    Load(DeckText("1 1001 0,0\n1 1005 0,0\n1 1016 0,0\n1 1021 1,0\n1 1025 3,0\n"));
    EXPECT_EQ(deck.List.FindCardEntry(1016)->CardPtr->Y, 7 + 2 * 12);
    EXPECT_EQ(deck.List.FindCardEntry(1021)->CardPtr->X, 7 + 74 + 15);

    // Below the strips of the covered cards
    player.Drag({deck.Pictures, 3, 60}, {deck.Pictures, 100, 70});
    EXPECT_THAT(deck.Selection(), SizeIs(2));
    player.Drag({deck.Pictures, 3, 9}, {deck.Pictures, 20, 12}, platform::ShiftHeld);
    EXPECT_THAT(deck.Selection(), SizeIs(3));

    player.Press(In(deck, "Brass Usher"));
    player.PointAt({deck.Pictures, 7 + 89 + 23, 12});
    EXPECT_THAT(player.All<DeckEditDragContainer>(), IsEmpty());
    player.PointAt({deck.Pictures, 7 + 5 * 89 + 20, 7 + 142 + 5});
    EXPECT_THAT(player.All<CardWindow>(deck.Pictures), SizeIs(2));
    player.Release();
    EXPECT_EQ(
        Text(), DeckText("1 1005 0,0 Gull with a Plan\n1 1025 3,0 Plains\n1 1001 4,1 Queue Warden\n"
                         "1 1016 4,1 Goat of Civic Pride\n1 1021 5,1 Brass Usher\n"));
    EXPECT_THAT(deck.Selection(), SizeIs(3));

    // Beside the panels nothing happens, and neither from the pool on the pool.
    const std::string before = Text();
    player.Drag(In(deck, "Plains"), editor.LargeCard);
    player.Drag(In(pool, "Queue Warden"), pool.Pictures);
    EXPECT_EQ(Text(), before);
    EXPECT_THAT(player.All<CardWindow>(deck.Pictures), SizeIs(5));

    player.RightClick(EmptyPlaceIn(deck));
    player.Click("Select all cards");
    player.Drag(In(deck, "Plains"), pool.Pictures);
    EXPECT_EQ(Text(), DeckText(""));
}

TEST_F(DeckEditorTest, CardsThatHeLacksAreBlueUntilHeGetsThem)
{
    Switch(only_owned);
    player.Type("head gard");
    EXPECT_THAT(player.All<CardWindow>(pool.Pictures), SizeIs(1));
    for (int i = 0; i < 3; ++i)
        player.DoubleClick(In(pool, "Head Gardener"));
    const auto blue_names = [&] {
        return std::ranges::count_if(player.All<CardWindow>(deck.Pictures), [](CardWindow* card) {
            return card->CardFlags & CWF_BLUE_NAME;
        });
    };
    EXPECT_EQ(player.The<DeckEditCardWindow>(pool.Pictures)->Count, "1");
    EXPECT_EQ(blue_names(), 2);
    EXPECT_THAT(ShownCounts(player), HasSubstr("Not owned 2"));

    player.TheServer().Get<practice::Collections>().Give(Session.MyUserID, std::array{1019});
    player.Wait(2s);
    EXPECT_EQ(blue_names(), 1);
    EXPECT_THAT(ShownCounts(player), HasSubstr("Not owned 1"));
}

TEST_F(DeckEditorTest, AFoilStandsInForACardThatHeHasTradedAway)
{
    constexpr int registrar = 1003;
    const std::string text = DeckText("1 1003 0,0 Registrar of Wonders\n");
    Load(text);
    practice::Collections& collections = player.TheServer().Get<practice::Collections>();
    std::vector<uint32_t> plain;
    for (const CardCopy& copy : MyCollection.Copies())
        if (copy.CardID == registrar)
            plain.push_back(copy.Serial);
    collections.Take(Session.MyUserID, plain);
    collections.Give(Session.MyUserID, std::array{registrar | FOIL_CARD});
    player.Wait(2s);
    EXPECT_THAT(ShownCounts(player), HasSubstr("Not owned 0"));
    EXPECT_EQ(Text(), text);
}

TEST_F(DeckEditorTest, NoMovesAndSwitchesMakeOrLoseAnOwnedCopy)
{
    const auto serials = [](std::initializer_list<Panel*> panels) {
        std::multiset<uint32_t> all;
        for (const Panel* panel : panels)
            for (const ValdrinCardEntry& entry : panel->List.Entries)
                all.insert(entry.SerialID);
        all.erase(0);
        return all;
    };
    const auto owned = serials({&pool});
    ASSERT_GT(owned.size(), 200u);

    std::mt19937 random(23);
    Panel* const panels[] = {&pool, &deck, &sideboard};
    for (int step = 0; step < 2000; ++step) {
        const KeepDestroyed keep;
        Panel &from = *panels[random() % 3], &to = *panels[random() % 3];
        if (step % 100 == 99)
            Switch(random() % 3 ? only_owned : multiple_sets);
        else if (step % 500 == 250)
            SwitchView(player, from);
        else if (const size_t size = from.List.Entries.size())
            editor.MoveOneCopy(from, *std::next(from.List.Entries.begin(), random() % size), to);

        const auto in_deck = serials({&deck, &sideboard});
        if (pool.List.ShowsOnlyOwned())
            ASSERT_EQ(serials({&pool, &deck, &sideboard}), owned) << step;
        else
            ASSERT_TRUE(std::ranges::includes(owned, in_deck)) << step;
    }
    // Rows that were rewritten one by one are what they would be if made anew.
    for (Panel* panel : panels) {
        const Player::Texts rows = player.LinesOf(panel->Rows);
        panel->Refresh();
        EXPECT_EQ(player.LinesOf(panel->Rows), rows);
    }
}

TEST_F(DeckEditorTest, AFullListTakesNoMore)
{
    Load(DeckText("1499 777 -\n", "2 1025 0,0\n"));
    player.DoubleClick(In(sideboard, "Plains"));
    player.DoubleClick(In(sideboard, "Plains"));
    EXPECT_EQ(ShownCounts(player), "Cards 1500 Lands 1 Sideboard 1 Not owned 0 Unknown 1499");
}

TEST_F(DeckEditorTest, ChangesAreNotLostUnasked)
{
    const std::string saved = DeckText("1 1001 0,0 Queue Warden\n");
    Load(saved);
    player.DoubleClick(In(pool, "Island"));
    const std::string changed = Text();

    player.Click("New");
    player.Click(player.WithHelp("Cancel"));
    WriteFile("decks/Bad.dec", DeckText("one Island\n"));
    LoadDeck(player, "decks/Bad.dec");
    player.Click("No");
    EXPECT_THAT(player.Boxes(), ElementsAre(HasSubstr("Line 3")));
    player.Click("Yes");

    SaveAs("decks/Bad");
    player.Click("No"); // to replacing it
    SaveAs("decks/Bad.dec/inside");
    EXPECT_THAT(player.Boxes(), ElementsAre(HasSubstr("cannot be written")));
    player.Click("Yes");
    EXPECT_THAT(player.ReadFile("decks/Bad.dec"), HasSubstr("one Island"));
    EXPECT_EQ(player.ReadFile("decks/Mine.dec"), saved);
    EXPECT_EQ(Text(), changed);
    EXPECT_TRUE(player.Shows("Mine *"));

    player.Click("New");
    player.Click("Yes");
    EXPECT_EQ(player.ReadFile("decks/Mine.dec"), changed);
    EXPECT_EQ(Text(), DeckText(""));
}

TEST_F(DeckEditorTest, DecksThatAreNotHisOwnAreSavedUnderAnotherName)
{
    std::filesystem::create_directories("decks/themedecks");
    WriteFile("decks/themedecks/Theme.dec", DeckText("1 1001 0,0\n"));
    for (const char* file : {"decks/themedecks/Theme.dec", "decks/Red Tape.dec"}) {
        LoadDeck(player, file);
        player.DoubleClick(In(pool, "Swamp"));
        player.Click("New");
        SaveAs("", "Yes"); // cancelled, and so is New
        EXPECT_THAT(Text(), HasSubstr("Swamp"));
        SaveAs(std::string("decks/My ") + BaseName(file).data(), "Save");
        EXPECT_EQ(player.ReadFile(LastDeckLoaded), Text());
        EXPECT_THAT(player.ReadFile(file), Not(HasSubstr("Swamp")));
    }
}

TEST_F(DeckEditorTest, AMinimisedPanelLeavesItsRoomToTheOthers)
{
    const int width = deck.Width, height = deck.Height;
    player.DoubleClick({&pool, 200, 8});
    player.Click(sideboard.DragBar->MinimiseGadget);
    EXPECT_GT(deck.Width, width);
    EXPECT_GT(deck.Height, height);
    player.Click("Card Pool");
    player.Click(deck.DragBar->MinimiseGadget);
    EXPECT_GT(pool.Height, height * 3 / 2);
    player.DoubleClick(In(pool, "Island"));
    player.Click(Spot("Deck").In(player.WithHelp("Deck")));
    EXPECT_EQ(deck.Height, height);
    EXPECT_THAT(player.All<CardWindow>(deck.Pictures), SizeIs(1));
}

TEST_F(DeckEditorTest, TheMenuOpensTheSettingsWhichResizeTheCards)
{
    Load(DeckText("5 1025 2,1\n"));
    player.RightClick(EmptyPlaceIn(deck));
    player.Click("Display preferences");
    EXPECT_TRUE(player.Shows("Deck Editor / Deck Builder"));

    GlobalPrefs.DeckEditorCardSize = 0;
    Send(MainWindow, {.Code = MessageDeckEditorCardSizeChanged});
    const CardWindow* const top = player.All<CardWindow>(deck.Pictures).front();
    EXPECT_THAT((std::array{top->X, top->Y, top->Width}), ElementsAre(153, 180, 58));
    player.Click(player.WithHelp("Cancel"));
    EXPECT_EQ(player.All<CardWindow>(pool.Pictures).front()->Width, 98);
}

TEST(DeckAutosaveTest, ADeckOutlivesTheProgramAndTheSession)
{
    const TempFolder folder;
    ASSERT_EQ(-1, InChildProcess([&] {
        Player player({.Folder = folder.Path()});
        Panel& pool = PoolOf(SignInAndOpen(player));
        player.DoubleClick(CardIn(player, pool, "Island"));
        raise(SIGKILL);
    }));
    Player player({.Folder = folder.Path()});
    OpenDeckEditor(player);
    EXPECT_TRUE(player.Shows("Untitled *"));
    EXPECT_EQ(ShownCounts(player), "Cards 1 Lands 1 Sideboard 0 Not owned 0");

    player.OpenTab(MainWindow->Tabs->SubWindows().front());
    Panel& pool = PoolOf(SignInAndOpen(player));
    player.DoubleClick(CardIn(player, pool, "Island"));
    player.Press(CardIn(player, pool, "Swamp"));
    player.PointAt(&pool);
    player.StartServer();
    player.UntilShown("You have lost your connection");
    EXPECT_EQ(MainWindow->ConstructedDeckEditor->Own->Deck.Text(), DeckText("2 1026 0,0 Island\n"));
}

TEST(DeckAutosaveTest, CardsOfTheSupplementAreKeptUntilTheyAreKnown)
{
    Player player({.Server = {"--account", "0x800"}});
    const std::string text =
        DeckText("1 1001 0,0 Queue Warden\n2 3030 4,0 Lighthouse Keeper's Cat\n");
    WriteFile("decks/Cats.dec", text);
    OpenDeckEditor(player);
    LoadDeck(player, "decks/Cats.dec");
    EXPECT_THAT(ShownCounts(player), HasSubstr("Unknown 2"));
    std::filesystem::remove("decks/Cats.dec");
    player.Click("Save");
    EXPECT_EQ(player.ReadFile("decks/Cats.dec"), text);

    player.OpenTab(MainWindow->Tabs->SubWindows().front());
    const ConstructedEditorWindow& editor = SignInAndOpen(player);
    EXPECT_THAT(player.All<CardWindow>(editor.Own), SizeIs(3));
    EXPECT_FALSE(player.Shows("Unknown") || player.Shows("Cats *"));
}

TEST_F(DeckEditorTest, ThePracticeDecksAreLegalAndOwned)
{
    constexpr int open_harbour = 4, theme_decks = 4 | 2 << 6;
    int decks = 0;
    for (const auto& [folder, code] :
         {std::pair("decks/", open_harbour), {"decks/themedecks/Lanternmouth/", theme_decks}}) {
        for (const std::string& name : FindMatchingFileNames(folder + std::string("*.dec"))) {
            LoadDeck(player, folder + name);
            EXPECT_THAT(ShownCounts(player), testing::EndsWith("Not owned 0")) << name;
            const std::vector<int> cards = CardIDsOf(editor.Own->Deck.Main);
            EXPECT_TRUE(ValidDeckSize(code, int(cards.size()))) << name;
            for (const int card : cards)
                EXPECT_TRUE(IsThisCardLegalInThisGameType(code, card, FindThemeDeck(code, cards)));
            ++decks;
        }
    }
    EXPECT_EQ(decks, 5);
}

} // namespace
