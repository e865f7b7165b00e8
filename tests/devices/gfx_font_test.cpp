#include "base/files.h"
#include "damaged.h"
#include "devices/font/gfx_font.h"
#include "devices/scene_fixture.h"

namespace {

TEST_F(SceneTest, TheFontLooksAsStored)
{
    const std::unique_ptr<GFXFont> owned(SetGameFont("scene/letters.tga", "scene/letters.fnt"));
    GFXFont& font = *std::exchange(CurrentGameFont, nullptr);
    CurGfxDevice->ClearScreen(140, 185, 215);
    font.PrintScaleF(GFXFont::Centred, 4, 2, "The @Y%s@W font", "older");
    font.PrintF(8, 56, "@AA @BB @CC @GG @KK @OO @PP @RR @SS @WW @YY @Whalf@Hblank");
    font.PrintScaleF(8, 430, 2, "@bBOLD@n @iITALIC@n");
    font.PrintF(8, 82, "normal @bbold @iitalic @jboth@n @Zshadow@Z plain");
    font.PrintF(8, 108, " @xcentred by a code\nand a second line");
    font.SetFontWindow(8, 0, 480, 0);
    font.PrintF(8, 160, "tab\tone\t\tthree\t%d", 4);
    font.FontWindowOff();
    font.PrintScaleFixedF(8, 186, 1, 18, "fixed pitch %d", 18);

    constexpr char story[] =
        "Left out.\n Words are wrapped into a box, and @Ycolours@W take no room.\n@h\n"
        "Half a line has gone before this one. What does not fit into the box any more is "
        "not drawn at all, however much of it there may be, and there is a good deal of it "
        "in this story, which goes on and on until nobody can read it any longer.";
    CurGfxDevice->ClearRegion(30, 92, 145, 8, 230, 307, 430);
    font.PrintString(8, 230, 300, 176, 1, Justify::Left, 1, story);

    font.VPrintF(10, 340, "@Rvertical @iitalic@n@px370 moved");
    font.VPrintScaleF(10, 400, 1.5, "@FWwide blank@f s");
    font.VPrintScaleFixedF(10, 450, 1, 20, "fixed");
    for (int start = 0; start < 4; ++start)
        font.VPrintScaleFWrap(10, 500 + 26 * start, 1, 14, 2 * start, "a ticker - ");
    font.VPrintScaleFZ(GFXFont::Centred, 612, 1, 1, "centred");
    ExpectPicture("font_8bit");
}

// Notes the glyphs that are drawn: each character is as many texels from the left as its code.
struct GlyphRecorder : GfxDevice {
    std::string Glyphs;

    TextureMap* LoadTexture(std::string_view) override { return nullptr; }
    void TmapZbufLEPolyNoDitherTintUnrotated(const VertexT* v) override { Note(v[3]); }
    void TmapZbufLEPolyNoDitherTint(const VertexT* v, int) override { Note(v[3]); }
    void Note(const VertexT& corner)
    {
        Glyphs += SPrintF("%c%d,%d ", int(corner.U), int(corner.X), int(corner.Y));
    }
};

// Glyphs are 9 wide and 20 high, but for "W", which is 29 wide.
struct FontTest : SceneTest {
    GlyphRecorder* recorder;
    std::optional<GFXFont> font;

    FontTest()
    {
        CleanupDisplay();
        CurGfxDevice = recorder = new GlyphRecorder;
        GfxDevice::ScreenFormat = MemoryPixelFormat::None;
        ByteWriter file;
        file.At(20).U32(96);
        for (int character = ' '; character < 128; ++character)
            file.U32(character).U32(0).U32(character == 'W' ? 29 : 9).U32(20);
        Write("even.fnt", file.U32(0).Written());
        font.emplace("", "even.fnt");
    }

    std::string Drawn() { return std::exchange(recorder->Glyphs, ""); }
};

TEST_F(FontTest, TextWidthGivesKnownAnswers)
{
    const std::pair<const char*, int> widths[] = {
        {"aW", 40},      {"@R@@Ga\n\xE9", 10}, {"\x80", 1},      {"@baW", 44},
        {"@Ba", 11},     {"@ia@na", 25},       {"@Ja", 14},      {"@Fxya", 10},
        {"@px120a", 10}, {"a\ta", 60},         {"\t\t\ta", 160}, {"\t\t\t\t\t\t\t\t", 400},
        {"a@", 10},      {"a@p", 10}};
    font->SetFontWindow(100, 50, 400, 300);
    for (const auto& [text, width] : widths)
        EXPECT_EQ(font->TextWidth(text, 1), width) << text;
    EXPECT_EQ(font->TextWidth("aW", 1.5), 58);
    EXPECT_EQ(font->VTextWidth("@W\xE9", 1.5), 60);
    EXPECT_DEATH(font->TextWidth("a@pz", 1), "unknown command! t.c.=a@pz");

    GFXFont grid(5, 8, 3, 1000, "");
    EXPECT_EQ(grid.TextWidth("\"#*", 1), 6 + 1 + 6);
}

TEST_F(FontTest, GlyphsLandInTheirPlaces)
{
    const std::pair<const char*, const char*> texts[] = {
        {"a\n@Rb", "a5,20 @5,40 R15,40 b25,40 "},
        {"a\tb", "a5,20 b0,40 "},
        {"@Za", "a9,24 a5,20 "},
        {"a@Hb", "a5,20 b19,20 "},
        {"@bWa@n", "W5,20 W7,20 a37,20 a37,20 "},
        {"@ia@nb", "a5,20 b17,20 "},
        {" @x@ya", "a315,250 "}};
    for (const auto& [text, drawn] : texts) {
        font->PrintF(5, 0, "%s", text);
        EXPECT_EQ(Drawn(), drawn) << text;
    }
    font->PrintScaleFixedF(GFXFont::Centred, 0, 1, 400, "ab");
    EXPECT_EQ(Drawn(), "a-80,20 b320,20 ");
    font->VOutTextWrap(80, 7, "0123456789", 1, 4, 8);
    EXPECT_EQ(Drawn(), "87,400 97,391 07,382 17,373 ");
    font->VOutTextWrap(80, 7, "01", 1, 1, 3);
    EXPECT_EQ(Drawn(), "07,400 ");
    font->VPrintF(80, 7, "@FW @f@py3@px50a");
    EXPECT_EQ(Drawn(), " 7,400 a50,371 ");
}

TEST_F(FontTest, WordsAreWrappedIntoABox)
{
    struct Case {
        const char* Text;
        int Skip;
        const char* Drawn;
    };
    const Case cases[] = {
        {"a b  c", 0, "a0,20 b20,20 c0,40 "},   {"a b c", 1, "c0,20 "},
        {"a @hb\nc", 0, "a0,20 b20,20 c0,30 "}, {"a\nb", 0, "a0,20 b0,40 "},
        {"W W W W W", 0, "W0,20 W0,40 W0,60 "}, {"a WW b", 0, "a0,20 "},
    };
    for (const Case& test : cases) {
        font->PrintString(0, 0, 40, 40, test.Skip, Justify::Left, 1, test.Text);
        EXPECT_EQ(Drawn(), test.Drawn) << test.Text;
    }
    font->PrintString(0, 0, 40, 40, 0, Justify::Right, 1, "a");
    font->PrintString(0, 0, 2, 40, 0, Justify::Left, 0, "endless");
    EXPECT_EQ(Drawn(), "");
}

// The sanitizers judge.
TEST_F(SceneTest, CutFontsAndTextsDoNoHarm)
{
    OpenSceneDevice(SceneDevices[0], DisplayRes::Res320x200);
    const auto use = [](GFXFont& font, std::string_view whole) {
        const std::vector<char> exact(whole.begin(), whole.end()); // nothing may follow its end
        const std::string_view text(exact.data(), exact.size());
        font.UseTexture();
        font.OutText(300, 190, text, 1);
        font.VOutText(190, 310, text, 1);
        font.VOutTextWrap(190, 310, text, 1, 5, 2);
        font.PrintString(0, 0, 50, 50, 0, Justify::Left, 1, "%s", text);
        font.VPrintF(GFXFont::Centred, GFXFont::Centred, "%s", text);
    };
    GFXFont sound("scene/letters.tga", "scene/letters.fnt");
    for (const char* text :
         {"", "a@", "@@", "a@F", "@F\xFF", "a\t", "a\n", "@p", "@px", "@px99999999999a", "\xFF\1"})
        use(sound, text);
    use(sound, std::string(2000, 'W'));

    Bytes file = ReadRequiredFile("scene/letters.fnt");
    file.resize(24 + 3 * 16);
    ForEachDamaged(file, 200, [&](const Bytes& damaged) {
        Write("cut.fnt", damaged);
        GFXFont font("scene/letters.tga", "cut.fnt");
        use(font, "@j!\" \n!");
    });
}

} // namespace
