#include "base/files.h"
#include "device_fixture.h"
#include "gallery/contact_sheet.h"
#include "gallery/pages.h"
#include "gallery/png_file.h"
#include "practice/pack/packer.h"

#include <algorithm>
#include <cstdlib>

namespace {

struct PagesTest : DeviceTest {
    PagesTest() { std::filesystem::current_path(GalleryFolder); }

    static Bytes Draw(const GalleryPage& page)
    {
        page.Draw();
        return CurGfxDevice->ScreenCapture()->RGBData;
    }
};

// With RENEW_PICTURES set, the pages as they are now become the stored ones.
TEST_F(PagesTest, LookAsStored)
{
    OpenDevice(640, 400);
    for (const GalleryPage& page : GalleryPages) {
        if (!page.IsStored)
            continue;
        const std::string name = page.Name + std::string(".png");
        const std::string stored = TESTS_FOLDER "/gallery/stored/" + name;
        const Bytes drawn = Draw(page);
        if (std::getenv("RENEW_PICTURES")) {
            EXPECT_TRUE(WritePng(*CurGfxDevice->ScreenCapture(), stored));
        }
        if (drawn == ReadImage(stored).RGBData)
            continue;
        EXPECT_TRUE(WritePng(*CurGfxDevice->ScreenCapture(), "changed_" + name));
        ADD_FAILURE() << "Compare " << GalleryFolder << "/changed_" << name;
    }
}

TEST_F(PagesTest, LookTheSameInEachFormat)
{
    for (const GalleryPage& page : GalleryPages) {
        if (!page.IsStored)
            continue;
        OpenDevice(640, 400, "32");
        const Bytes expected = Draw(page);
        for (const char* format : {"565", "555"}) {
            OpenDevice(640, 400, format);
            const Bytes drawn = Draw(page);
            int farthest = 0;
            for (size_t i = 0; i < drawn.size(); ++i)
                farthest = std::max(farthest, std::abs(drawn[i] - expected[i]));
            EXPECT_LE(farthest, 17) << page.Name << " " << format; // two steps of 5 bits
        }
    }
}

// The same art comes from loose files and from an archive, also when the cache holds little of it.
TEST_F(PagesTest, TheContactSheetIsTheSameFromAnArchive)
{
    OpenDevice(1280, 800);
    const Bytes loose = Draw({"", DrawContactSheet});
    Members members;
    for (const std::string& name : WorldPictures())
        members.push_back({name, ReadFile(name).value()});
    ASSERT_FALSE(members.empty());

    std::filesystem::current_path(folder.Path());
    const Bytes archive = PackArchive(members);
    folder.Write("art.pig", {archive.begin(), archive.end()});
    PNGPig = LoadArchiveList("art.pig");
    for (const size_t cache_size : {40 << 20, 1 << 20}) {
        OpenDevice(1280, 800);
        CurGfxDevice->SetTextureCacheAttributes(cache_size);
        EXPECT_TRUE(Draw({"", DrawContactSheet}) == loose) << cache_size;
    }
    PNGPig.clear();
}

} // namespace
