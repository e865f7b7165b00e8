#include "base/files.h"
#include "client/shell/fonts.h"
#include "device_fixture.h"
#include "gallery/contact_sheet.h"
#include "gallery/pages.h"
#include "gallery/png_file.h"
#include "gui/animation.h"
#include "gui/balloon_help.h"
#include "gui/event_routing.h"
#include "gui/redraw.h"
#include "practice/pack/packer.h"

#include <algorithm>
#include <cstdlib>

namespace {

struct PagesTest : DeviceTest {
    PagesTest() { std::filesystem::current_path(GalleryFolder); }
    ~PagesTest() override { KillAllGUIObjects(); }

    void OpenGallery(int width, int height, const std::string& format = "32")
    {
        OpenDevice(width, height, format);
        InitFonts();
    }

    // Compares the screen with a stored picture. With RENEW_PICTURES set, it becomes that picture.
    static void ExpectPicture(const std::string& name)
    {
        const std::string stored = TESTS_FOLDER "/gallery/stored/" + name + ".png";
        const auto screen = CurGfxDevice->ScreenCapture();
        if (std::getenv("RENEW_PICTURES")) {
            EXPECT_TRUE(WritePng(*screen, stored));
        }
        if (screen->RGBData == ReadImage(stored).RGBData)
            return;
        const std::string changed = "changed_" + name + ".png";
        EXPECT_TRUE(WritePng(*screen, changed));
        ADD_FAILURE() << "Compare " << GalleryFolder << "/" << changed;
    }

    static Bytes Draw(const GalleryPage& page)
    {
        ShowPage(page);
        GUIRedrawWindows();
        return CurGfxDevice->ScreenCapture()->RGBData;
    }
};

TEST_F(PagesTest, LookAsStored)
{
    OpenGallery(640, 400);
    for (const GalleryPage& page : GalleryPages) {
        if (!page.IsStored)
            continue;
        Draw(page);
        ExpectPicture(page.Name);
    }
}

const GalleryPage& FindPage(std::string_view name)
{
    return *std::ranges::find(GalleryPages, name, &GalleryPage::Name);
}

TEST_F(PagesTest, BalloonsFindTheirPlace)
{
    OpenGallery(640, 400);
    Draw(FindPage("balloons"));
    for (const GUIObject* panel : GUIObjList[0]->Children()) {
        KillBalloonHelp();
        GUIDoMouseMove(panel->X + 30, panel->Y + 20, 0);
        for (int tick = 0; tick < 3; ++tick) {
            EXPECT_FALSE(BalloonHelpObject);
            GUITick();
        }
        EXPECT_EQ(BalloonHelpObject, panel);
        DrawBalloonHelp();
    }
    ExpectPicture("balloons_shown");
}

// What a person does: drags the lower note over the other one, types on it, waits for its caret,
// and throws the other one away. What is repainted on the way comes to the same as everything.
TEST_F(PagesTest, NotesFollowTheMouseAndTheKeyboard)
{
    using namespace platform;
    OpenGallery(640, 400);
    Draw(FindPage("panels"));
    SetupGUIObjEventHandler();
    const auto Happen = [](std::initializer_list<Event> events) {
        for (const Event& event : events) {
            PostEvent(event);
            GUIDoEvents(true);
            GUIRedrawWindows();
        }
    };
    Happen({
        MousePressed{400, 300, MouseButton::Left, false, 0},
        MouseMoved{390, 200, 0},
        MouseMoved{240, 180, 0},
        MouseReleased{240, 180, MouseButton::Left, 0},
        TextTyped{' '},
        TextTyped{'{'},
        TextTyped{'2'},
        TextTyped{'}'},
        KeyPressed{0x0E, 0},
        TextTyped{'\b'},
        TextTyped{'}'},
        MousePressed{45, 60, MouseButton::Right, false, 0},
        MouseReleased{45, 60, MouseButton::Right, 0},
    });
    ExpectPicture("notes_moved");
    const Bytes shown = CurGfxDevice->ScreenCapture()->RGBData;
    Need_Redraw = true;
    GUIRedrawWindows();
    EXPECT_TRUE(CurGfxDevice->ScreenCapture()->RGBData == shown);
}

TEST_F(PagesTest, LookTheSameInEachFormat)
{
    for (const GalleryPage& page : GalleryPages) {
        if (!page.IsStored)
            continue;
        OpenGallery(640, 400);
        const Bytes expected = Draw(page);
        for (const char* format : {"565", "555"}) {
            OpenGallery(640, 400, format);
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
    OpenGallery(1280, 800);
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
        OpenGallery(1280, 800);
        CurGfxDevice->SetTextureCacheAttributes(cache_size);
        EXPECT_TRUE(Draw({"", DrawContactSheet}) == loose) << cache_size;
    }
    PNGPig.clear();
}

} // namespace
