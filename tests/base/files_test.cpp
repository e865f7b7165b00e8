#include "base/archive.h"
#include "base/files.h"
#include "base/packed_file.h"
#include "base/process.h"
#include "damaged.h"
#include "full_disk.h"
#include "practice/pack/packer.h"
#include "temp_folder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;

namespace {

Bytes FromText(std::string_view text)
{
    return {text.begin(), text.end()};
}

std::string ToText(const std::optional<Bytes>& bytes)
{
    return bytes ? std::string(bytes->begin(), bytes->end()) : "missing";
}

// Runs in a folder of its own, as a player does. Tests run in processes of their own, so the data
// folder is found anew in each.
struct FilesTest : testing::Test {
    const TempFolder folder;

    FilesTest()
    {
        unsetenv("FAKECD");
        std::filesystem::current_path(folder.Path());
    }
    ~FilesTest() override
    {
        LanguageTrack = 0;
        std::filesystem::current_path("/");
    }

    void SpeakGerman()
    {
        LanguageTrack = 1;
        LanguageString = "German";
    }
};

TEST_F(FilesTest, LooksInTheLanguageThenHereThenInTheDataFolder)
{
    folder.Write("Cards/here.txt", "here");
    folder.Write("default/cards/here.txt", "hidden");
    folder.Write("default/cards/there.txt", "there");
    folder.Write("default/cards/German/there.txt", "dort");
    for (const char* name : {"there.txt", "circle.txt"}) // they cannot be opened
        std::filesystem::create_symlink(name, folder.Path("Cards/") + std::string(name));
    const struct {
        bool german;
        const char *name, *content;
    } cases[] = {
        {false, "cards\\HERE.txt", "here"},     {false, "cards/there.txt", "there"},
        {false, "cards/nowhere", "missing"},    {false, "cards", "missing"},
        {true, "cards/here.txt", "here"},       {true, "cards/there.txt", "dort"},
        {true, "cards/nowhere.txt", "missing"}, {false, "cards/circle.txt", "missing"},
    };
    for (const auto& [german, name, content] : cases) {
        LanguageTrack = 0;
        if (german)
            SpeakGerman();
        EXPECT_EQ(ToText(ReadFile(name)), content) << name;
    }
}

TEST_F(FilesTest, TheDataFolderCanLieElsewhere)
{
    folder.Write("disc/default/a.txt", "a");
    folder.Write("fakecd.txt", "disc\r\nmore");
    EXPECT_EQ(ToText(ReadFile("a.txt")), "a");
}

TEST_F(FilesTest, AMissingRequiredFileEndsTheProgram)
{
    EXPECT_EXIT(
        ReadRequiredFile("cards.dat"), testing::ExitedWithCode(1),
        "Cannot access file default/cards.dat. Error=2. Please make sure the  CD-ROM is in");
}

TEST_F(FilesTest, FindsEachMatchingNameOnce)
{
    for (const char* name :
         {"roombms/A.pig", "roombms/c.txt", "default/roombms/a.PIG", "default/roombms/b.pig"})
        folder.Write(name, "");
    EXPECT_THAT(FindMatchingFileNames("roombms/*.pig"), ElementsAre("A.pig", "b.pig"));
}

TEST_F(FilesTest, SavesInThePlaceOfTheOldFileOrNotAtAll)
{
    folder.Write("Decks/Goblins.dec", "old");
    ASSERT_TRUE(SaveFile("decks/goblins.dec", FromText("new")));
    EXPECT_EQ(folder.Read("Decks/Goblins.dec"), "new");
    ASSERT_TRUE(SaveFile("decks\\elves.dec", FromText("elves")));
    EXPECT_EQ(folder.Read("Decks/elves.dec"), "elves");
    ASSERT_TRUE(SaveFile("decks/elves.dec", {}));
    EXPECT_EQ(folder.Read("Decks/elves.dec"), "");
    ASSERT_TRUE(SaveFile("decks/new/elves.dec", FromText("elves")));
    EXPECT_EQ(folder.Read("Decks/new/elves.dec"), "elves");
    EXPECT_FALSE(SaveFile("decks/elves.dec/in_a_file", FromText("elves")));

    const auto save_on_full_disk = [] {
        const FullDisk full;
        return SaveFile("decks/goblins.dec", FromText("newer"));
    };
    EXPECT_FALSE(save_on_full_disk());
    EXPECT_EQ(folder.Read("Decks/Goblins.dec"), "new");
    EXPECT_EQ(FindMatchingFileNames("decks/*").size(), 2u) << "something was left over";
}

TEST_F(FilesTest, OnlyThePlayersFolderIsChanged)
{
    folder.Write("Decks/Goblins.dec", "mine");
    folder.Write("default/decks/goblins.dec", "given");
    for (int times = 0; times < 2; ++times)
        EXPECT_TRUE(RemoveFile("decks\\goblins.dec"));
    EXPECT_EQ(ToText(ReadFile("decks/goblins.dec")), "given");

    ASSERT_TRUE(MakeFolders("decks\\old/older"));
    ASSERT_TRUE(SaveFile("decks/old/older/elves.dec", FromText("elves")));
    EXPECT_EQ(folder.Read("Decks/old/older/elves.dec"), "elves");
    EXPECT_FALSE(MakeFolders("decks/old/older/elves.dec/in"));
}

TEST_F(FilesTest, Names)
{
    EXPECT_EQ(BaseName("a/b\\c.txt"), "c.txt");
    EXPECT_EQ(BaseName("c.txt"), "c.txt");
    const std::string here = std::filesystem::current_path();
    EXPECT_EQ(MakePathNameRelativeToCurrentWorkingDir(here + "\\a/b"), "a/b");
    EXPECT_EQ(MakePathNameRelativeToCurrentWorkingDir(here + "2/b"), here + "2/b");
    for (const char* safe : {"a", "a/b.txt", "a\\b", "..a/b..", "a b"})
        EXPECT_TRUE(IsSafeRelativePath(safe)) << safe;
    for (const char* unsafe :
         {"", "/a", "\\a", "a/", "a//b", "..", "a/../b", "./a", "c:a", "a\\..", "a\nb"})
        EXPECT_FALSE(IsSafeRelativePath(unsafe)) << unsafe;
}

TEST_F(FilesTest, KnowsThePlayersOwnFiles)
{
    UserInFileNames = "Ann_b";
    for (const char* own :
         {"decks/Mine.dec", "Decks\\old/mine.dec", "decks/themedecks", "autosave/unsaved.dec",
          "trades/bob.dat", "VALDRIN.pref", "win.cfg", "lastlogin.txt", "fakecd.txt", "ann_B.dat",
          "mygames.Ann_b.dat", "Decks", "autosave", "trades", "valdrin.pref\\x", "ann_b.dat/x/y",
          "valdrin.pref.tmp/x"})
        EXPECT_TRUE(IsPlayersOwnFile(own)) << own;
    for (const char* given :
         {"decks/ThemeDecks\\Cats.dec", "cards.dat", "default.pref", "local/German/cards.dat",
          "playback/decks/a.png", "main/win.cfg", ".dat", "decks.txt", "cards.dat.tmp"})
        EXPECT_FALSE(IsPlayersOwnFile(given)) << given;
}

TEST_F(FilesTest, LinesEndWithTheFileOrAZero)
{
    EXPECT_THAT(SplitLines(FromText("a\r\n\nb\n")), ElementsAre("a", "", "b"));
    EXPECT_THAT(SplitLines(FromText(std::string("a\nb\0c\n", 6))), ElementsAre("a", "b"));
}

TEST_F(FilesTest, PackedFilesReadLikePlainOnes)
{
    std::mt19937 random(1);
    for (const size_t size : {0, 1, 16'384, 16'385, 3'000'000}) {
        Bytes noise(size);
        for (uint8_t& byte : noise)
            byte = uint8_t(random());
        for (const Bytes& content : {noise, Bytes(size)}) {
            ASSERT_TRUE(SaveFile("packed", PackFile(content)));
            EXPECT_TRUE(ReadFile("packed") == content) << size;
        }
    }
    Bytes other_sum = PackFile(FromText("text"));
    other_sum[28] ^= 1;
    ASSERT_TRUE(SaveFile("plain", other_sum));
    EXPECT_EQ(ReadFile("plain"), other_sum);
}

TEST_F(FilesTest, ADamagedPackedFileIsPassedOver)
{
    const Bytes packed = PackFile(FromText("given"));
    folder.Write("a.txt", ToText(Bytes(packed.begin(), packed.end() - 1)));
    EXPECT_EQ(ToText(ReadFile("a.txt")), "missing");
    EXPECT_EXIT(
        ReadRequiredFile("a.txt"), testing::ExitedWithCode(1), "Cannot access file default/a.txt");
    folder.Write("default/a.txt", ToText(packed));
    EXPECT_EQ(ToText(ReadFile("a.txt")), "given");
    EXPECT_EQ(ToText(ReadFileIfWhole("a.txt")), "missing") << "it is to be fetched again";
}

TEST_F(FilesTest, DamagedPackedFilesHaveAReason)
{
    Bytes content(20'000);
    for (size_t i = 0; i < content.size(); ++i)
        content[i] = uint8_t(i * i / 64);
    ForEachDamaged(PackFile(content), 2000, [&](const Bytes& damaged) {
        auto unpacked = UnpackFile(damaged);
        if (unpacked)
            EXPECT_EQ(unpacked->size(), content.size());
        else
            EXPECT_FALSE(unpacked.Reason().empty());
    });
}

TEST_F(FilesTest, ArchivesAnswerToPathsAndExtensions)
{
    const auto Find = [this](const Members& members, const char* name) {
        folder.Write("a.pig", ToText(PackArchive(members)));
        return ToText(FindFileInArchive(name, LoadArchiveList("a.pig")));
    };
    const Members bare = {{"fire", FromText("hot")}, {"ice", {}}};
    EXPECT_EQ(Find(bare, "sounds/Fire.wav"), "hot");
    EXPECT_EQ(Find(bare, "ice"), "");
    EXPECT_EQ(Find(bare, "steam"), "missing");
    const Members whole = {{"SOUNDS\\FIRE.WAV", FromText("hot")}, {"fire.wav", FromText("warm")}};
    EXPECT_EQ(Find(whole, "sounds/fire.wav"), "hot");
    EXPECT_EQ(Find(whole, "fire.wav"), "warm");
    EXPECT_EQ(Find(whole, "sounds/fire"), "missing");
}

TEST_F(FilesTest, TheArchiveOfTheLanguageComesFirst)
{
    SpeakGerman();
    folder.Write("a.pig", ToText(PackArchive({{"a", FromText("one")}, {"b", FromText("two")}})));
    Bytes german = PackArchive({{"a", FromText("eins")}, {"b", FromText("zwei")}});
    for (size_t i = 16; i < 20; ++i) // the offset of b: absent
        german[i] = 0xFF;
    folder.Write("German/a.pig", ToText(german));
    const ArchiveList archives = LoadArchiveList("a.pig");
    EXPECT_EQ(ToText(FindFileInArchive("a", archives)), "eins");
    EXPECT_EQ(ToText(FindFileInArchive("b", archives)), "two");
}

TEST_F(FilesTest, DamagedArchivesLackMembers)
{
    const Bytes good = PackArchive({{"one.txt", Bytes(50, 'a')}, {"b/two.txt", Bytes(30, 'b')}});
    ForEachDamaged(good, 2000, [&](const Bytes& damaged) {
        folder.Write("damaged.pig", ToText(damaged));
        const ArchiveList archives = LoadArchiveList("damaged.pig");
        for (const char* name : {"one.txt", "b/two.txt"})
            if (const auto content = FindFileInArchive(name, archives)) {
                EXPECT_LE(content->size(), damaged.size());
            }
    });
}

} // namespace
