#include "base/files.h"
#include "build_folders.h"
#include "client/child_process.h"
#include "client/collection/collection_table.h"
#include "client/collection/collection_window.h"
#include "client/duel/test_duel.h"
#include "client/settings/choice_box.h"
#include "client/settings/settings_player.h"
#include "gfx/gfx_device.h"
#include "gui/default_fonts.h"
#include "gui/slide_bar.h"
#include "gui/toolkit_sounds.h"
#include "preferences/backgrounds.h"
#include "preferences/preferences.h"
#include "session/login_session.h"
#include "temp_folder.h"

#include <gmock/gmock.h>

namespace {

using enum SettingsPage;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

// The settings of a new player, with these numbers and texts in place of those at their offsets.
std::string DefaultsWith(
    const std::map<size_t, uint32_t>& numbers, const std::map<size_t, std::string>& texts = {})
{
    std::ifstream defaults(WorldFolder + "/default/default.pref", std::ios::binary);
    std::string file(std::istreambuf_iterator<char>(defaults), {});
    for (const auto& [offset, number] : numbers)
        for (size_t i = 0; i < 4; ++i)
            file.at(offset + i) = char(number >> 8 * i);
    for (const auto& [offset, text] : texts)
        file.replace(offset, text.size() + 1, text.c_str(), text.size() + 1);
    return file;
}

bool InterfaceSoundsAreOn(Player& player)
{
    const size_t before = player.ClientLog().size();
    GUIPlaySound("sounds/none.wav");
    return player.ClientLog().find("No sound", before) != std::string::npos;
}

std::vector<SettingsPage> TabOrder()
{
    std::vector<SettingsPage> order;
    for (const GUIObject* tab : SettingsPlayer::Window()->Tabs->SubWindows())
        for (int page = 0; page <= int(Skins); ++page)
            if (SettingsPlayer::Window()->Page(SettingsPage(page)) == tab)
                order.push_back(SettingsPage(page));
    return order;
}

void ChangeSomethingOnEachPage(SettingsPlayer& player)
{
    player.Click(player.WithHelp("Settings"));
    player.ClickPicture("biglaro.tga");
    player.TurnTo(Privacy);
    player.Click(player.BoxOf(Spot("No one").Nth(1)));
    player.TurnTo(Profile);
    player.Fill("Cards and tea", "Coffee");
    player.TurnTo(Sound);
    player.Click(player.BoxOf("Use interface sound effects"));
    player.TurnTo(Display);
    player.Click(player.BoxOf("Use small font for spreadsheets"));
    player.ClickPicture("smlraro.tga");
    player.TurnTo(Skins);
    player.ClickPicture("bigraro.tga");
    player.TurnTo(GamePlay);
    player.ClickPicture("status02.tga");

    EXPECT_FALSE(InterfaceSoundsAreOn(player));
    EXPECT_TRUE(DefaultSpreadsheetFont);
    EXPECT_EQ(GlobalPrefs.BackgroundName, "felt01.png");
}

TEST(Settings, OkayKeepsAllPagesAndTellsTheServer)
{
    SettingsPlayer player;
    player.SignIn();
    ChangeSomethingOnEachPage(player);
    EXPECT_THAT(player.SentDuring([&] { player.Click("OK"); }), ElementsAre(76, 182, 182));
    EXPECT_FALSE(player.Shows("Set Stops"));
    EXPECT_EQ(
        player.ReadFile("valdrin.pref"),
        DefaultsWith(
            {{28, 0x19}, {72, 1}, {80, 0x3F}}, {{112, "felt01.png"}, {128, "SKIN_EMBER"}}));
    EXPECT_EQ(player.LastSent(PacketSetAvatar), ByteWriter().U32(8000).Written());
    EXPECT_EQ(player.LastSent(PacketSetProfile), ByteWriter().At(316).U32(0x11).Written());

    player.LogOut();
    player.SignIn();
    EXPECT_EQ(Session.MyAvatar, 8000);
    player.Open(Profile);
    EXPECT_TRUE(player.Shows("Coffee"));
    player.TurnTo(Privacy);
    std::string checked;
    for (const ChoiceBox* box : player.All<ChoiceBox>())
        checked += box->IsChecked() ? 'x' : '-';
    EXPECT_EQ(checked, "x----x-x-");
}

TEST(Settings, CancelAndTheCloseGadgetTakeEverythingBack)
{
    SettingsPlayer player;
    player.SignIn();
    for (const bool by_gadget : {false, true}) {
        const std::vector<int> sent = player.SentDuring([&] {
            ChangeSomethingOnEachPage(player);
            player.Click(by_gadget ? Spot(player.Window()->DragBar->CloseGadget) : "Cancel");
        });
        EXPECT_THAT(sent, IsEmpty());
        EXPECT_EQ(player.ReadFile("valdrin.pref"), DefaultsWith({}));
        EXPECT_TRUE(InterfaceSoundsAreOn(player));
        EXPECT_FALSE(DefaultSpreadsheetFont);
        EXPECT_EQ(GlobalPrefs.BackgroundName, "scale01.png");
        EXPECT_EQ(GfxDevice::SkinDirName, "");
    }

    // What the pages hold now is what the next OK sends.
    player.Open(Profile);
    EXPECT_TRUE(player.Shows("Cards and tea"));
    player.Click("OK");
    EXPECT_EQ(player.LastSent(PacketSetAvatar), ByteWriter().U32(1000).Written());
    EXPECT_EQ(player.LastSent(PacketSetProfile), ByteWriter().At(316).U32(0x18).Written());
}

TEST(Settings, ASkinHoldsAfterARestartUntilItIsTakenOff)
{
    const TempFolder folder;
    const auto is_skinned = [] { return FindTexture("ttlbar.tga")->PathName.starts_with("SKIN_"); };
    ASSERT_EQ(0, InChildProcess([&] {
                  SettingsPlayer player({.Folder = folder.Path()});
                  player.Open(Skins);
                  player.ClickPicture("bigraro.tga");
                  player.Click("Cancel");
                  EXPECT_FALSE(is_skinned());
                  player.Open(Sound); // the skins page has stayed on its preview
                  player.Click("OK");
                  EXPECT_TRUE(is_skinned());
                  EXPECT_THAT(player.TheServer().Arrivals, IsEmpty());
                  player.CloseProgram();
              }));
    SettingsPlayer player({.Folder = folder.Path()});
    EXPECT_TRUE(is_skinned());
    player.Open(Skins);
    player.Click("OK");
    EXPECT_TRUE(is_skinned());
    player.Open(Skins);
    player.ClickPicture("bigraro.tga");
    player.Click("OK");
    EXPECT_FALSE(is_skinned());
    EXPECT_EQ(player.ReadFile("valdrin.pref"), DefaultsWith({{80, 0x3F}}));
}

TEST(Settings, AFileThatCannotBeWrittenStaysWhole)
{
    const TempFolder folder;
    const std::string file = DefaultsWith({{8, 3}});
    folder.Write("valdrin.pref", file);
    folder.Write("valdrin.pref.tmp/in the way", "");
    SettingsPlayer player({.Folder = folder.Path()});
    player.Open(Display);
    player.Pick(GlobalPrefs.HandCardSize, 2);
    player.Click("OK");
    EXPECT_THAT(player.Boxes(), ElementsAre("Your settings could not be saved."));
    EXPECT_EQ(folder.Read("valdrin.pref"), file);
}

TEST(Settings, TheOrderOfTabsAndThePlaceOfTheWindow)
{
    SettingsPlayer player;
    player.Open(Account);
    EXPECT_TRUE(player.Shows("Show flavor text"));
    EXPECT_THAT(TabOrder(), ElementsAre(Sound, Display, Skins, GamePlay, BlockedUsers));

    Session.LogOn("tester", "secret");
    player.UntilShown("Select Avatar");
    EXPECT_THAT(
        TabOrder(),
        ElementsAre(Account, Sound, Display, Skins, GamePlay, BlockedUsers, Privacy, Profile));
    player.Open(Sound); // it is open
    EXPECT_EQ(player.The<SettingsPageWindow>(), player.Window()->Page(Account));
    player.Click("Cancel");
    EXPECT_THAT(
        TabOrder(),
        ElementsAre(Account, Sound, Skins, BlockedUsers, Privacy, Profile, Display, GamePlay));

    player.LogOut();
    player.SignIn();
    player.Resize(1920, 1080);
    player.Open(GamePlay);
    EXPECT_THAT(
        TabOrder(),
        ElementsAre(Account, Privacy, Profile, Sound, Display, Skins, GamePlay, BlockedUsers));
    player.Resize(800, 580);
    player.Click("OK"); // can still be reached
}

TEST(Settings, EachControlOfTheDisplayAndSoundPagesHasItsPreference)
{
    SettingsPlayer player;
    const struct {
        SettingsPage Page;
        const char* Label;
        size_t Offset;
        uint32_t Value;
    } boxes[] = {
        {Display, "Creatures above lands", 56, 0},
        {Display, "Automatically resize cards", 60, 0},
        {Display, "Show enchanted permanent on top", 64, 0},
        {Display, "Group noncreature permanents", 68, 0},
        {Display, "Shade keywords and show definitions", 104, 0},
        {Display, "Show English card text", 16, 0},
        {Display, "Show flavor text", 28, 0x00},
        {Display, "Show Oracle text", 28, 0x02},
        {Display, "Use abbreviations on small cards", 24, 1},
        {Display, "Allow very small font for card text", 28, 0x06},
        {Sound, "Use sound effects during game play", 88, 0},
        {Sound, "Use room sound effects", 28, 0x26},
    };
    std::map<size_t, uint32_t> changes = {{80, 0x3F}};
    for (const auto& [page, label, offset, value] : boxes) {
        player.Open(page);
        player.Click(player.BoxOf(label));
        player.Click("OK");
        changes[offset] = value;
        EXPECT_EQ(player.ReadFile("valdrin.pref"), DefaultsWith(changes)) << label;
    }

    player.Open(Display);
    const struct {
        int32_t& Field;
        int X, Choice;
    } picks[] = {
        {GlobalPrefs.HandCardSize, 7, 0},
        {GlobalPrefs.HandCardSize, 8, 1},
        {GlobalPrefs.MyCardSize, 50, 2},
        {GlobalPrefs.MyCardSize, 51, 3},
        {GlobalPrefs.OthersCardSize, 51, 4}, // larger than any choice, so the last is his
        {GlobalPrefs.DeckEditorCardSize, 28, 2},
        {GlobalPrefs.MyLandArrangement, 41, 0},
        {GlobalPrefs.OthersLandArrangement, 74, 1},
        {GlobalPrefs.OthersLandArrangement, 75, 2},
        {GlobalPrefs.MyTappedCards, 46, 1},
        {GlobalPrefs.MyTappedCards, 45, 0},
        {GlobalPrefs.OthersTappedCards, 60, 1},
    };
    for (const auto& [field, x, choice] : picks) {
        player.Pick(field, x);
        EXPECT_EQ(field, choice) << x;
    }

    // After Cancel the knob is back in the middle.
    for (const char* button : {"Cancel", "OK"}) {
        const auto* const slider = player.The<GUIHorizontalSlideBar>();
        player.Drag({slider, 45, 8}, {slider, 88, 8});
        EXPECT_EQ(GlobalPrefs.HelpDelay, 8);
        player.Click(button);
        player.Open(Display);
    }
}

TEST(Settings, ARunningDuelFollowsChangesAndCancel)
{
    SettingsPlayer player;
    player.SignIn();
    const TestDuel duel(player);
    const InPlayWindow& mine = *TheDuel().ZoneWindows().InPlayAreas()[0];
    const InPlayWindow& theirs = *TheDuel().ZoneWindows().InPlayAreas()[1];
    const auto sent = [](const char* background, uint32_t stops, uint32_t yields) {
        return Bytes(ByteWriter().Text(background, 16).U32(stops).U32(0).U32(yields).Written());
    };

    player.Open(Display);
    player.Pick(GlobalPrefs.OthersCardSize, 2);
    EXPECT_EQ(theirs.Prefs.CardSize, 0);
    player.Click(player.BoxOf("Creatures above lands"));
    EXPECT_FALSE(mine.Prefs.CreaturesAboveLands);
    player.ClickPicture("smllaro.tga");
    EXPECT_EQ(mine.Texture->Name, "PLANKS01.PNG");
    player.TurnTo(GamePlay);
    player.ClickPicture("status02.tga");
    EXPECT_EQ(player.LastSent(PacketGamePreferences), sent("planks01.png", 1, 0x3F));

    player.Click(Spot("Cancel").In(player.Window()));
    EXPECT_EQ(theirs.Prefs.CardSize, 4);
    EXPECT_TRUE(mine.Prefs.CreaturesAboveLands);
    EXPECT_EQ(mine.Texture->Name, "SCALE01.PNG");
    EXPECT_EQ(player.LastSent(PacketGamePreferences), sent("scale01.png", 0, 0xFFFFFFFF));
}

TEST(Settings, TheCollectionsTableFollowsTheWording)
{
    SettingsPlayer player;
    player.SignIn();
    player.Wait(platform::seconds(2));
    player.OpenTab(MainWindow->Collection);
    player.Click(player.WithHelp("Show as a table"));
    const auto* const table = player.The<CollectionTable>();
    const Player::Texts printed = player.LinesOf(table);

    player.Open(Display);
    player.Click(player.BoxOf("Show Oracle text"));
    EXPECT_NE(player.LinesOf(table), printed);
    player.Click(Spot("Cancel").In(player.Window()));
    EXPECT_EQ(player.LinesOf(table), printed);
}

TEST(Settings, EachPageHasItsHelp)
{
    SettingsPlayer player;
    player.SignIn();
    player.Open(Account);
    for (const SettingsPage page : TabOrder()) {
        player.TurnTo(page);
        player.Click(player.The<GUIHelpButton>(player.Window()));
        EXPECT_THAT(player.OpenedPage(), HasSubstr("webhelp/"));
    }
}

TEST(Settings, OpenWithoutAvatarsPreviewsOrTheSavedBackground)
{
    const TempFolder world, folder;
    std::filesystem::create_directory(world.Path("default"));
    for (const auto& entry : std::filesystem::directory_iterator(WorldFolder + "/default"))
        if (entry.path().filename() != "orvothemes")
            std::filesystem::create_symlink(entry, world.Path("default" / entry.path().filename()));
    setenv("FAKECD", world.Path().c_str(), 1);
    GetCDPath(); // which stays from now on
    folder.Write("valdrin.pref", DefaultsWith({}, {{112, "vanished.png"}, {128, "SKIN_GONE"}}));
    folder.Write("playback/my_own_picture.png", "");
    folder.Write("orvothemes/my_own_theme.png", "");
    for (const char* name : {"playback/aaa.png", "orvothemes/aaa.png"})
        folder.Write(name, "\xFF\xD8\xFF a photo of another kind");

    SettingsPlayer player({.Server = {"--no-avatars"}, .Folder = folder.Path()});
    player.SignIn();
    player.Open(Display);
    EXPECT_EQ(LoadBackground(GlobalPrefs.BackgroundName)->Name, "FELT01.PNG");
    for (const char* background : {"scale01.png", "planks01.png", "felt01.png", "scale01.png"}) {
        player.ClickPicture("smllaro.tga");
        EXPECT_EQ(GlobalPrefs.BackgroundName, background);
    }
    for (const SettingsPage page : {Account, Skins}) {
        player.TurnTo(page);
        player.ClickPicture("biglaro.tga");
        player.ClickPicture("bigraro.tga");
    }
    EXPECT_THAT(player.SentDuring([&] { player.Click("OK"); }), ElementsAre(182, 182));
    EXPECT_EQ(GlobalPrefs.SkinName, "SKIN_GONE");
    EXPECT_THAT(player.ClientLog(), HasSubstr("playback/my_own_picture.png is left out"));
    EXPECT_THAT(player.ClientLog(), Not(HasSubstr("download set NPM playback")));
}

} // namespace
