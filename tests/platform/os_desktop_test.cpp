#include "platform/os_desktop.h"
#include "temp_folder.h"

#include <gtest/gtest.h>

namespace {

TEST(DesktopTest, ReadsSettingsOrTheirDefault)
{
    const TempFolder folder;
    setenv("VALDRIN_SETTINGS", folder.Path("settings").c_str(), 1);
    EXPECT_EQ(platform::ReadSetting("ProxyPort", 80), 80);

    folder.Write("settings", "ProxyAddress=cache.example=1\nProxyPort=8080\nUseProxy");
    EXPECT_EQ(platform::ReadSetting("ProxyAddress", "none"), "cache.example=1");
    EXPECT_EQ(platform::ReadSetting("ProxyPort", 80), 8080);
    EXPECT_EQ(platform::ReadSetting("Proxy", "none"), "none");
    EXPECT_EQ(platform::ReadSetting("UseProxy", 0), 0);
}

} // namespace
