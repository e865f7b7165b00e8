#include "client/child_process.h"
#include "client/decks/deck_helpers.h"
#include "full_disk.h"
#include "gui/file_requestor.h"
#include "net/packet_types.h"
#include "temp_folder.h"

#include <gmock/gmock.h>

#include <thread>

using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

constexpr char mine[] =
    "Valdrin deck 1\n[deck] piles\n1 1001 0,0 Queue Warden\n[sideboard] piles\n";
constexpr char another[] = "Valdrin deck 1\n[deck] piles\n4 1005 0,0 Gull with a Plan\n";
constexpr char damaged[] = "Valdrin deck 1\n[deck] piles\nfour of the gulls\n";

using Texts = std::vector<std::string>;

// A player in front of the deck editor.
struct Builder {
    Player player;
    const Texts BoxesAtStart = player.Boxes();

    explicit Builder(const TempFolder& folder) : player({.Folder = folder.Path()})
    {
        if (!BoxesAtStart.empty())
            player.Click("Yes");
        player.SignIn();
        player.Wait(2s);
        OpenDeckEditor(player);
    }

    ConstructedEditorWindow& Editor() { return *player.The<ConstructedEditorWindow>(); }
    std::string Deck() { return Editor().Own->Deck.Text(); }
    void Add(const char* card) { player.DoubleClick(CardIn(player, PoolOf(Editor()), card)); }

    void SaveAs(const char* file)
    {
        PresetFileAnswer = file;
        player.Click("Save As");
    }
};

// What happens to the player in his folder. Each gives the decks that he has had.

Texts TheDiskIsFull(const TempFolder& folder)
{
    Builder builder(folder);
    Player& player = builder.player;
    {
        const FullDisk full;
        builder.Add("Island");
        EXPECT_THAT(player.Boxes(), ElementsAre(HasSubstr("cannot be kept")));
        player.Click("Yes");
        builder.Add("Island");
        EXPECT_THAT(player.Boxes(), IsEmpty()) << "he knows";
        EXPECT_TRUE(player.Shows("Not safe"));
    }
    builder.Add("Swamp");
    EXPECT_FALSE(player.Shows("Not safe"));
    return {builder.Deck()};
}

Texts ASecondClientRuns(const TempFolder& folder)
{
    const auto wait_for = [&](const char* file) {
        for (int i = 0; i < 6000 && !std::filesystem::exists(folder.Path(file)); ++i)
            std::this_thread::sleep_for(10ms);
    };
    ChildProcess first([&] {
        Builder builder(folder);
        builder.Add("Swamp");
        builder.player.StopServer(); // the other's takes its place
        folder.Write("the first has", builder.Deck());
        wait_for("the second is done");
        builder.player.CloseProgram();
    });
    wait_for("the first has");
    Builder builder(folder);
    EXPECT_THAT(builder.Deck(), Not(HasSubstr("Swamp")));
    builder.Add("Island");
    folder.Write("the second is done", "");
    EXPECT_EQ(first.Wait(), 0);
    return {builder.Deck(), folder.Read("the first has")};
}

Texts TheFileHasChanged(const TempFolder& folder)
{
    folder.Write("decks/Mine.dec", mine);
    Builder builder(folder);
    LoadDeck(builder.player, "decks/Mine.dec");
    builder.Add("Island");
    folder.Write("decks/Mine.dec", another);
    builder.player.Click("Save");
    EXPECT_THAT(builder.player.Boxes(), ElementsAre(HasSubstr("has changed")));
    builder.player.Click("No");
    return {builder.Deck(), another};
}

// The data folder has another deck of this name.
Texts TheFileIsDeleted(const TempFolder& folder)
{
    folder.Write("decks/Red Tape.dec", mine);
    Builder builder(folder);
    LoadDeck(builder.player, "decks/Red Tape.dec");
    std::filesystem::remove("decks/Red Tape.dec");
    builder.player.Click("New");
    EXPECT_THAT(builder.player.Boxes(), ElementsAre(HasSubstr("save your changes")));
    builder.player.Click("Yes");
    return {mine};
}

Texts TheFileIsDeletedBeforeTheEnd(const TempFolder& folder)
{
    folder.Write("decks/Mine.dec", mine);
    ChildProcess client([&] {
        Builder builder(folder);
        LoadDeck(builder.player, "decks/Mine.dec");
        std::filesystem::remove("decks/Mine.dec");
        builder.player.CloseProgram();
    });
    EXPECT_EQ(client.Wait(), 0);
    return {mine};
}

Texts TheFileIsWriteProtected(const TempFolder& folder)
{
    folder.Write("decks/Mine.dec", mine);
    std::filesystem::permissions(folder.Path("decks/Mine.dec"), std::filesystem::perms::owner_read);
    Builder builder(folder);
    LoadDeck(builder.player, "decks/Mine.dec");
    builder.Add("Island");
    builder.player.Click("Save");
    EXPECT_THAT(builder.player.Boxes(), ElementsAre(HasSubstr("write-protected")));
    builder.player.Click("No");
    return {builder.Deck(), mine};
}

Texts TheDeckIsSavedOverAThemeDeck(const TempFolder& folder)
{
    folder.Write("decks/themedecks/Theirs.dec", another);
    Builder builder(folder);
    builder.Add("Island");
    builder.SaveAs("decks/ThemeDecks/Theirs.dec");
    EXPECT_THAT(builder.player.Boxes(), ElementsAre(HasSubstr("cannot be saved")));
    return {builder.Deck(), another};
}

Texts TheAutosaveIsDamaged(const TempFolder& folder)
{
    folder.Write("autosave/unsaved.dec", damaged);
    Builder builder(folder);
    EXPECT_THAT(builder.BoxesAtStart, ElementsAre(HasSubstr("cannot be read")));
    builder.Add("Island");
    return {builder.Deck(), damaged};
}

Texts TheAutosaveIsLoadedAndSaved(const TempFolder& folder)
{
    folder.Write("autosave/124.dec", mine);
    Builder builder(folder);
    LoadDeck(builder.player, "autosave/124.dec");
    builder.Add("Island");
    PresetFileAnswer = "autosave/unsaved.dec";
    builder.player.Click("Save");
    EXPECT_THAT(builder.player.Boxes(), ElementsAre(HasSubstr("cannot be saved")));
    return {builder.Deck(), mine};
}

Texts ThePlayerSpeaksALanguage(const TempFolder& folder)
{
    folder.Write("language.dat", "German\n1\n");
    folder.Write("decks/German/Mine.dec", another);
    folder.Write("decks/Mine.dec", mine);
    Builder builder(folder);
    LoadDeck(builder.player, "decks/Mine.dec");
    builder.Add("Island");
    builder.player.Click("Save");
    return {builder.Deck(), another};
}

Texts AnotherBoxOpensOverTheQuestion(const TempFolder& folder)
{
    folder.Write("decks/Mine.dec", mine);
    folder.Write("decks/Best.dec", another);
    Builder builder(folder);
    Player& player = builder.player;
    LoadDeck(player, "decks/Mine.dec");
    std::filesystem::remove("decks/Mine.dec");
    const std::optional<ScreenPoint> new_deck = *Spot("New").Find(nullptr);
    builder.SaveAs("decks/Best.dec");
    player.ServerSends(Packet(PacketTradeRequest).Text("ann").At(60).U32(7));
    player.Click("No");
    player.Click(Spot::OnScreen(new_deck->X, new_deck->Y));
    player.Click("Yes");
    return {mine};
}

Texts ADoubleClickAnswersWhatLiesOverTheQuestion(const TempFolder& folder)
{
    folder.Write("decks/Best.dec", another);
    Builder builder(folder);
    builder.SaveAs("decks/Best.dec");
    builder.player.ServerSends(Packet(PacketTradeRequest).Text("ann").At(60).U32(7));
    builder.player.DoubleClick("Yes");
    EXPECT_THAT(builder.player.Boxes(), ElementsAre(HasSubstr("already")));
    return {another};
}

struct Fault {
    const char* Name;
    Texts (*Happens)(const TempFolder&);

    friend void PrintTo(const Fault& fault, std::ostream* out) { *out << fault.Name; }
};

class DeckFaultTest : public testing::TestWithParam<Fault> {};

TEST_P(DeckFaultTest, LeavesEachDeckOnTheDisk)
{
    const TempFolder folder;
    const Texts decks = GetParam().Happens(folder);
    Texts files;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder.Path()))
        if (file.path().extension() == ".dec")
            files.push_back(folder.Read(file.path().lexically_relative(folder.Path())));
    for (const std::string& deck : decks)
        EXPECT_THAT(files, Contains(deck));
}

constexpr Fault faults[] = {
    {"FullDisk", TheDiskIsFull},
    {"SecondClient", ASecondClientRuns},
    {"ChangedFile", TheFileHasChanged},
    {"DeletedFile", TheFileIsDeleted},
    {"FileDeletedBeforeTheEnd", TheFileIsDeletedBeforeTheEnd},
    {"WriteProtectedFile", TheFileIsWriteProtected},
    {"ThemeDeck", TheDeckIsSavedOverAThemeDeck},
    {"DamagedAutosave", TheAutosaveIsDamaged},
    {"LoadedAutosave", TheAutosaveIsLoadedAndSaved},
    {"Language", ThePlayerSpeaksALanguage},
    {"OldQuestion", AnotherBoxOpensOverTheQuestion},
    {"DoubleClick", ADoubleClickAnswersWhatLiesOverTheQuestion},
};
INSTANTIATE_TEST_SUITE_P(, DeckFaultTest, testing::ValuesIn(faults), [](const auto& test) {
    return test.param.Name;
});

} // namespace
