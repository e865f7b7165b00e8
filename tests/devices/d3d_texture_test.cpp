#include "devices/d3d_fixture.h"
#include "gfx/texture_cache.h"

namespace {

using testing::Contains;
using testing::IsEmpty;
using testing::Not;

struct D3DTextureTest : D3DTest {
    static DirectXTexture* Own(const std::string& name)
    {
        return static_cast<DirectXTexture*>(CurGfxDevice->LoadTexture(name + ".tga"));
    }
    static void Use(TextureMap* texture) { CurGfxDevice->SetTextureMode(texture, Solid, nullptr); }

    // Of the current texture, with the blue palette.
    static int IndexShown()
    {
        CurGfxDevice->TmapZbufLEPoly(Square, 4);
        return ColourAt(8, 8) / 8;
    }

    static void OpenWithRoomFor(size_t textures)
    {
        TheBoard.Profile.VideoMemory = ScreenMemory + textures;
        Open();
        UseBluePalette();
    }
};

TEST_F(D3DTextureTest, TheBoardDecidesFormatAndShape)
{
    using enum MemoryPixelFormat;
    const BoardProfile tight = {.VideoMemory = ScreenMemory + (4 << 20) - 1};
    const BoardProfile only_555 = {.TextureFormats = {SurfaceFormat::Rgb555}};
    BoardProfile many_formats;
    many_formats.TextureFormats.insert(
        many_formats.TextureFormats.begin(), 16, SurfaceFormat::Rgb32);
    struct Case {
        BoardProfile Board;
        MipMapHeader Header;
        SurfaceShape Shape;
        int Index; // 1 for the first level
    };
    const Case cases[] = {
        {{}, {1, 256, 256, 9}, {256, 256, 9, Palette8}, 1},
        {many_formats, {1, 4, 512, 10}, {4, 512, 3, Palette8}, 1},
        {{}, {1, 64, 64, 2}, {64, 64, 2, Palette8}, 1},
        {tight, {1, 256, 256, 9}, {128, 128, 8, Palette8}, 2},
        {tight, {1, 256, 256, 1}, {256, 256, 1, Palette8}, 1},
        {tight, {1, 256, 256, 9, MipMapHeader::Transparent}, {256, 256, 9, Argb4444}, 0},
        {{.TakesSquareTexturesOnly = true}, {1, 1024, 8, 11}, {512, 512, 10, Palette8}, 1},
        {only_555, {1, 8, 8, 4}, {8, 8, 4, Rgb555}, 1}, // it has no .565 file
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(&row - cases);
        TheBoard.Profile = row.Board;
        Open();
        UseBluePalette();
        WriteTexture("one", row.Header, 1);
        EXPECT_EQ(Own("one")->Shape, row.Shape);
        Use(Own("ONE"));
        EXPECT_EQ(IndexShown(), row.Index);
    }
}

TEST_F(D3DTextureTest, ImageFilesAndForcedTexturesHaveHighColour)
{
    Open();
    TrueColorBitmap image(3, 2);
    std::ranges::fill(image.RGBData, 0x80);
    ASSERT_TRUE(image.WriteTGAFile("image.tga"));
    CurGfxDevice->TmapBlit(0, 9, 0, 9, Own("image"));
    EXPECT_EQ(ColourAt(9, 9), 0x808080u);

    EXPECT_EQ(Texture("wall")->MemFormat, MemoryPixelFormat::Palette8);
    CurGfxDevice->ForceHighColor();
    EXPECT_EQ(Texture("chart")->MemFormat, MemoryPixelFormat::Rgb565);

    const auto load_runs = [] {
        notgahook = [](TextureMap*) {};
        CurGfxDevice->LoadTexture("runs.rle");
    };
    EXPECT_DEATH(load_runs(), "Invalid texture format for RUNS.RLE");
}

TEST_F(D3DTextureTest, WithoutAlphaTexturesTransparentOnesAreKeyed)
{
    TheBoard.Profile.HasAlphaTextures = false;
    Open();
    const Calls calls = CallsOf([] { Use(Texture("badge")); });
    EXPECT_EQ(Texture("badge")->MemFormat, MemoryPixelFormat::Palette8);
    EXPECT_THAT(calls, Contains("Surface.SetColorKey 1 0 0"));
    EXPECT_THAT(calls, Contains(State(D3DRENDERSTATE_TEXTUREMAPBLEND, D3DTBLEND_MODULATE)));
    EXPECT_THAT(calls, Not(Contains(State(D3DRENDERSTATE_BLENDENABLE, 1))));
}

TEST_F(D3DTextureTest, ATextureTakesTheSurfaceOfTheLeastRecentlyUsedOfItsShape)
{
    OpenWithRoomFor(2 * 32 * 32 + 2 * 16 * 16);
    for (uint8_t fill = 1; const char* name : {"a", "b", "c", "d"})
        WriteTexture(name, {1, 32, 32, 1}, fill++);
    WriteTexture("small", {1, 16, 16, 1});
    DirectXTexture *const small = Own("small"), *const a = Own("a"), *const b = Own("b");
    Use(a);
    const IDirectDrawSurface* const surface_of_b = b->Surface;

    DirectXTexture* c;
    const Calls calls = CallsOf([&] { Use(c = Own("c")); });
    EXPECT_THAT(calls, Contains("Texture.Release").Times(1));
    EXPECT_EQ(c->Surface, surface_of_b);
    EXPECT_TRUE(small->Surface && a->Surface && !b->Surface);
    EXPECT_EQ(IndexShown(), 3);

    // A size that has failed is not asked for again, but a smaller one is.
    EXPECT_THAT(CallsOf([] { Own("d"); }, texture_creation), IsEmpty());
    WriteTexture("tiny", {1, 8, 8, 1});
    EXPECT_EQ(CallsOf([] { Own("tiny"); }, texture_creation).size(), 1u);
    EXPECT_TRUE(small->Surface);
}

TEST_F(D3DTextureTest, TheCurrentTextureComesBackAfterAVictimAndAPurge)
{
    OpenWithRoomFor(32 * 32);
    WriteTexture("current", {1, 32, 32, 1}, 1);
    WriteTexture("friend", {1, 32, 32, 1}, 2);
    WriteTexture("stranger", {1, 16, 16, 1}, 3);
    Use(Own("current"));
    Own("friend");
    EXPECT_EQ(IndexShown(), 1);

    const Calls purge = CallsOf([] { Own("stranger"); });
    EXPECT_THAT(purge, Contains(State(D3DRENDERSTATE_TEXTUREHANDLE, 0)));
    EXPECT_EQ(TheBoard.UsedVideoMemory, ScreenMemory + 16 * 16);
    EXPECT_EQ(IndexShown(), 1);

    CurGfxDevice->SetTextureMode(Own("friend"), 0x284, Own("stranger"));
    EXPECT_EQ(IndexShown(), 2);

    WriteTexture("huge", {1, 64, 64, 1});
    EXPECT_DEATH(Own("huge"), "couldn't create dest texture surface:HUGE.TGA! 8876017c 380");
}

TEST_F(D3DTextureTest, AnAliasThatLeadsBackShowsAPicture)
{
    OpenWithRoomFor(1 << 20);
    UseControlFile("TEXTURE one\nALIAS two.tga\nTEXTURE two\nALIAS one.tga\n");
    WriteTexture("two", {1, 8, 8, 1}, 2);
    Use(Own("one"));
    EXPECT_EQ(IndexShown(), 2);
}

TEST_F(D3DTextureTest, TheBoardsCopyLastsUntilTheTextureIsReadAnew)
{
    OpenWithRoomFor(1 << 20);
    WriteTexture("one", {1, 8, 8, 1}, 1);
    Use(Own("one"));
    WriteTexture("one", {1, 16, 16, 1}, 2);
    GarbageCollectMainMemory();
    Use(Own("one"));
    EXPECT_EQ(IndexShown(), 1);

    PurgeAndReloadTextureMaps();
    EXPECT_EQ(TheBoard.UsedVideoMemory, ScreenMemory + 16 * 16);
    EXPECT_EQ(IndexShown(), 2);

    CurGfxDevice->FreeTextureMaps();
    EXPECT_EQ(TheBoard.UsedVideoMemory, ScreenMemory);
    EXPECT_EQ(IndexShown(), 2);
}

} // namespace
