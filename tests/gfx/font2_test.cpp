#include "base/files.h"
#include "device_fixture.h"
#include "gfx/font2.h"

#include <algorithm>
#include <random>

using namespace std::string_literals;

namespace {

// The elements of a text: runs in <>, literals in "", codes behind @, symbols in {}.
std::string Elements(const std::string& text, MarkupReader::Runs runs = MarkupReader::Whole)
{
    std::string elements;
    MarkupReader reader(text, runs);
    for (;;) {
        const MarkupElement element = reader.Next();
        const std::string mode = element.Wide ? "w" : "";
        switch (element.Type) {
        case MarkupElement::End:
            return elements;
        case MarkupElement::Run:
            elements += mode + "<" + std::string(element.Text) + ">";
            break;
        case MarkupElement::Literal:
            elements += mode + "\"" + std::string(element.Text) + "\"";
            break;
        case MarkupElement::LineBreak:
            elements += "/";
            break;
        case MarkupElement::Code:
            elements += "@"s + char(element.Character);
            break;
        case MarkupElement::Symbol:
            elements += "{"s + char(element.Character) + "}";
            break;
        }
    }
}

TEST(TextMarkupTest, Elements)
{
    const struct {
        std::string text, elements;
        MarkupReader::Runs runs = MarkupReader::Whole;
    } cases[] = {
        {"@Rred\n@@ {2W}x", "@R<red>/\"@\"< >{2}{W}<x>"},
        {"say @qhi@q", "<say >\"\"\"<hi>\"\"\""},
        {"two  words", "<two>< >< ><words>", MarkupReader::Words},
        {"ab@Rc", "<a><b>@R<c>", MarkupReader::Characters},
        {"a{b}{c", "<a>{b}"},
        {"{xyz", ""},
        {"a@", "<a>"},
        {"a\0b"s, "<a>"},
        {"a\1b", "<a\1b>"},
        {"a\1\1b\0@\0q\0\1\0c"s, "<a>w<b\0>w\"\"\0\"<c>"s},
        {"\1\1b"s, ""},
        {std::string(200, 'x'), "<" + std::string(128, 'x') + "><" + std::string(72, 'x') + ">"},
    };
    for (const auto& [text, elements, runs] : cases)
        EXPECT_EQ(Elements(text, runs), elements) << text;
}

struct Font2Test : DeviceTest {
    Font2 Font{"vgasys.fon", 0, 16};

    int Width(const std::string& text) { return Font.TextWidth(text); }
    std::string Wrap(std::string text, int width)
    {
        Font.TextSizeAndWrap(text, width);
        return text;
    }
};

TEST_F(Font2Test, Sizes)
{
    const int line = Font.LineHeight;
    EXPECT_EQ(Width("@Rred@Z"), Width("red"));
    EXPECT_EQ(Width("a@@b"), Width("a") + Width("@@") + Width("b"));
    EXPECT_EQ(Width("a@Hb"), Width("ab") + Font.SpaceWidth / 2);
    EXPECT_EQ(Width("@iab@i"), Width("ab") + line / 4);
    EXPECT_EQ(Width("ab\nabc@Lab"), Width("abc"));
    EXPECT_EQ(Font.TextSize("ab\nabc@Lab").Height, 2 * line + line / 2);
    EXPECT_EQ(Width("{2W}"), 0) << "this font has no pictures";
    EXPECT_EQ(Width("\1\1a\0b\0"s), Width("ab"));
}

TEST_F(Font2Test, ACaretStandsBetweenWhatIsOneForThePlayer)
{
    const std::pair<std::string, std::vector<size_t>> cases[] = {
        {"", {0}},
        {"a@@b@Rc", {0, 1, 3, 4, 6, 7}},
        {"a{2W}{B}b", {0, 1, 5, 8, 9}},
        {"a@", {0, 1, 2}},
        {"a{b", {0, 1, 3}},
        {"a\1\1b\0c\0\1\0d"s, {0, 1, 5, 7, 10}},
    };
    for (const auto& [text, expected] : cases) {
        std::vector<size_t> found;
        for (const CaretPlace& place : Font.CaretPlaces(text)) {
            found.push_back(place.At);
            if (text.find('\1') == text.npos) {
                EXPECT_EQ(place.X, Width(text.substr(0, place.At))) << text;
            }
        }
        EXPECT_EQ(found, expected) << text;
    }
}

TEST_F(Font2Test, LinesBreakAtTheirLastBlank)
{
    const int two_words = Width("one two");
    const struct {
        std::string text, wrapped;
    } cases[] = {
        {"one two", "one two"},
        {"one two six ten", "one two\nsix ten"},
        {"one two threefour", "one two\nthreefour"},
        {"muchtoolongforit one", "muchtoolongforit\none"},
        {"on @Rtwo six", "on @Rtwo\nsix"},
        // A line break forgets the blank before it.
        {"one two\nmuchtoolongforit", "one two\nmuchtoolongforit"},
        {"\1\1o\0n\0e\0 \0t\0w\0o\0 \0s\0i\0x\0"s, "\1\1o\0n\0e\0 \0t\0w\0o\0\n\0s\0i\0x\0"s},
        // A word whose first letter, U+0420, has the byte of a blank
        {"one \1\1 \4m\0u\0c\0h\0t\0o\0o\0l\0o\0n\0g\0"s,
         "one\n\1\1 \4m\0u\0c\0h\0t\0o\0o\0l\0o\0n\0g\0"s},
    };
    for (const auto& [text, wrapped] : cases)
        EXPECT_EQ(Wrap(text, two_words), wrapped) << text;

    // The symbols that go down to the next line take their room there.
    OpenDevice(8, 8);
    WritePicture("w.tga", {"WWWWWWWW"});
    Font.SymbolNameFormat = "%c.tga";
    ASSERT_GT(Width("{WW}"), 0);
    const int room = Width("{WW} two") - 1;
    EXPECT_EQ(Wrap("onelong {WW} two", room), "onelong\n{WW}\ntwo");
}

TEST_F(Font2Test, TheFirstFontThatFitsIsTaken)
{
    Font2 small("smalle.fon", 0, 11);
    Font2* const fonts[] = {&Font, &small};
    EXPECT_EQ(AttemptToFitStringToBox("one", fonts, 100, Font.LineHeight + 1).Font, &Font);
    EXPECT_EQ(AttemptToFitStringToBox("one", fonts, 100, Font.LineHeight).Font, &small);
    const FittedText last = AttemptToFitStringToBox("one two", fonts, 20, 2);
    EXPECT_EQ(last.Font, &small);
    EXPECT_EQ(last.Text, "one\ntwo");
    EXPECT_EQ(last.Height, 2 * small.LineHeight);
}

TEST_F(Font2Test, ADumpHoldsEachGlyphFromItsLowestRowUp)
{
    std::filesystem::create_directory("fdump");
    Font.Dump("system.7x18");
    const Bytes dump = ReadFile("fdump/235762.ztf").value();
    ByteReader reader(dump);
    for (int character = 0; character < 256; ++character) {
        const int width = reader.U8(), height = reader.U8();
        std::vector<int> strokes; // the pixels of each row that has some
        for (int row = 0; row < height; ++row)
            if (const auto count = std::ranges::count(reader.Raw(width), 255))
                strokes.push_back(int(count));
        if (character == 'L') {
            EXPECT_EQ(width, Font.TextWidth("L"));
            EXPECT_GT(strokes.front(), strokes.back());
        }
    }
    EXPECT_TRUE(reader.Ok());
    EXPECT_EQ(reader.Left(), 0u);
}

TEST_F(Font2Test, AnyBytesAreDrawnAndMeasured)
{
    OpenDevice(100, 100);
    Font.SymbolNameFormat = Font.LowerSymbolNameFormat = "symbols/mana%c15.tga";
    std::mt19937 random(1);
    constexpr std::string_view frequent("@{}\1\1\0 \nRqiZzs<>[]cLH-/\\.:2W", 28);
    for (int i = 0; i < 2000; ++i) {
        std::string text(random() % 60, ' ');
        for (char& byte : text)
            byte = random() % 3 ? frequent[random() % frequent.size()] : char(random());
        Font.Print(int(random() % 120) - 10, int(random() % 120) - 10, text);
        Font.TextSize(text);
        ASSERT_EQ(Font.CaretPlaces(text).back().At, text.size());
        const size_t size = text.size();
        Font.TextSizeAndWrap(text, int(random() % 100));
        ASSERT_EQ(text.size(), size);
    }
    // Letters that would lead the picture's name elsewhere are none.
    for (const TextureMap* texture = GfxDevice::TextureList; texture; texture = texture->Next)
        EXPECT_EQ(texture->OrigPathName.find_first_of("/\\.:", 8), texture->OrigPathName.size() - 4)
            << texture->OrigPathName;

    for (const char* part : {"{", "@<", "\1", " ", "x"}) {
        std::string text;
        while (text.size() < 1'000'000)
            text += part;
        Font.TextSizeAndWrap(text, 50);
    }
}

} // namespace
