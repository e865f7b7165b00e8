#include "device_fixture.h"
#include "gfx/texture_control.h"
#include "gfx/watched_log.h"

#include <gmock/gmock.h>

namespace {

struct TextureControlTest : DeviceTest {
    void Read(const std::string& lines) const
    {
        folder.Write("txtr.ctl", lines);
        ReadTextureControlFile("txtr.ctl");
    }
};

TEST_F(TextureControlTest, KeywordsSetTheirEntry)
{
    Read("; settings\n"
         "texture foo.tga ; a remark that is longer than any line should be: ALIAS no.tga\n"
         "nodither\tunlit\n"
         "Scroll 1.5 -0.25\n"
         "TINT 255 0 0 128\n"
         "pulse 5\n"
         "texusmode p8\n"
         "TEXTURE BAR\n"
         "PULSE 5 0.2 0.8\n"
         "MANUALSCROLL\n"
         "no keyword\n"
         "ALIAS\n"
         "TEXTURE FOO\n"
         "FRAMETIME 10\n"
         "ANIMFRAME y.tga 5\n"
         "ANIMFRAME z.tga\n"
         "ANIMCLOCK 77\n");
    const TextureControl* foo = FindTControl("FOO.TGA");
    const TextureControl* bar = FindTControl("BAR");
    ASSERT_TRUE(foo && bar);
    EXPECT_EQ(foo->Flags, 0x810u);
    EXPECT_EQ(foo->ScrollU, 384);
    EXPECT_EQ(foo->ScrollV, -64);
    EXPECT_EQ(foo->Tint, 0xFF000080);
    EXPECT_EQ(foo->PulseLow, 0);
    EXPECT_EQ(foo->PulseHigh, 1);
    EXPECT_EQ(foo->FrameTime, 10);
    ASSERT_EQ(foo->Frames.size(), 2u);
    EXPECT_EQ(foo->Frames[0].Name, "Y.TGA");
    EXPECT_EQ(foo->Frames[0].Time, 5);
    EXPECT_EQ(foo->Frames[1].Time, 1);
    EXPECT_LT(size_t(foo->AnimClock), AnimTextureClocks.size());
    EXPECT_EQ(bar->Flags, 0x104000u);
    EXPECT_EQ(bar->PulseLow, 0.2f);
    EXPECT_EQ(bar->PulseHigh, 0.8f);
    EXPECT_EQ(bar->AliasName, "");
}

TEST_F(TextureControlTest, TheWholeNameGoesBeforeAStar)
{
    Read("TEXTURE BTN*\nBLOCKY\nTEXTURE B*\nSHINY\nTEXTURE BTNOK\nUNLIT\n");
    const std::pair<const char*, uint32_t> cases[] = {
        {"BTNOK.TGA", 0x4}, {"BTNNO.TGA", 0x8}, {"BTN.TGA", 0x8}, {"BT.TGA", 0x40000}};
    for (const auto& [name, flags] : cases) {
        ASSERT_TRUE(FindTControl(name)) << name;
        EXPECT_EQ(FindTControl(name)->Flags, flags) << name;
    }
    EXPECT_EQ(FindTControl("OTHER.TGA"), nullptr);
}

TEST_F(TextureControlTest, WhatItCannotUseEndsTheProgramUnlessTheDataFolderHasAnother)
{
    const WatchedLog log;
    const std::string long_name(80, 'X');
    const std::pair<std::string, const char*> cases[] = {
        {"SCROLL 1 1\n", "scroll cmd not associated with texture"},
        {"ALIAS A\n", "alias cmd not associated with texture"},
        {"TEXTURE A\nALIAS " + long_name, "alias name too long"},
        {"TEXTURE A\nCANBETEXTURE " + long_name, "CANBETEXTURE name too long"},
    };
    for (const auto& [lines, message] : cases)
        EXPECT_EXIT(Read(lines), testing::ExitedWithCode(1), message);
    folder.Write("default/txtr.ctl", "TEXTURE B\n");
    for (const auto& [lines, message] : cases) {
        Read(lines);
        EXPECT_TRUE(FindTControl("B") && !FindTControl("A")) << lines;
    }
    Read("UNLIT\nTEXTURE A\n"); // only skipped
    EXPECT_THAT(log.Text(), testing::HasSubstr("line skipped: UNLIT"));
}

TEST_F(TextureControlTest, NamesLoseTheWayToTheArt)
{
    EXPECT_EQ(ProcessFilename("graphics/Back.tga"), "GRAPHICS\\BACK.TGA");
    EXPECT_EQ(ProcessFilename("X:\\Tree\\Gundar\\sound\\a.wav"), "SOUND\\A.WAV");
}

} // namespace
