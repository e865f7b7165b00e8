#include "device_fixture.h"
#include "gfx/texture_control.h"

#include <climits>
#include <cmath>
#include <functional>

namespace {

TEST(PixelsTest, KnownAnswers)
{
    constexpr Format565 in_565;
    constexpr Format555 in_555;
    constexpr Format888 in_888;
    const struct {
        const char* what;
        uint32_t got, expected;
    } cases[] = {
        {"colour, 565", in_565.Pack(255, 128, 7), 0xFC00},
        {"colour, 555", in_555.Pack(255, 128, 8), 0x7E01},
        {"channels wrap", in_565.Pack(uint8_t(256), 0, 0), 0},
        {"half, 565", in_565.Half(0xFFFF), 0x7BEF},
        {"half, 555", in_555.Half(0x7FFF), 0x3DEF},
        {"half, 888", in_888.Half(0xFFFFFFFF), 0x7F7F7F},
        {"three quarters, 565", in_565.ThreeQuarters(0xFFFF), 0xB5D6},
        {"three quarters, 888", in_888.ThreeQuarters(0xFF0410FF), 0x030CBE},
        {"lighten, 565", in_565.Lighten(0xFFE0), 0xFFE4},
        {"lighten, 555", in_555.Lighten(0x0400), 0x1484},
        {"lighten, 888", in_888.Lighten(0xF81000), 0xFF2010},
        {"add, 565", in_565.Add(0xF800, 0x0821), 0xF821},
        {"75/25, 888", in_888.Blend7525(0, 0xFFFFFF), 0xBEBEBE},
        {"75/25, 565", in_565.Blend7525(0xFFFF, 0), 0x39E7},
        {"barely there", in_565.Blend4444(0x1234, 0x1FFF), 0x1234},
        {"alpha 2 of black", in_565.Blend4444(0xFFFF, 0x2000), 0xBE17},
        {"alpha 6 of white", in_565.Blend4444(0, 0x6FFF), 0x38E3},
        {"solid, 565", in_565.Blend4444(0, 0xFFFF), 0xF79E},
        {"solid, 555", in_555.Blend4444(0, 0xFFFF), 0x7BDE},
        {"4 bits of alpha, 888", in_888.Blend4444(0xFF0000, 0x500F), 0xAA0050},
        {"8 bits of alpha, 888", in_888.Blend(0xFF0000, 0x800000FF), 0x7F0080},
    };
    for (const auto& [what, got, expected] : cases)
        EXPECT_EQ(got, expected) << what << std::hex << " " << got;
}

struct DrawingTest : DeviceTest {
    // Draws on a black page and gives it back.
    static std::string Drawn(const std::function<void()>& draw)
    {
        CurGfxDevice->ClearScreen(0, 0, 0);
        draw();
        return Page();
    }
};

TEST_F(DrawingTest, FillsAndMasksStayInTheClipRectangle)
{
    OpenDevice(6, 4);
    const uint8_t mask[] = {1, 0, 1, 0, 1, 0, 1, 0, 1}; // 3 x 3
    CurGfxDevice->SetClippingRegion(1, 1, 4, 2);
    EXPECT_EQ(
        Drawn([] { CurGfxDevice->ClearRegion(255, 0, 0, -5, 2, 99, 2); }),
        "......\n......\n.RRRR.\n......\n");
    EXPECT_EQ(
        Drawn([] { CurGfxDevice->ClearRegion(255, 0, 0, 3, 0, 2, 9); }),
        "......\n......\n......\n......\n");
    EXPECT_EQ(
        Drawn([&] { CurGfxDevice->BlitColor(0, 255, 0, 0, 0, 3, 3, 3, mask); }),
        "......\n.G....\n..G...\n......\n");
    EXPECT_EQ(
        Drawn([&] { CurGfxDevice->BlitColor(0, 255, 0, 3, 1, 2, 2, -3, mask + 6); }),
        "......\n...G..\n....G.\n......\n");
    EXPECT_EQ(
        Drawn([&] {
            CurGfxDevice->ClearScreen(255, 255, 255);
            CurGfxDevice->BlitDarken(2, 1, 3, 3, 3, mask, false);
        }),
        "......\n.W.W..\n.WW.W.\n......\n");
}

// All that draws, over the edges of whatever it can.
void DrawEverything(TextureMap* picture)
{
    GfxDevice& device = *CurGfxDevice;
    const uint8_t mask[400] = {1, 2, 3};
    for (const int at : {-15, -3, 2, 7, 30}) {
        device.ClearRegion(255, 0, 0, at, at, at + 20, at + 20);
        device.DarkenRect(at, at, 20, 20);
        device.DarkenRect25Percent(at, at, 20, 20);
        device.LightenRect(at, at, 20, 20);
        device.BlitColor(0, 0, 255, at, at, 20, 20, 20, mask);
        device.BlitDarken(at, at, 20, 20, 20, mask, true);
        device.CopyTMap(at, at, picture);
        device.TmapBlit(at, at + 16, at, at + 18, picture);
        device.DarkenRectWithTransparency(at, at + 16, at, at + 18, picture);
        device.CopyTMapRot90(at, at, 20, 20, picture, true);
        device.CopyTMapRot90Trans7525(at, at, 20, 20, picture);
        device.CopyTMapTrans7525(at, at, 20, 20, picture);
        const float x = float(at), u = float(at) * 1000;
        const VertexT corners[] = {
            {x, x - 5000, 1, 0, 0},
            {x + 20, x, 1, u, u},
            {x, x + 5000, 1, 0, u},
            {x - 20, x, 1, u, 0}};
        device.SetTextureMode(picture, 0x80, nullptr);
        device.TmapLEPoly(corners, 4);
    }
}

TEST_F(DrawingTest, NothingIsDrawnOutsideThePageWhateverTheClipRectangleSays)
{
    WritePicture("a.tga", {"RG_B", "WW_W", "GB_R"});
    for (const char* format : {"565", "555", "32"}) {
        OpenDevice(8, 8, format);
        CurGfxDevice->SetClippingRegion(-1000, -1000, 1000, 1000);
        TextureMap* picture = CurGfxDevice->LoadTexture("a.tga");
        DrawEverything(picture);

        // Places at the ends of the numbers
        const std::string near = Page();
        for (const int far : {INT_MIN, INT_MIN + 10, INT_MAX - 1, INT_MAX}) {
            CurGfxDevice->CopyTMap(far, 2, picture);
            CurGfxDevice->CopyTMap(2, far, picture);
            CurGfxDevice->DarkenRect(far, 2, 20, 20);
        }
        EXPECT_EQ(Page(), near) << format;
        CurGfxDevice->TmapBlit(INT_MIN, INT_MAX, INT_MIN, INT_MAX, picture);
        CurGfxDevice->ClearRegion(255, 0, 0, INT_MIN, INT_MIN, INT_MAX, INT_MAX);
        EXPECT_EQ(std::ranges::count(Page(), 'R'), 64) << format;

        // A texture that lies partly below and beside the page
        TextureMap* canvas = CurGfxDevice->AllocateTexture(5, 7);
        const std::string before = Page();
        CurGfxDevice->RenderToTexture(canvas, 6, 4);
        DrawEverything(picture);
        CurGfxDevice->ClearScreen(0, 0, 0);
        CurGfxDevice->ClearRegion(0, 255, 0, 10, 10, 10, 10);
        CurGfxDevice->RenderToTexture(nullptr, 0, 0);
        EXPECT_EQ(Page(), before) << format;
        CurGfxDevice->CopyTMap(0, 0, canvas);
        EXPECT_EQ(Page()[6 * 9 + 4], 'G') << format;

        // It begins black each time.
        CurGfxDevice->RenderToTexture(canvas, 0, 0);
        CurGfxDevice->RenderToTexture(nullptr, 0, 0);
        CurGfxDevice->CopyTMap(0, 0, canvas);
        EXPECT_EQ(Page()[6 * 9 + 4], '.') << format;
    }
}

TEST_F(DrawingTest, StretchedPictures)
{
    OpenDevice(8, 2);
    WritePicture("plain.tga", {"RGBW"});
    WritePicture("keyed.tga", {"R_BW"});
    const struct {
        const char *name, *format;
        int x1, x2;
        const char* row;
    } cases[] = {
        {"plain.tga", "32", 0, 3, "RGBW...."},  {"plain.tga", "32", 0, 7, "RRGGBBWW"},
        {"plain.tga", "32", 1, 2, ".RW....."},  {"plain.tga", "32", 3, 3, "........"},
        {"plain.tga", "32", 5, 2, "........"},  {"plain.tga", "32", -4, 3, "BBWW...."},
        {"keyed.tga", "32", 0, 7, "RR..BBWW"},  {"keyed.tga", "565", 0, 7, "RR..BBWW"},
        {"keyed.tga", "565", 0, 1, "RW......"}, {"keyed.tga", "555", 4, 11, "....RR.."},
    };
    for (const auto& [name, format, x1, x2, row] : cases) {
        OpenDevice(8, 2, format);
        TextureMap* picture = CurGfxDevice->LoadTexture(name);
        const std::string page = Drawn([&] { CurGfxDevice->TmapBlit(x1, x2, 0, 1, picture); });
        EXPECT_EQ(page.substr(0, 8), row) << name << " " << format << " " << x1 << " " << x2;
    }
}

TEST_F(DrawingTest, TurnedPictures)
{
    OpenDevice(4, 4);
    WritePicture("a.tga", {"RRR", "GBW"});
    TextureMap* a = CurGfxDevice->LoadTexture("a.tga");
    EXPECT_EQ(
        Drawn([&] { CurGfxDevice->CopyTMapRot90(1, 0, 2, 3, a, false); }),
        ".GR.\n.BR.\n.WR.\n....\n");
    EXPECT_EQ(
        Drawn([&] { CurGfxDevice->CopyTMapRot90(1, 0, 2, 3, a, true); }),
        ".RW.\n.RB.\n.RG.\n....\n");
    EXPECT_EQ(
        Drawn([&] { CurGfxDevice->CopyTMapRot90(-1, -1, 2, 3, a, true); }),
        "B...\nG...\n....\n....\n");
    EXPECT_EQ(
        Drawn([&] { CurGfxDevice->CopyTMapRot90(0, 0, 4, 4, a, false); }), // more than it has
        "GR..\nBR..\nWR..\n....\n");
}

TEST_F(DrawingTest, AdditiveTexturesOnlyBrighten)
{
    folder.Write("txtr.ctl", "TEXTURE GLOW\nADDMODE\n");
    ReadTextureControlFile("txtr.ctl");
    WritePicture("glow.tga", {"RG.P"}); // the last has the key colour
    for (const char* format : {"565", "555"}) {
        OpenDevice(8, 1, format);
        TextureMap* glow = CurGfxDevice->LoadTexture("glow.tga");
        EXPECT_EQ(
            Drawn([&] {
                CurGfxDevice->ClearRegion(0, 0, 255, 0, 0, 7, 0);
                CurGfxDevice->CopyTMap(0, 0, glow);
            }),
            "PCBBBBBB\n")
            << format;
    }
}

TEST_F(DrawingTest, Polygons)
{
    WritePicture("white.tga", {"WW", "WW"});
    const VertexT square[] = {{1, 1, 1, 0, 0}, {4, 1, 1, 0, 0}, {4, 3, 1, 0, 0}, {1, 3, 1, 0, 0}};
    const VertexT flat[] = {{1, 1, 1, 0, 0}, {4, 1.5, 1, 0, 0}, {6, 1.9f, 1, 0, 0}};
    std::vector<VertexT> round; // more corners than anyone would draw
    for (int i = 0; i < 1000; ++i)
        round.push_back({i < 500 ? 0.f : 7.f, i < 500 ? 7 - i / 72.f : (i - 500) / 72.f, 1, 0, 0});
    for (const char* format : {"565", "555", "32"}) {
        OpenDevice(8, 5, format);
        TextureMap* white = CurGfxDevice->LoadTexture("white.tga");
        const auto draw = [&](std::span<const VertexT> corners, bool tinted) {
            return Drawn([&] {
                CurGfxDevice->SetTextureMode(white, 0x80, nullptr);
                if (tinted)
                    CurGfxDevice->SetConstColorVal(0, 128, 255);
                CurGfxDevice->TmapLEPoly(corners.data(), int(corners.size()));
            });
        };
        EXPECT_EQ(draw(square, false), "........\n.WWWW...\n.WWWW...\n.WWWW...\n........\n");
        EXPECT_EQ(draw(square, true), "........\n.CCCC...\n.CCCC...\n.CCCC...\n........\n")
            << format;
        GfxDevice::NPolys = 0;
        EXPECT_EQ(
            draw(flat, false), std::string("........\n........\n........\n........\n........\n"));
        for (const float far : {3e9f, -3e9f, NAN, INFINITY}) {
            draw({{{1, 1, 1, 0, 0}, {far, 1, 1, 0, 0}, {4, 3, 1, 0, 0}}}, false);
            draw({{{1, 1, 1, 0, 0}, {4, far, 1, 0, 0}, {4, 3, 1, 0, 0}}}, false);
        }
        EXPECT_EQ(GfxDevice::NPolys, 0);
        EXPECT_EQ(draw(round, false), "WWWWWWWW\nWWWWWWWW\nWWWWWWWW\nWWWWWWWW\nWWWWWWWW\n");
    }
}

TEST_F(DrawingTest, APolygonShowsItsTexture)
{
    WritePicture("a.tga", {"RGBW", "GB_R", "BWRG", "W_GB"});
    for (const char* format : {"565", "32"}) {
        OpenDevice(8, 5, format);
        TextureMap* a = CurGfxDevice->LoadTexture("a.tga");
        float u, v;
        a->GetTextureMapScales(u, v);
        // The texture and a quarter. Steps in whole numbers fall a little short of its end.
        const float right = u * 5 / 4, bottom = v * 3 / 4;
        const VertexT corners[] = {
            {1, 0, 1, 0, 0}, {6, 0, 1, right, 0}, {6, 3, 1, right, bottom}, {1, 3, 1, 0, bottom}};
        EXPECT_EQ(
            Drawn([&] {
                CurGfxDevice->SetTextureMode(a, 0x80, nullptr);
                CurGfxDevice->TmapLEPoly(corners, 4);
            }),
            ".RGBWRG.\n.GB.RGG.\n.BWRGBW.\n.W.GBW..\n........\n")
            << format;
    }
}

TEST_F(DrawingTest, ANewPageIsBlackAndOpenToDrawing)
{
    OpenDevice(9, 4, "565"); // 12 pixels fill the rows up
    EXPECT_EQ(GfxDevice::Width, 12);
    EXPECT_EQ(platform::GetWindowPlace().Width, 12);
    CurGfxDevice->ClearScreen(255, 0, 0);
    CurGfxDevice->SetClippingRegion(1, 1, 1, 1);

    CurGfxDevice->ResizeToWidthHeight(5, 2);
    EXPECT_EQ(GfxDevice::Width, 5);
    EXPECT_EQ(Page(), ".....\n.....\n");
    CurGfxDevice->ClearRegion(0, 255, 0, 0, 0, 99, 0);
    EXPECT_EQ(Page(), "GGGGG\n.....\n");

    platform::SetWindowSize({7, 3});
    CurGfxDevice->ResizeToClientWindow();
    EXPECT_EQ(Page(), ".......\n.......\n.......\n");
    EXPECT_EQ(platform::GetWindowPlace().Width, 7); // the player's choice stays
}

TEST_F(DrawingTest, ADeviceWithoutAPageAcceptsEverything)
{
    WritePicture("a.tga", {"RG"});
    DeviceMakers[DisplayDevice::Null] = [](int, int) { return std::make_unique<GfxDevice>(); };
    InitDisplay(DisplayDevice::Null, 1, 1);
    GfxDevice::NPolys = GfxDevice::NScreenClears = 0;
    DrawEverything(CurGfxDevice->LoadTexture("a.tga"));
    CurGfxDevice->TmapZbufLEPolyNoDitherTintUnrotated(nullptr);
    CurGfxDevice->ClearScreen(1, 2, 3);
    CurGfxDevice->PrintF(0, 0, "%1000d", 1);
    EXPECT_EQ(GfxDevice::NPolys, 5 + 2);
    EXPECT_EQ(GfxDevice::NScreenClears, 1);
    EXPECT_EQ(CurGfxDevice->AllocateTexture(1, 1), nullptr);
    EXPECT_EQ(CurGfxDevice->ScreenCapture(), nullptr);

    EXPECT_EXIT(
        InitDisplay(DisplayDevice(2), 1, 1), testing::ExitedWithCode(1),
        "Unsupported device 2 for given constructor!");
}

} // namespace
