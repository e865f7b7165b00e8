#include "base/log.h"
#include "damaged.h"
#include "device_fixture.h"
#include "gfx/texture_cache.h"
#include "gfx/texture_control.h"
#include "gfx/texture_files.h"
#include "gfx/watched_log.h"
#include "practice/pack/packer.h"

#include <gmock/gmock.h>

using testing::ExitedWithCode;
using testing::HasSubstr;

namespace {

struct TexturesTest : DeviceTest {
    ~TexturesTest() override
    {
        ReadControls("");
        TexturePig.clear();
        RLEPig.clear();
    }

    // Of one colour.
    static void WritePicture(const std::string& name, int width, int height, char letter)
    {
        DeviceTest::WritePicture(name, std::vector(height, std::string(width, letter)));
    }

    void Write(const std::string& name, const Bytes& content) const
    {
        folder.Write(name, {content.begin(), content.end()});
    }

    void ReadControls(const std::string& lines) const
    {
        folder.Write("txtr.ctl", lines);
        ReadTextureControlFile("txtr.ctl");
    }

    static TextureMap* Load(const std::string& name) { return CurGfxDevice->LoadTexture(name); }

    // What stands at the page's corner when the texture is drawn there.
    static char Drawn(TextureMap* texture)
    {
        CurGfxDevice->ClearScreen(0, 0, 0);
        CurGfxDevice->CopyTMap(0, 0, texture);
        return Page()[0];
    }
};

TEST_F(TexturesTest, TheLastPartOfThePathNamesATexture)
{
    WritePicture("art/foo.tga", 3, 2, 'R');
    TextureMap* foo = Load("art/foo.tga");
    EXPECT_EQ(Load("other\\FOO.TGA"), foo);
    EXPECT_EQ(foo->Width, 3);
    EXPECT_EQ(foo->Height, 2);
    EXPECT_EQ(FindTexture("FOO.TGA"), foo);
    for (const char* name : {"art/abcdefghi.tga", "art/"})
        EXPECT_EXIT(Load(name), ExitedWithCode(1), "strlen too long in TextureMap::SetName");

    // A server can name this one.
    WritePicture("roombms/100000000.tga", 3, 2, 'R');
    const uint32_t for_good = TexturePlaceholder | TextureDownloadTried;
    EXPECT_EQ(Load("roombms/100000000.tga")->Attributes & for_good, for_good);
}

TEST_F(TexturesTest, AMissingPictureHasAPlaceholderUntilItsFileComes)
{
    const WatchedLog log;
    TextureMap* button = Load("icons/button.tga");
    EXPECT_EQ(button->Width, 1);
    EXPECT_TRUE(button->IsTransparentPixel(0, 0));
    EXPECT_EQ(Drawn(button), '.');
    CurGfxDevice->TmapBlit(0, 5, 0, 5, button);
    EXPECT_THAT(log.Text(), HasSubstr("missing picture icons\\button.tga"));
    CurGfxDevice->ReloadMissingTexture(button);
    EXPECT_THAT(log.Text(), HasSubstr("couldn't reload missing texture"));

    WritePicture("icons/button.tga", 4, 4, 'G');
    CurGfxDevice->ReloadMissingTexture(button);
    EXPECT_EQ(button->Width, 4);
    EXPECT_EQ(Drawn(button), 'G');

    EXPECT_EXIT(Load("buttons/ok.tga"), ExitedWithCode(1), "Missing .tga buttons.ok.tga");
}

TEST_F(TexturesTest, APictureThatAServerNamesMayBeMissing)
{
    WritePicture("playarea/there.tga", 3, 2, 'R');
    EXPECT_EQ(CurGfxDevice->LoadTextureIfThere("playarea/there.tga")->Width, 3);
    for (const char* name :
         {"playarea/nosuch.tga", "playarea/nosuch.rle", "playarea/muchtoolong.tga", "playarea/"})
        EXPECT_FALSE(CurGfxDevice->LoadTextureIfThere(name)) << name;
    PurgeAndReloadTextureMaps();
    WritePicture("playarea/nosuch.tga", 4, 4, 'G');
    CurGfxDevice->ReloadMissingTexture(FindTexture("nosuch.tga"));
    EXPECT_EQ(Drawn(CurGfxDevice->LoadTextureIfThere("playarea/nosuch.tga")), 'G');
}

TEST_F(TexturesTest, ASkinFolderReplacesWhatItHas)
{
    WritePicture("a.tga", 1, 1, 'R');
    WritePicture("b.tga", 1, 1, 'R');
    WritePicture("skins/blue/A.tga", 2, 2, 'B');
    TextureMap* a = Load("a.tga");
    TextureMap* b = Load("b.tga");
    TextureMap* canvas = CurGfxDevice->AllocateTexture(5, 5);
    CurGfxDevice->RenderToTexture(canvas, 0, 0);
    CurGfxDevice->ClearScreen(0, 255, 0);
    CurGfxDevice->RenderToTexture(nullptr, 0, 0);

    CurGfxDevice->SetSkinPathName("skins/blue");
    PurgeAndReloadTextureMaps();
    EXPECT_EQ(a->Width, 2);
    EXPECT_EQ(Drawn(a), 'B');
    EXPECT_EQ(Drawn(b), 'R');
    EXPECT_EQ(Drawn(canvas), 'G');
    EXPECT_EQ(Load("a.tga"), a);

    CurGfxDevice->SetSkinPathName("");
    PurgeAndReloadTextureMaps();
    EXPECT_EQ(a->Width, 1);
    EXPECT_EQ(Drawn(a), 'R');
}

TEST_F(TexturesTest, AliasesAndFramesNeverLeadInCircles)
{
    const WatchedLog log;
    WritePicture("a.tga", 1, 1, 'R');
    WritePicture("b.tga", 2, 1, 'G');
    WritePicture("c.tga", 3, 1, 'B');
    ReadControls("TEXTURE A\nALIAS b.tga\nTEXTURE B\nALIAS a.tga\n"
                 "TEXTURE C\nANIMFRAME c.tga\nANIMFRAME b.tga\nANIMFRAME b.tga\n");
    TextureMap* a = Load("a.tga");
    EXPECT_EQ(Drawn(a), 'G');
    EXPECT_EQ(a->Width, 2);
    EXPECT_EQ(Drawn(Load("b.tga")), 'G');
    EXPECT_THAT(log.Text(), HasSubstr("leads back to itself"));
    TextureMap* c = Load("c.tga");
    for (AnimTextureClocks[0] = 0; AnimTextureClocks[0] < 5; ++AnimTextureClocks[0])
        EXPECT_THAT("GB", HasSubstr(std::string(1, Drawn(c))));
    AnimTextureClocks[0] = 0;
    CurGfxDevice->ReloadMissingTexture(Load("b.tga")); // now a is known
    EXPECT_EQ(Drawn(a), 'G');
}

TEST_F(TexturesTest, WhatTheControlFileNamesMayBeMissing)
{
    WritePicture("x.tga", 1, 1, 'R');
    WritePicture("z.tga", 1, 1, 'B');
    ReadControls("TEXTURE X\nFRAMETIME 1\nANIMFRAME art/y.tga\nANIMFRAME art/toolongforone.tga\n"
                 "ANIMFRAME z.tga\nTEXTURE SHOWN\nALIAS art/late.tga\n"
                 "TEXTURE LOST\nALIAS art/toolongforone.tga\n");
    const auto frames = [] {
        std::string drawn;
        for (AnimTextureClocks[0] = 0; AnimTextureClocks[0] < 6; ++AnimTextureClocks[0])
            drawn += Drawn(Load("x.tga"));
        AnimTextureClocks[0] = 0;
        return drawn;
    };
    EXPECT_EQ(frames(), "RBRBRB");
    EXPECT_EQ(Drawn(Load("lost.tga")), '.');
    EXPECT_EQ(Drawn(Load("shown.tga")), '.');
    for (const std::string name : {"art/y.tga", "art/late.tga"}) {
        WritePicture(name, 4, 4, 'G');
        CurGfxDevice->ReloadMissingTexture(FindTexture(name));
    }
    EXPECT_EQ(frames(), "RGBRGB");
    EXPECT_EQ(Drawn(Load("shown.tga")), 'G');
    EXPECT_EQ(Load("shown.tga")->Width, 4);
}

TEST_F(TexturesTest, TheClockChoosesTheFrame)
{
    WritePicture("x.tga", 1, 1, 'R');
    WritePicture("y.tga", 1, 1, 'G');
    WritePicture("z.tga", 1, 1, 'B');
    const std::string frames = "FRAMETIME 2\nANIMFRAME y.tga 1\nANIMFRAME z.tga\nANIMCLOCK 1\n";
    const std::pair<std::string, const char*> cases[] = {
        {"TEXTURE X\n" + frames, "RRGBRRGB"},
        {"TEXTURE X\nSTOPANIM\n" + frames, "RRGBBBBB"},
    };
    for (const auto& [lines, shown] : cases) {
        ReadControls(lines);
        PurgeAndReloadTextureMaps();
        std::string drawn;
        for (AnimTextureClocks[1] = 0; AnimTextureClocks[1] < 8; ++AnimTextureClocks[1])
            drawn += Drawn(Load("x.tga"));
        EXPECT_EQ(drawn, shown);
    }
    AnimTextureClocks[1] = 0;
}

TEST_F(TexturesTest, AFullCacheKeepsOnlyMarkedTextures)
{
    ReadControls("TEXTURE KEPT\nNODITHER\nTEXTURE ONE\nONEMIP\n");
    CurGfxDevice->SetTextureCacheAttributes(16'000);
    std::string in_memory;
    const std::string names[] = {"KEPT.TGA", "OLD.TGA", "ONE.TGA", "NEW.TGA"};
    for (const std::string& name : names) {
        WritePicture(name, 100, 10, 'W');
        Load(name); // the fourth would take the last of 16,000 bytes
    }
    for (const std::string& name : names)
        in_memory += FindTexture(name)->Pixels.capacity() == 0 ? "" : name + " ";
    EXPECT_EQ(in_memory, "KEPT.TGA ONE.TGA NEW.TGA ");

    // A picture that the cache can't hold is shown all the same.
    WritePicture("big.tga", 100, 100, 'C');
    EXPECT_EQ(Drawn(Load("big.tga")), 'C');
    EXPECT_EQ(Drawn(Load("old.tga")), 'W');
}

TEST_F(TexturesTest, APictureMayComeBackFromTheCacheWithAnotherSize)
{
    WritePicture("a.tga", 2, 2, 'R');
    TextureMap* a = Load("a.tga");
    WritePicture("a.tga", 6, 6, 'G');
    GarbageCollectMainMemory();
    EXPECT_EQ(Drawn(a), 'G');
    EXPECT_EQ(a->Width, 6);
    std::filesystem::remove("a.tga");
    WritePicture("icons/b.tga", 6, 6, 'G');
    TextureMap* b = Load("icons/b.tga");
    std::filesystem::remove("icons/b.tga");
    GarbageCollectMainMemory();
    EXPECT_EQ(Drawn(b), '.');
    EXPECT_EQ(b->Width, 1);
}

// Precomputed textures

// A .mip file of a texture with two levels, 2 x 1 and 1 x 1.
Bytes MipFile(int flags, int version = 1)
{
    ByteWriter file;
    file.U32(version).U32(2).U32(1).U32(2).U32(flags);
    return file.Written();
}

// A pixel file that isn't packed.
Bytes PixelsOf(std::initializer_list<uint16_t> pixels)
{
    ByteWriter file;
    file.U32(0);
    for (const uint16_t pixel : pixels)
        file.U16(pixel);
    return file.Written();
}

TEST_F(TexturesTest, PrecomputedTexturesComeInThePagesFormat)
{
    const Bytes pixels_565 = PixelsOf({0x07E0, 0xF81F, 0x07E0});
    const Bytes pixels_444 = PixelsOf({0xF00F, 0x0000, 0xF00F});
    const Bytes indices = {0, 0, 0, 0, 1, 0, 1};
    Write("plain.mip", MipFile(MipMapHeader::Transparent));
    Write("plain.565", pixels_565);
    Write("alpha.mip", MipFile(0));
    Write("alpha.444", pixels_444);
    Write("old.mip", MipFile(MipMapHeader::HasLp8));
    Write("old.lp8", indices);
    ByteWriter member;
    for (const Bytes* block : {&indices, &indices, &indices, &pixels_565, &pixels_444})
        member.U32(uint32_t(block->size()));
    member.Raw(MipFile(0, 7));
    for (const Bytes* block : {&indices, &indices, &indices, &pixels_565, &pixels_444})
        member.Raw(*block);
    Write("thepig.pig", PackArchive({{"packed.tga", member.Written()}}));
    LoadTexturePig();
    ReadControls("TEXTURE ALPHA\nNEEDSALPHA\n");

    for (const char* format : {"565", "555"}) {
        OpenDevice(8, 8, format);
        EXPECT_EQ(Drawn(Load("plain.tga")), 'G') << format;
        EXPECT_TRUE(Load("plain.tga")->IsTransparentPixel(1, 0)) << format;
        EXPECT_EQ(Drawn(Load("alpha.tga")), 'B') << format;
        EXPECT_EQ(Drawn(Load("packed.tga")), 'G') << format;
        CurGfxDevice->ClearScreen(255, 255, 255);
        CurGfxDevice->CopyTMap(0, 0, Load("old.tga")); // the palette is black
        EXPECT_EQ(Page().substr(0, 3), ".WW") << format;
    }
}

TEST_F(TexturesTest, APaletteServesOnEveryPage)
{
    ReadControls("TEXTURE OLD\nPALETTED\n");
    Write("old.mip", MipFile(0));
    Write("old.rp8", {0, 0, 0, 0, 1, 0, 1});
    Bytes palette(256 * 3);
    palette[3] = 255;
    for (const char* format : {"565", "32"}) {
        OpenDevice(8, 8, format);
        CurGfxDevice->LoadPalette(0, palette.data());
        EXPECT_EQ(Drawn(Load("old.tga")), 'R') << format;
    }
}

TEST_F(TexturesTest, WithoutUsablePrecomputedPixelsTheImageFileServes)
{
    const WatchedLog log;
    WritePicture("both.tga", 1, 1, 'R');
    Write("both.mip", MipFile(0));
    EXPECT_EQ(Drawn(Load("both.tga")), 'R') << "a page of 32 bits has no pixel files";
    Write("alone.mip", MipFile(0));
    EXPECT_EXIT(
        Load("alone.tga"), ExitedWithCode(1), "unsupported mipmap format for file ALONE.TGA");
    Write("future.mip", MipFile(0, 2));
    EXPECT_EXIT(Load("future.tga"), ExitedWithCode(1), "Missing .tga future.tga");
    WritePicture("zeroed.tga", 1, 1, 'G');
    Write("zeroed.mip", Bytes(20));
    EXPECT_EQ(Drawn(Load("zeroed.tga")), 'G');
    EXPECT_THAT(log.Text(), HasSubstr("obsolete mip file ZEROED.mip"));

    OpenDevice(8, 8, "565");
    EXPECT_EQ(Drawn(Load("both.tga")), 'R') << "no pixel file at all";
    Write("short.mip", MipFile(0));
    Write("short.565", PixelsOf({0x07E0}));
    WritePicture("short.tga", 1, 1, 'B');
    EXPECT_EQ(Drawn(Load("short.tga")), 'B');
    EXPECT_THAT(log.Text(), HasSubstr("MIP ERROR SHORT.TGA"));
}

TEST_F(TexturesTest, WithoutAUsablePictureInTheSkinThePlainOneServes)
{
    WritePicture("a.tga", 1, 1, 'R');
    Write("skin/a.png", {'b', 'a', 'd'});
    CurGfxDevice->SetSkinPathName("skin");
    EXPECT_EQ(Drawn(Load("a.tga")), 'R');
    Write("skin/a.mip", MipFile(0));
    PurgeAndReloadTextureMaps();
    EXPECT_EQ(Drawn(Load("a.tga")), 'R');
    CurGfxDevice->SetSkinPathName("");
}

// Pictures of runs

// An .rle file of 4-4-4-4 pixels, not packed.
Bytes RunsFile(int width, int height, const Bytes& runs)
{
    ByteWriter file;
    file.U16(uint16_t(width))
        .U16(uint16_t(height))
        .U8(1)
        .U32(uint32_t(runs.size()))
        .U32(0)
        .Raw(runs);
    return file.Written();
}

TEST_F(TexturesTest, MarginsOfAPictureOfRuns)
{
    const Bytes nothing = {2, 0, 0}; // five empty pixels
    const Bytes begins_with_red = {0x82, 0, 0xFF, 0, 0, 0, 0xFF, 0x81, 0, 0, 0, 0}; // R.R..
    const Bytes begins_with_none = {0x84, 0, 0, 0, 0, 0, 0, 0, 0xFF, 0, 0};         // ...R.
    Bytes runs;
    for (const Bytes* row :
         {&nothing, &nothing, &begins_with_red, &nothing, &begins_with_none, &nothing})
        runs.insert(runs.end(), row->begin(), row->end());
    Write("a.rle", RunsFile(5, 6, runs));
    TextureMap* picture = Load("a.rle");
    EXPECT_EQ(picture->TopMargin, 2);
    EXPECT_EQ(picture->BottomMargin, 1);
    EXPECT_EQ(picture->LeftMargin, 3); // rows that begin at the left don't take part
    EXPECT_EQ(picture->RightMargin, 1);
    EXPECT_FALSE(picture->IsTransparentPixel(2, 2));
    EXPECT_TRUE(picture->IsTransparentPixel(1, 2));
    EXPECT_TRUE(picture->IsTransparentPixel(-1, 0));
    CurGfxDevice->ClearScreen(0, 0, 0);
    CurGfxDevice->CopyTMap(-2, 1, picture);
    EXPECT_EQ(Page().substr(3 * 9, 3 * 9), "R.......\n........\n.R......\n");
    const std::string before = Page();
    CurGfxDevice->TmapBlit(0, 7, 0, 7, picture);
    EXPECT_EQ(Page(), before) << "runs are not stretched";
}

TEST_F(TexturesTest, DamagedPicturesOfRunsCountAsMissing)
{
    const WatchedLog log;
    const Bytes row_too_long = {0x84, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0};
    Write("roombms/a.rle", RunsFile(4, 1, row_too_long));
    EXPECT_EQ(Load("roombms/a.rle")->Width, 1);
    EXPECT_THAT(log.Text(), HasSubstr("RLE ERROR ROOMBMS\\A.RLE"));

    LogEnabled = false;
    const Bytes good = TestFile("gallery/pictures/badgerle.rle");
    ASSERT_TRUE(ReadRunLengthFile(good));
    ForEachDamaged(good, 2000, [&](const Bytes& damaged) {
        const auto picture = ReadRunLengthFile(damaged);
        EXPECT_FALSE(picture && damaged.size() < good.size());
    });
    ForEachDamaged(MipFile(0), 1000, [&](const Bytes& damaged) {
        ByteReader file(damaged);
        const MipMapHeader header = ReadMipMapHeader(file);
        if (header.IsSound())
            (void)UnpackPixels(good, header.PixelCount());
    });
    LogEnabled = true;
}

} // namespace
