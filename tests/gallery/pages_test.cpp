#include "base/files.h"
#include "build_folders.h"
#include "card_views/card_pictures.h"
#include "cards/card_database.h"
#include "device_fixture.h"
#include "gallery/card_pages.h"
#include "gallery/contact_sheet.h"
#include "gallery/pages.h"
#include "gallery/png_file.h"
#include "gui/animation.h"
#include "gui/balloon_help.h"
#include "gui/event_routing.h"
#include "gui/file_requestor.h"
#include "gui/fonts.h"
#include "gui/redraw.h"
#include "gui/toolkit_messages.h"
#include "gui/toolkit_textures.h"
#include "platform/os_clock.h"
#include "platform/os_events.h"
#include "practice/pack/packer.h"
#include "stored_pictures.h"

#include <algorithm>
#include <cstdlib>

namespace {

struct PagesTest : DeviceTest {
    PagesTest() { std::filesystem::current_path(WorldFolder); }
    ~PagesTest() override { KillAllGUIObjects(); }

    void OpenGallery(int width, int height, const std::string& format = "32")
    {
        OpenDevice(width, height, format);
        InitFonts();
        LoadToolkitTextures();
    }

    static void ExpectPicture(const std::string& name) { ExpectStoredPicture("gallery", name); }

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

// All cards show the same stand-in here, so that their own pictures may be drawn anew.
struct CardPagesTest : PagesTest {
    void OpenCardGallery(const std::string& format)
    {
        OpenGallery(640, 400, format);
        PrepareCards();
        TrueColorBitmap stand_in(4, 3);
        for (size_t i = 0; i < stand_in.RGBData.size(); ++i)
            stand_in.RGBData[i] = uint8_t(50 + i * 3 + i % 3 * 20);
        for (const auto& card : CardData) {
            const std::string name = CardPictureName(*card, GetAttrValue(ATTR_CARD_ID, 0, *card));
            ASSERT_TRUE(WritePng(
                stand_in, folder.Path(WithExtension(std::string(BaseName(name)), ".png"))));
        }
        CurGfxDevice->SetSkinPathName(folder.Path());
    }
};

TEST_F(CardPagesTest, LookAsStored)
{
    OpenCardGallery("32");
    for (const GalleryPage& page : CardPages) {
        if (!page.IsStored)
            continue;
        ShowWholePage(page);
        ExpectPicture(page.Name);
    }
}

TEST_F(CardPagesTest, StatesLookAsStoredInSixteenBits)
{
    OpenCardGallery("565");
    ShowWholePage(*std::ranges::find(CardPages, &FillWithCardStates, &GalleryPage::Fill));
    ExpectPicture("card_states_565");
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

TEST_F(PagesTest, ButtonsGiveWayToThePointer)
{
    OpenGallery(640, 400);
    Draw(FindPage("buttons"));
    for (GUIObject* button : GUIObjList[0]->Children()[0]->Children()) {
        GUIDoMouseButtonEvent(
            button->AbsoluteX() + 5, button->AbsoluteY() + 5, ButtonEventType::LeftPress, 0);
        GUIRedrawWindows();
        MouseOwner = nullptr; // so that the picture shows them all pressed
    }
    ExpectPicture("buttons_pressed");
}

// A person at the gallery. After each event, what was repainted comes to the same as everything.
struct PersonTest : PagesTest {
    // No tick comes but those that a test sends.
    PersonTest() { platform::StopClocks(); }
    ~PersonTest() override { platform::FollowSystemClocks(); }

    void Open(std::string_view page)
    {
        OpenGallery(640, 400);
        Draw(FindPage(page));
        SetupGUIObjEventHandler();
    }

    static void Happen(std::initializer_list<platform::Event> events)
    {
        int count = 0;
        for (const platform::Event& event : events) {
            platform::PostEvent(event);
            GUIDoEvents(true);
            GUIRedrawWindows();
            const Bytes shown = CurGfxDevice->ScreenCapture()->RGBData;
            Need_Redraw = true;
            GUIRedrawWindows();
            EXPECT_TRUE(CurGfxDevice->ScreenCapture()->RGBData == shown) << "event " << count;
            ++count;
        }
    }
    static platform::Event Press(int x, int y)
    {
        return platform::MousePressed{x, y, platform::MouseButton::Left, false, 0};
    }
    static platform::Event Move(int x, int y) { return platform::MouseMoved{x, y, 0}; }
    static platform::Event Release(int x, int y)
    {
        return platform::MouseReleased{x, y, platform::MouseButton::Left, 0};
    }
};

// Drags the lower note over the other one, types on it, and throws the other one away.
TEST_F(PersonTest, MovesNotesAndTypesOnThem)
{
    using namespace platform;
    Open("panels");
    Happen({
        Press(400, 300),
        Move(390, 200),
        Move(240, 180),
        Release(240, 180),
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
}

// Turns to another tab, makes the window smaller until there are arrows, moves the other window
// over it, and puts both away and takes one back.
TEST_F(PersonTest, MovesResizesAndMinimisesWindows)
{
    Open("desktop");
    const int minimise_x = 570 - 35, minimise_y = 120;
    Happen({
        Press(150, 65),
        Release(150, 65),
        Press(60, 120),
        Move(61, 120),
        Release(61, 120),
        Press(408, 278),
        Move(350, 330),
        Release(350, 330),
        Press(450, 120),
        Move(350, 200),
        Move(450, 120),
        Release(450, 120),
        Press(minimise_x, minimise_y),
        Release(minimise_x, minimise_y),
        Press(310, 40),
        Release(310, 40),
        platform::Timer{platform::TimerId::Tick},
        Press(340, 393),
        Release(340, 393),
    });
    ExpectPicture("windows_moved");
}

// Declines a challenge with an excuse, closes the notice behind it, and answers a letter.
TEST_F(PersonTest, AnswersDialogBoxes)
{
    Open("dialogs");
    Happen({
        Press(500, 150), // nothing else before the challenge
        Release(500, 150),
        platform::TextTyped{'N'},
        platform::TextTyped{'o'},
        platform::TextTyped{'\r'},
        Press(460, 150),
        Release(460, 150),
        Press(400, 325),
        Release(400, 325),
        platform::TextTyped{'Y'},
    });
    ExpectPicture("dialogs_answered");
}

// Points along a menu, chooses from it, and scrolls the one of a box in the corner.
TEST_F(PersonTest, ChoosesFromMenus)
{
    Open("menus");
    Happen({
        platform::MousePressed{200, 100, platform::MouseButton::Right, false, 0},
        platform::MouseReleased{200, 100, platform::MouseButton::Right, 0},
        Move(250, 115),
        Move(250, 170),
    });
    ExpectPicture("menu_open");
    Happen({
        Press(250, 115),
        Release(250, 115),
        Press(610, 380),
        Release(610, 380),
        Move(520, 388),
        platform::Timer{platform::TimerId::Tick},
        Move(520, 300),
    });
    ExpectPicture("menu_scrolled");
}

// Reads further up in a chat, follows a link there and selects a line.
TEST_F(PersonTest, ReadsAChat)
{
    Open("chat");
    Happen({
        Press(447, 326),
        Move(447, 300),
        Move(447, 200),
        Release(447, 200),
        Press(250, 92),
        Release(250, 92),
        Press(60, 180),
        Move(61, 181),
        Release(61, 181),
    });
    ExpectPicture("chat_read");
}

// Sorts a table twice by the same title, makes a column wider, checks a line's box, selects another
// line, and finds it again when all lines are new.
TEST_F(PersonTest, SortsATableAndKeepsItsView)
{
    Open("table");
    Happen({
        Press(150, 60),
        Release(150, 60),
        Press(150, 60),
        Release(150, 60),
        Press(284, 150),
        Move(300, 150),
        Move(330, 150),
        Release(330, 150),
        Press(55, 108),
        Release(55, 108),
        Press(546, 200),
        Press(150, 140),
        Release(150, 140),
        Press(230, 328),
        Release(230, 328),
        Press(366, 328),
        Release(366, 328),
    });
    ExpectPicture("table_sorted");
}

std::vector<GUIObject*> AllObjects()
{
    std::vector<GUIObject*> all = {GUIObjList[0]};
    for (size_t i = 0; i < all.size(); ++i)
        all.insert(all.end(), all[i]->Children().begin(), all[i]->Children().end());
    return all;
}

// A player holds something down, one thing after the other, when it or what it is in goes.
TEST_F(PagesTest, WhatIsHeldMayGo)
{
    OpenGallery(640, 400);
    const std::pair<const char*, void (*)()> ends[] = {
        {"it is destroyed", [] { Destroy(MouseOwner); }},
        {"its window is destroyed", [] { Destroy(MouseOwner->Parent); }},
        {"all is destroyed", [] { KillAllGUIObjects(); }},
        {"its window is hidden", [] { MouseOwner->Parent->Disable(); }},
        {"its window is minimised",
         [] {
             for (GUIObject* object = MouseOwner; object; object = object->Parent)
                 Send(object, {.Code = MessageMinimiseWindow});
         }},
    };
    int held = 0;
    for (const GalleryPage& page : GalleryPages) {
        for (const auto& [end, happen] : ends) {
            ShowPage(page);
            const size_t count = AllObjects().size();
            for (size_t i = 0; i < count; ++i) {
                ShowPage(page);
                const GUIObject* const object = AllObjects()[i];
                const int x = object->AbsoluteX() + object->Width / 2;
                const int y = object->AbsoluteY() + object->Height / 2;
                GUIDoMouseButtonEvent(x, y, ButtonEventType::LeftPress, 0);
                if (!MouseOwner)
                    continue;
                ++held;
                GUIDoMouseMove(x + 5, y + 5, 0);
                happen();
                GUITick();
                GUIDoMouseMove(x + 10, y - 10, 0);
                PresetFileAnswer = ""; // nobody is there to choose one
                GUIDoMouseButtonEvent(x, y, ButtonEventType::LeftRelease, 0);
                EXPECT_FALSE(MouseOwner) << page.Name << " " << i << ": " << end;
                GUIRedrawWindows();
            }
        }
    }
    EXPECT_GT(held, 100);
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
            // Four steps of 5 bits: a corner that is lightened twice.
            EXPECT_LE(farthest, 33) << page.Name << " " << format;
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
