#include "devices/glide_fixture.h"
#include "gfx/texture_cache.h"

namespace {

using GlideTextureTest = GlideTest;
using testing::ElementsAre;

constexpr MipMapHeader small = {.Width = 64, .Height = 64};                // 4,096 bytes
constexpr MipMapHeader wide = {.Width = 128, .Height = 64};                // 8,192
constexpr MipMapHeader large = {.Width = 256, .Height = 256, .Levels = 9}; // 65,536 and 21,848
constexpr MipMapHeader with_alpha = {1, 256, 256, 9, MipMapHeader::Transparent}; // 174,768

TEST_F(GlideTextureTest, PlacementsHaveKnownAddresses)
{
    // Each letter is a texture: "w" is wide, capitals have alpha, and "k" stops at its last frame.
    for (const char name : std::string("abckwABCDEFGHIJKL"))
        WriteTexture(
            std::isupper(name) ? std::string{name, name} : std::string{name},
            std::isupper(name) ? with_alpha
            : name == 'w'      ? wide
                               : small);
    UseControlFile("TEXTURE k\nSTOPANIM\n");

    struct Case {
        const char* What;
        std::vector<uint32_t> Units;
        std::string Uses;
        std::vector<std::pair<int, uint32_t>> Last; // units and addresses of the last downloads
    };
    const Case cases[] = {
        {"taking turns", {Mega, Mega}, "abac", {{0, 0}, {1, 0}, {0, 4096}}},
        {"one unit is full", {5000, Mega}, "abc", {{0, 0}, {1, 0}, {1, 4096}}},
        {"the very end stays free", {8192}, "ab", {{0, 0}, {0, 0}}},
        {"the line", {4 * Mega}, "ABCDEFGHIJKLa", {{0, 1747680}, {0, 2 * Mega}, {0, 2271920}}},
        {"no room beyond the line", {2 * Mega + 100000}, "ABCDEFGHIJKL", {{0, 1747680}, {0, 0}}},
        {"the least recently used", {10000}, "abacb", {{0, 4096}, {0, 4096}, {0, 0}}},
        {"a victim on the second unit", {5000, 5000}, "abac", {{0, 0}, {1, 0}, {1, 0}}},
        {"one that is spared", {10000}, "kab", {{0, 0}, {0, 4096}, {0, 4096}}},
        {"a purge", {13000}, "abwa", {{0, 0}, {0, 4096}, {0, 0}, {0, 8192}}},
    };
    for (const auto& [what, units, uses, last] : cases) {
        OpenWithUnits(units);
        CurGfxDevice->SetTextureCacheAttributes(6 * Mega, TextureLoadMode::OnDemand);
        const Calls downloads = CallsOf(
            [&] {
                for (const char name : uses)
                    CurGfxDevice->SetTextureMode(
                        Own(std::string(std::isupper(name) ? 2 : 1, name)), Solid, nullptr);
            },
            "grTexDownloadMipMap ");
        ASSERT_GE(downloads.size(), last.size()) << what;
        for (auto download = downloads.end() - last.size(); const auto& [unit, address] : last)
            EXPECT_THAT(
                *download++, testing::StartsWith(
                                 "grTexDownloadMipMap " + std::to_string(unit) + ' ' +
                                 std::to_string(address) + ' '))
                << what;
    }
}

TEST_F(GlideTextureTest, LargeLevelsTakeTurnsInSlots)
{
    for (int i = 0; i < 9; ++i)
        WriteTexture("t" + std::to_string(i), large, 2 * i + 1);
    OpenWithUnits({2 * Mega});
    UseBluePalette();
    std::vector<GlideTexture*> textures;
    for (int i = 0; i < 9; ++i)
        textures.push_back(Own("t" + std::to_string(i)));
    const auto show = [&](int i, int mode = Solid) {
        CurGfxDevice->SetTextureMode(textures[i], mode, nullptr);
        return IndexShown();
    };

    // The fourth and the eighth have reserved a slot before their own place.
    constexpr uint32_t chain = 21848, slot = 65536;
    EXPECT_EQ(textures[3]->TexAddress[0], 3 * chain + slot);
    EXPECT_EQ(textures[8]->TexAddress[0], 8 * chain + 2 * slot);
    EXPECT_EQ(show(0), 2) << "this frame has downloaded enough";
    CurGfxDevice->PageSwap();
    EXPECT_EQ(show(0, Solid | DrawSmallLevelsOnly), 2);
    GarbageCollectMainMemory();
    EXPECT_THAT(
        CallsOf([&] { EXPECT_EQ(show(0), 1); }, "grTex"),
        ElementsAre(
            "grTexDownloadMipMapLevel 0 65544 0 0 3 5 3", "grTexMultibase 0 1",
            "grTexMultibaseAddress 0 0 65544 3 0 0 3 5", "grTexMultibaseAddress 0 1 0 3 8 1 3 5",
            "grTexMultibaseAddress 0 2 16384 3 8 2 3 5",
            "grTexMultibaseAddress 0 3 20480 3 8 3 3 5", "grTexSource 0 65544 3 8 0 3 5"));
    EXPECT_EQ(show(1), 4) << "one slot a frame";

    for (int i = 1; i < 9; ++i) {
        CurGfxDevice->PageSwap();
        EXPECT_EQ(show(i), 2 * i + 1);
    }
    EXPECT_EQ(textures[2]->LargeLodAddress, 9 * chain + 2 * slot);
    EXPECT_EQ(textures[8]->LargeLodAddress, 3 * chain) << "there are eight";
    EXPECT_EQ(show(0), 2);

    // What shows is replaced, be it in a slot or not.
    const Bytes other(slot, 25);
    for (const int i : {0, 8}) {
        textures[i]->ReplaceTexture(other.data());
        EXPECT_EQ(show(i), 25);
    }
    EXPECT_EQ(show(1), 3);

    CurGfxDevice->FreeTextureMaps();
    CurGfxDevice->PageSwap();
    EXPECT_EQ(show(8), 17);
    EXPECT_EQ(textures[8]->LargeLodAddress, chain);
}

TEST_F(GlideTextureTest, LevelsAboveTheLargestStayInMainMemory)
{
    WriteTexture("huge", {.Width = 512, .Height = 512, .Levels = 3}, 1);
    WriteTexture("tall", {.Width = 4, .Height = 32, .Levels = 6}, 7);
    Open();
    UseBluePalette();
    EXPECT_THAT(
        CallsOf([] { Own("huge"), Own("tall"); }, "grTexDownload"),
        ElementsAre("grTexDownloadMipMap 0 0 3 1 0 3 5", "grTexDownloadMipMap 0 81920 3 8 3 6 5"));
    CurGfxDevice->SetTextureMode(Own("huge"), Solid, nullptr);
    EXPECT_EQ(IndexShown(), 2);

    const auto [u, v] = UseTexture(Own("tall"), Solid);
    EXPECT_EQ(u, 31);
    EXPECT_EQ(v, 255);
    const Bytes other(4 * 32, 20);
    Own("tall")->ReplaceTexture(other.data());
    EXPECT_EQ(IndexShown(), 20);
}

TEST_F(GlideTextureTest, TexturesThatTheBoardCannotTakeGiveTheirMessages)
{
    const std::pair<MipMapHeader, const char*> cases[] = {
        {{1, 256, 16}, "Invalid aspect ratio for texture BAD.TGA width: 256 height 16 aspect 16"},
        {{1, 22, 64}, "width: 22 height 64 aspect 2"},
        {{1, 512, 512}, "unsupported mipmap format for file BAD.TGA"},
        {with_alpha, "BAD.TGA: No Victim. Try Texture purge"},
    };
    OpenWithUnits({100000});
    for (const auto& [header, message] : cases) {
        WriteTexture("bad", header);
        EXPECT_DEATH(Own("bad"), message);
    }
}

TEST_F(GlideTextureTest, EachKindOfTextureTakesItsFile)
{
    using enum PixelFile;
    struct Case {
        const char* Name;
        PixelFile Usually, InHighColour;
    };
    const Case cases[] = {
        {"badge", Argb4444, Argb4444},
        {"embers", Cp8, Cp8},
        {"pane0", Lp8, Rgb565},
        {"chart", Rp8, Rgb565}};
    for (const bool has_empty_unit : {false, true}) {
        OpenWithUnits({Mega, has_empty_unit ? 0 : Mega});
        for (const auto& [name, usually, in_high_colour] : cases)
            EXPECT_EQ(Texture(name)->PixelFileCode, has_empty_unit ? in_high_colour : usually);
    }

    // Without its file of high colour it stays palettised, and an image file has no indices.
    WriteTexture("plain", small, 3);
    UseBluePalette();
    CurGfxDevice->SetTextureMode(Own("plain"), Solid, nullptr);
    EXPECT_EQ(IndexShown(), 3);

    Open();
    TrueColorBitmap image(2, 2);
    image.RGBData.assign(12, 0x80);
    ASSERT_TRUE(image.WriteTGAFile("image.tga"));
    CurGfxDevice->SetTextureMode(Own("image"), Solid, nullptr);
    DrawSquare();
    EXPECT_EQ(ColourAt(8, 8), 0x808080u);
}

TEST_F(GlideTextureTest, TheCurrentTextureShowsWhateverBecomesOfItsPlace)
{
    WriteTexture("a", small, 1);
    WriteTexture("b", small, 2);
    WriteTexture("c", small, 3);
    WriteTexture("w", wide, 4);
    const std::pair<const char*, std::function<void()>> blows[] = {
        {"a victim", [] { Own("b"), Own("c"); }},
        {"a purge", [] { Own("w"); }},
        {"all are freed", [] { CurGfxDevice->FreeTextureMaps(), Own("b"); }},
        {"all are read anew", [] { Own("b"), PurgeAndReloadTextureMaps(); }},
    };
    for (const auto& [what, blow] : blows)
        for (const int units : {1, 2}) {
            OpenWithUnits(std::vector<uint32_t>(units, 9000));
            UseBluePalette();
            CurGfxDevice->SetTextureMode(Own("a"), Solid, nullptr);
            blow();
            GarbageCollectMainMemory();
            EXPECT_EQ(IndexShown(), 1) << what << " with " << units;
        }

    // The second of two textures purges the only unit.
    OpenWithUnits({9000});
    UseBluePalette();
    TextureMap *const first = Own("a"), *const second = Own("w");
    CurGfxDevice->SetTextureMode(first, DrawTextured | DrawTwoTextures | DrawWritesDepth, second);
    EXPECT_EQ(IndexShown(), 1);
}

TEST_F(GlideTextureTest, TheTextureStepIsSkippedOnlyWhenNothingHasChanged)
{
    WriteTexture("a", small, 1);
    WriteTexture("b", small, 8);
    Open();
    UseBluePalette();
    TextureMap *const a = Own("a"), *const b = Own("b");
    const auto use = [](TextureMap* texture, int mode = Solid, TextureMap* second = nullptr) {
        return CallsOf([=] { CurGfxDevice->SetTextureMode(texture, mode, second); });
    };
    use(a);
    EXPECT_THAT(use(a), ElementsAre("grSstStatus", "grTexSource 0 0 3 2 2 3 5"));

    // Once an animated texture has noted the clock, the step is left out, and with it the blending.
    constexpr int with_corners_alpha = 0x20C0;
    use(Texture("flag0"));
    use(a, with_corners_alpha);
    EXPECT_THAT(use(a), ElementsAre("grSstStatus", "grAlphaCombine 3 8 0 1 0"));
    CurGfxDevice->PageSwap();
    EXPECT_THAT(use(a), testing::Contains("grAlphaBlendFunction 4 0 4 0"));

    use(Texture("flag0"));
    use(a, DrawTextured | DrawTwoTextures | DrawWritesDepth, b);
    EXPECT_GT(IndexShown(), 7);
    use(a);
    EXPECT_EQ(IndexShown(), 1) << "the second texture has gone";

    UseBluePalette();
    EXPECT_THAT(use(a), testing::Contains("grTexDownloadTable 0 2"));
}

TEST_F(GlideTextureTest, AnAliasHasItsOwnLookAndTheOthersPicture)
{
    WriteTexture("a", small, 16);
    UseControlFile("TEXTURE dim\nALIAS a.tga\nTINT 255 0 0 128\nTEXTURE ring\nALIAS ring.tga\n");
    WriteTexture("ring", small, 5);
    Open();
    UseBluePalette();
    CurGfxDevice->SetTextureMode(Own("dim"), Solid, nullptr);
    EXPECT_EQ(IndexShown(), 8);
    CurGfxDevice->SetTextureMode(Own("ring"), Solid, nullptr);
    EXPECT_EQ(IndexShown(), 5);
}

} // namespace
