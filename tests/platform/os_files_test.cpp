#include "platform/os_files.h"
#include "temp_folder.h"

#include <gtest/gtest.h>

namespace {

struct FilesTest : testing::Test {
    const TempFolder folder;
    const std::string root = folder.Path();

    std::string Find(const std::string& name)
    {
        const auto found = platform::FindPath(root + name);
        return found ? found->substr(root.size()) : "missing";
    }
};

TEST_F(FilesTest, FindsNamesInAnyCaseAndWithEitherSlash)
{
    folder.Write("Art/Icons/Sword.png", "");
    folder.Write("art2/sword.png", "");
    const struct {
        const char *asked, *found;
    } cases[] = {
        {"Art/Icons/Sword.png", "Art/Icons/Sword.png"},
        {"ART\\icons\\sWORD.PNG", "Art/Icons/Sword.png"},
        {"art/icons/", "Art/Icons/"},
        {"art2/Sword.png", "art2/sword.png"},
        {"art/icons/shield.png", "missing"},
        {"art/icons/sword.png/x", "missing"},
        {"nowhere/sword.png", "missing"},
    };
    for (const auto& [asked, found] : cases)
        EXPECT_EQ(Find(asked), found) << asked;
}

TEST_F(FilesTest, SeesFilesComeAndGoAtOnce)
{
    for (int i = 0; i < 20; ++i) {
        const std::string name = "Card" + std::to_string(i) + ".png";
        const std::string asked = "card" + std::to_string(i) + ".png";
        ASSERT_EQ(Find(asked), "missing");
        folder.Write(name, "");
        ASSERT_EQ(Find(asked), name);
        std::filesystem::remove(folder.Path(name));
        ASSERT_EQ(Find(asked), "missing");
    }
}

TEST_F(FilesTest, ListsFilesByPattern)
{
    for (const char* name : {"B.PNG", "a.png", "c.jpg", "d.png/e.png"})
        folder.Write(name, "");
    using Names = std::vector<std::string>;
    EXPECT_EQ(platform::ListFiles(root + "*.png"), (Names{"B.PNG", "a.png"}));
    EXPECT_EQ(platform::ListFiles(root + "D.PNG/*"), (Names{"e.png"}));
    EXPECT_EQ(platform::ListFiles(root + "nowhere/*"), Names());
}

TEST_F(FilesTest, ReplacesAFileOrLeavesIt)
{
    folder.Write("deck", "old");
    EXPECT_FALSE(platform::ReplaceFile(folder.Path("deck.tmp"), folder.Path("deck")));
    EXPECT_EQ(folder.Read("deck"), "old");
    folder.Write("deck.tmp", "new");
    EXPECT_TRUE(platform::ReplaceFile(folder.Path("deck.tmp"), folder.Path("deck")));
    EXPECT_EQ(folder.Read("deck"), "new");
    EXPECT_FALSE(std::filesystem::exists(folder.Path("deck.tmp")));
}

} // namespace
