#include "gui/buttons.h"
#include "gui/tab_list.h"
#include "gui/toolkit_fixture.h"

namespace {

// Tabs of 80 pixels, and arrows of 16.
struct TabListTest : ToolkitTest {
    GUIObject* const Window = AddTo(Root, new GUIObject(0, 0, 200, 150));
    TabList* const Tabs =
        AddTo(Window, new TabList(0, 0, 190, 0, CurGfxDevice->AllocateTexture(80, 20)));
    std::vector<GUIRef<GUIObject>> Pages;

    template <class T>
    static T* AddTo(GUIObject* parent, T* child)
    {
        parent->AddChild(child);
        return child;
    }

    void AddPage()
    {
        GUIObject* const page = AddTo(Window, new GUIObject(0, 20, 200, 100));
        if (!Pages.empty())
            page->Disable();
        Tabs->AddSubWindow(page);
        Pages.push_back(page);
    }

    // Those that are shown, by their numbers.
    std::vector<int> Shown() const
    {
        std::vector<int> shown;
        for (size_t i = 0; i < Pages.size(); ++i)
            if (Pages[i] && !Pages[i]->IsHidden())
                shown.push_back(int(i));
        return shown;
    }

    std::vector<int> Press(int x)
    {
        GUIDoMouseButtonEvent(x, 10, ButtonEventType::LeftPress, 0);
        GUIDoMouseButtonEvent(x, 10, ButtonEventType::LeftRelease, 0);
        return Shown();
    }
};

using Numbers = std::vector<int>;

TEST_F(TabListTest, APressShowsItsPageInsteadOfTheOther)
{
    AddPage();
    AddPage();
    EXPECT_EQ(Shown(), Numbers{0});
    EXPECT_EQ(Press(100), Numbers{1});
    EXPECT_EQ(Press(100), Numbers{1});
    EXPECT_EQ(Press(79), Numbers{0});
    EXPECT_EQ(Press(80), Numbers{1});
    EXPECT_EQ(Press(170), Numbers{1}) << "right of the tabs";

    Tabs->SelectItem(Window);
    EXPECT_EQ(Shown(), Numbers{1}) << "has no tab";
    GUIObject* const first = AddTo(Window, new GUIObject(0, 20, 200, 100));
    first->Disable();
    Tabs->AddSubWindowToHead(first);
    EXPECT_EQ(Press(100), Numbers{0});
}

TEST_F(TabListTest, ArrowsScrollTabsThatDoNotFit)
{
    AddPage();
    AddPage();
    EXPECT_TRUE(Tabs->Children().empty());
    AddPage();
    ASSERT_EQ(Tabs->Children().size(), 2);
    const GUIObject *left = Tabs->Children()[0], *right = Tabs->Children()[1];
    EXPECT_EQ(std::pair(left->X, right->X), std::pair(190 - 32, 190 - 16));
    EXPECT_EQ(std::pair(left->Width, left->Height), std::pair(16, 18));

    // All of 240 pixels are to be seen in 158, so a step is 8.
    EXPECT_EQ(Press(155), Numbers{1});
    Press(right->X + 5);
    EXPECT_EQ(Press(155), Numbers{2});
    GUIDoMouseButtonEvent(right->X + 5, 10, ButtonEventType::LeftPress, 0);
    for (int i = 0; i < 20; ++i)
        GUITick();
    GUIDoMouseButtonEvent(right->X + 5, 10, ButtonEventType::LeftRelease, 0);
    EXPECT_EQ(Press(77), Numbers{1}) << "scrolled by 82";
    EXPECT_EQ(Press(78), Numbers{2});

    Destroy(Pages[2]);
    EXPECT_TRUE(Tabs->Children().empty());
    EXPECT_EQ(Press(78), Numbers{0});
}

TEST_F(TabListTest, APageThatGoesLeavesItsTab)
{
    for (int i = 0; i < 4; ++i)
        AddPage();
    Destroy(Pages[1]);
    EXPECT_EQ(Shown(), Numbers{0});
    Destroy(Pages[0]);
    EXPECT_EQ(Shown(), Numbers{2});
    Tabs->RemoveSubWindow(Pages[2]);
    EXPECT_EQ(Shown(), (Numbers{2, 3})) << "no longer the list's";
    EXPECT_EQ(Tabs->SubWindows(), std::vector{Pages[3].Get()});
    Destroy(Tabs);
    EXPECT_FALSE(Pages[3]);
}

// Otherwise they would all be shown once on the way.
TEST_F(TabListTest, PagesThatGoTogetherAreNotShown)
{
    static int shown;
    struct Page : GUIObject {
        using GUIObject::GUIObject;
        void Enable() override { ++shown; }
    };
    shown = 0;
    AddPage();
    GUIObject* const page = AddTo(Window, new Page(0, 20, 200, 100));
    page->Disable();
    Tabs->AddSubWindow(page);
    Pages[0]->BringToFront();
    Destroy(Window);
    EXPECT_EQ(shown, 0);
}

} // namespace
