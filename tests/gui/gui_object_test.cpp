#include "gui/gui_object.h"
#include "gui/region.h"
#include "gui/toolkit_fixture.h"

namespace {

struct GUIObjectTest : ToolkitTest {};

TEST_F(GUIObjectTest, StaysWithinItsParentsBorders)
{
    Root->LeftBorder = 10;
    Root->BottomBorder = 20;
    const struct {
        int x, y, w, h, expected_x, expected_y;
    } cases[] = {
        {0, 0, 50, 50, 10, 0},
        {190, 140, 50, 50, 150, 80},
        {0, 0, 300, 50, -100, 0}, // too wide: its right edge stays inside
    };
    for (const auto& [x, y, w, h, expected_x, expected_y] : cases) {
        auto* const child = new GUIObject(x, y, w, h);
        Root->AddChild(child);
        child->ClampToBorders();
        EXPECT_EQ(child->X, expected_x);
        EXPECT_EQ(child->Y, expected_y);
    }
}

TEST_F(GUIObjectTest, GrowsAroundItsChildren)
{
    auto* const box = new GUIObject(20, 20, 50, 50);
    auto* const left = new GUIObject(-10, 5, 20, 20);
    auto* const wide = new GUIObject(0, 0, 100, 20);
    auto* const ignored = new GUIObject(0, 0, 500, 500);
    ignored->Flags = FlagNotFitted;
    Root->AddChild(box);
    for (GUIObject* child : {left, wide, ignored})
        box->AddChild(child);
    box->LeftBorder = box->RightBorder = 4;
    wide->ShadowDepth = 3;
    box->ResizeToFitOurChildren();
    EXPECT_EQ(left->X, 4);
    EXPECT_EQ(wide->X, 14);
    EXPECT_EQ(box->Width, 14 + 100 + 3 + 4);
    EXPECT_EQ(box->Height, 50);
}

TEST_F(GUIObjectTest, PlacesOnTheScreenFollowTheScrolling)
{
    auto* const list = new GUIObject(10, 10, 100, 100);
    auto* const row = new GUIObject(0, 50, 100, 10);
    auto* const header = new GUIObject(0, 0, 100, 10);
    Root->AddChild(list);
    list->AddChild(row);
    list->AddChild(header);
    header->Flags = FlagFixed;
    list->ScrollY = 30;
    EXPECT_EQ(row->AbsoluteY(), 30);
    EXPECT_EQ(header->AbsoluteY(), 10);
    EXPECT_EQ(GUIObjectUnderCursor(20, 35, Root, nullptr), row);
    EXPECT_EQ(GUIObjectUnderCursor(20, 15, Root, nullptr), header);
}

// The areas that were repainted, found by painting each pass in white over black.
struct RedrawTest : ToolkitTest {
    struct Painter : GUIObject {
        using GUIObject::GUIObject;
        int Passes = 0;
        void Draw(int, int) override
        {
            ++Passes;
            CurGfxDevice->ClearScreen(255, 255, 255);
        }
    };

    RedrawTest()
    {
        Need_Redraw = false;
        Root->AddChild(Paint);
    }

    // The number of areas and of all their pixels together.
    std::pair<int, int> Redraw()
    {
        CurGfxDevice->ClearScreen(0, 0, 0);
        Paint->Passes = 0;
        GUIRedrawWindows();
        int pixels = 0;
        const auto screen = CurGfxDevice->ScreenCapture();
        for (const uint8_t channel : screen->RGBData)
            pixels += channel ? 1 : 0;
        return {Paint->Passes, pixels / 3};
    }

    Painter* const Paint = new Painter(0, 0, 1, 1);
};

TEST_F(RedrawTest, NearbyAreasAreRepaintedTogether)
{
    using Rectangles = std::vector<ScreenRectangle>;
    const struct {
        const char* name;
        Rectangles asked;
        int areas, pixels;
    } cases[] = {
        {"nothing", {{10, 10, 5, 20}}, 0, 0},
        {"one", {{10, 10, 19, 19}}, 1, 100},
        {"cut at the edge", {{195, 10, 300, 19}}, 1, 50},
        {"beyond the edge", {{300, 10, 310, 19}}, 1, 10},
        {"close", {{0, 0, 9, 9}, {14, 0, 23, 9}}, 1, 240},
        {"cheap to merge", {{0, 0, 9, 9}, {25, 0, 34, 9}}, 1, 350},
        {"apart", {{0, 0, 9, 9}, {30, 0, 39, 9}}, 2, 200},
        {"the sixth joins the nearest",
         {{0, 0, 0, 0},
          {50, 0, 50, 0},
          {100, 0, 100, 0},
          {150, 0, 150, 0},
          {0, 100, 0, 100},
          {0, 110, 0, 110}},
         5,
         4 + 11},
    };
    for (const auto& [name, asked, areas, pixels] : cases) {
        for (const auto& [x1, y1, x2, y2] : asked)
            RedrawRegionAbs(x1, y1, x2, y2);
        EXPECT_EQ(Redraw(), std::pair(areas, pixels)) << name;
    }
}

TEST_F(RedrawTest, WhatIsHiddenAsksForNothing)
{
    auto* const panel = new GUIObject(10, 10, 50, 50);
    auto* const child = new GUIObject(5, 5, 10, 10);
    Root->AddChild(panel);
    panel->AddChild(child);
    child->RedrawRegion();
    EXPECT_EQ(Redraw(), std::pair(1, 100));
    panel->Disable();
    child->RedrawRegion();
    EXPECT_EQ(Redraw(), std::pair(0, 0));
}

TEST(RegionTest, WhatIsTakenAwayIsGoneAndNothingElse)
{
    const ScreenRectangle whole = {10, 10, 19, 19};
    for (const ScreenRectangle& taken :
         {ScreenRectangle{12, 13, 15, 14},
          {0, 0, 12, 12},
          {0, 12, 30, 13},
          {0, 0, 30, 30},
          {20, 10, 30, 19},
          {15, 0, 15, 30}}) {
        RegionRectangleList region(whole);
        region.SubtractRectangle(taken);
        for (int x = 8; x < 22; ++x)
            for (int y = 8; y < 22; ++y) {
                const auto Covers = [&](const ScreenRectangle& r) {
                    return x >= r.x1 && x <= r.x2 && y >= r.y1 && y <= r.y2;
                };
                const auto times = std::ranges::count_if(region.Rectangles(), Covers);
                EXPECT_EQ(times, Covers(whole) && !Covers(taken));
            }
    }
}

} // namespace
