#include "gui/web_pages.h"
#include "temp_folder.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

namespace {

TEST(WebPagesTest, OnlyWebAddressesAndPagesOfTheProgramOpen)
{
    // Stands in for the player's browser.
    const TempFolder folder;
    folder.Write("bin/xdg-open", "#!/bin/sh\necho \"$1\" >> " + folder.Path("opened") + "\n");
    std::filesystem::permissions(folder.Path("bin/xdg-open"), std::filesystem::perms::owner_all);
    setenv("PATH", (folder.Path("bin") + ":" + std::getenv("PATH")).c_str(), 1);
    std::filesystem::current_path(folder.Path());
    folder.Write("webhelp/draft.htm", "Help");
    folder.Write("secret", "");

    const std::string page = folder.Path("webhelp/draft.htm");
    const std::pair<std::string, std::string> cases[] = {
        {"file:" + page, ""},
        {"file://" + page, ""},
        {"file:webhelp/../webhelp/draft.htm", ""},
        {"file:webhelp/missing.htm", ""},
        {"file:secret", ""},
        {page, ""},
        {"--help", ""},
        {"file:webhelp\\Draft.htm", page},
        {"file:/webhelp/draft.htm", page},
        {"HTTP://example.org/a?b", "HTTP://example.org/a?b"},
        {"https://example.org", "https://example.org"},
        {"mailto:ysolde@example.org", "mailto:ysolde@example.org"},
    };
    std::string opened;
    for (const auto& [address, expected] : cases) {
        ShowURL(address);
        if (expected.empty())
            continue;
        opened += expected + "\n";
        // The browser starts on its own.
        for (int i = 0; i < 1000 && folder.Read("opened").size() < opened.size(); ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        EXPECT_EQ(folder.Read("opened"), opened);
    }
    std::filesystem::current_path("/");
}

} // namespace
