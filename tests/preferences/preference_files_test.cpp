#include "base/bytes.h"
#include "preferences/preferences.h"
#include "preferences/proxy_settings.h"
#include "temp_folder.h"

#include <gtest/gtest.h>

namespace {

// A player's folder with what every installation has.
struct SettingsTest : testing::Test {
    SettingsTest()
    {
        std::filesystem::current_path(folder.Path());
        folder.Write("playback/scale01.png", "");
        folder.Write("autoyld.dat", "");
        EXPECT_TRUE(GlobalPrefVar().WritePrefsToDisk("default.pref"));
    }
    ~SettingsTest() override { std::filesystem::current_path("/"); }

    TempFolder folder;
};

std::string FileOf(const ByteWriter& writer)
{
    return {writer.Written().begin(), writer.Written().end()};
}

TEST_F(SettingsTest, ThePreferenceFile)
{
    GlobalPrefVar preferences;
    preferences.HandCardSize = 3;
    preferences.InterfaceSounds = 0;
    preferences.ShowOracleText = 1;
    preferences.MyTurnStops = 0x80000001;
    preferences.MicSensitivity = 7;
    preferences.BackgroundName = "a name with too many letters.png";
    preferences.SkinName = "bronze";
    ASSERT_TRUE(preferences.WritePrefsToDisk("valdrin.pref"));

    ByteWriter file;
    for (const uint32_t number : {1, 4, 3, 1, 1, 0, 0, 0x13, 1, 1, 0, 0, 0, 0, 1, 1, 1, 1})
        file.U32(number);
    for (const uint32_t number : {0x80000001u, 0x260u, 0xFFFFFFFFu, 0u, 1u, 0u, 7u, 1u, 0u, 2u})
        file.U32(number);
    file.Text("a name with too", 16).Text("bronze", 128);
    EXPECT_EQ(folder.Read("valdrin.pref"), FileOf(file));

    GlobalPrefVar read;
    read.ReadPrefsFromDisk("valdrin.pref");
    EXPECT_EQ(read.HandCardSize, 3);
    EXPECT_EQ(read.InterfaceSounds, 0);
    EXPECT_EQ(read.MyTurnStops, 0x80000001);
    EXPECT_EQ(read.SkinName, "bronze");
    ASSERT_TRUE(read.WritePrefsToDisk("again.pref"));
    EXPECT_EQ(folder.Read("again.pref"), FileOf(file));
}

TEST_F(SettingsTest, AFileOfAnotherVersionIsLeftOut)
{
    GlobalPrefVar preferences;
    folder.Write("valdrin.pref", std::string(128, '\3'));
    preferences.ReadPrefsFromDisk("valdrin.pref");
    EXPECT_EQ(preferences.HandCardSize, 1);
    EXPECT_EQ(folder.Read("valdrin.pref").size(), 128u);

    // The first version had no skins, even where their field follows.
    for (const size_t size : {128, 256}) {
        std::string defaults(size, 'x');
        defaults.replace(108, 4, std::string("\1\0\0\0", 4));
        folder.Write("default.pref", defaults);
        preferences.ReadPrefsFromDisk("none.pref");
        EXPECT_EQ(preferences.BackgroundName, std::string(15, 'x')) << size;
        EXPECT_EQ(preferences.SkinName, "") << size;
    }
}

TEST_F(SettingsTest, DamagedDefaultsGiveWayToThoseOfTheDataFolder)
{
    GlobalPrefVar chosen;
    chosen.HandCardSize = 3;
    ASSERT_TRUE(chosen.WritePrefsToDisk("valdrin.pref"));
    const std::string defaults = folder.Read("default.pref");
    folder.Write("default/default.pref", defaults);
    for (const size_t size : {0, 100, 255, 257}) {
        folder.Write("default.pref", (defaults + "more").substr(0, size));
        GlobalPrefVar preferences;
        preferences.ReadPrefsFromDisk("valdrin.pref");
        EXPECT_EQ(preferences.HandCardSize, 3) << size;
    }
}

TEST_F(SettingsTest, ADamagedFileCannotHarm)
{
    folder.Write("valdrin.pref", std::string(256, '\x7F'));
    GlobalPrefVar preferences;
    preferences.ReadPrefsFromDisk("valdrin.pref");
    EXPECT_EQ(preferences.BackgroundName, std::string(15, '\x7F'));
    EXPECT_EQ(preferences.SkinName, std::string(127, '\x7F'));
    EXPECT_EQ(preferences.MyCardSize, 7);
    EXPECT_EQ(preferences.DeckEditorCardSize, 3);
    EXPECT_EQ(preferences.OthersLandArrangement, 2);
    EXPECT_EQ(preferences.HelpDelay, 0x7F7F7F7F);
}

TEST_F(SettingsTest, CancelBringsBackWhatTheWindowsShow)
{
    GlobalPrefVar preferences;
    preferences.SaveSettings();
    preferences.BackgroundName = "felt01.png";
    preferences.AutoYields = 0;
    preferences.SkinName = "bronze";
    preferences.RestoreSettings();
    EXPECT_EQ(preferences.BackgroundName, "scale01.tga");
    EXPECT_EQ(preferences.AutoYields, 0xFFFFFFFF);
    EXPECT_EQ(preferences.SkinName, "bronze");
}

TEST_F(SettingsTest, AutoYieldsAreLinesWithTwoNumbers)
{
    folder.Write(
        "autoyld.dat", "12 1 Attack\r\n"
                       "; 13 1 a remark\n"
                       "A name\n"
                       "33 1 beyond the bits\n"
                       "0 1 before them\n"
                       "99999999999 1 too large\n"
                       "14\n"
                       "15 \n"
                       "32,0,Defend");
    GlobalPrefVar().ReadPrefsFromDisk("valdrin.pref");
    ASSERT_EQ(AutoYieldList.size(), 2u);
    EXPECT_EQ(AutoYieldList[0].Name, "Attack\n");
    EXPECT_EQ(AutoYieldList[0].Bit, 12);
    EXPECT_TRUE(AutoYieldList[0].InitialState);
    EXPECT_EQ(AutoYieldList[1].Name, "Defend\n");
    EXPECT_EQ(AutoYieldList[1].Bit, 32);
    EXPECT_FALSE(AutoYieldList[1].InitialState);
}

TEST_F(SettingsTest, WithoutBackgroundsTheProgramEnds)
{
    std::filesystem::remove(folder.Path("playback/scale01.png"));
    EXPECT_EXIT(
        GlobalPrefVar().ReadPrefsFromDisk("valdrin.pref"), testing::ExitedWithCode(1),
        "no .pngs in directory /playback!");
}

TEST_F(SettingsTest, ProxiesAreOptional)
{
    setenv("VALDRIN_SETTINGS", folder.Path("settings").c_str(), true);
    EXPECT_FALSE(GetProxyServerInformation().GameUsesProxy);
    folder.Write(
        "settings", "a faulty line\nGameUsesProxy=1\n"
                    "SocksProxyAddress=127.0.0.1\n"
                    "SocksProxyPort=-1\n");
    const ProxyServerInformation proxies = GetProxyServerInformation();
    EXPECT_TRUE(proxies.GameUsesProxy);
    EXPECT_EQ(proxies.SocksProxyAddress, "127.0.0.1");
    EXPECT_EQ(proxies.SocksProxyPort, 0);
    EXPECT_FALSE(proxies.UseProxy);
}

} // namespace
