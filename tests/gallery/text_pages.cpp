#include "gallery/text_pages.h"

#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gui/default_fonts.h"
#include "gui/fonts.h"

using namespace std::string_view_literals;

namespace {

constexpr int margin = 16;

void DrawFrame(int x, int y, int width, int height)
{
    const auto Line = [](int x1, int y1, int x2, int y2) {
        CurGfxDevice->ClearRegion(200, 150, 70, x1, y1, x2, y2);
    };
    Line(x, y, x + width - 1, y);
    Line(x, y + height - 1, x + width - 1, y + height - 1);
    Line(x, y, x, y + height - 1);
    Line(x + width - 1, y, x + width - 1, y + height - 1);
}

} // namespace

void DrawMarkup()
{
    CurGfxDevice->ClearScreen(96, 108, 120);
    int y = margin;
    constexpr auto wide = "A wide section: \1\1w\0i\0d\0e\0\1\0 and narrow again"sv;
    for (const std::string_view text : std::initializer_list<std::string_view>{
             "Colours: @Rred @Ggreen @Bblue @Yyellow @Ccyan @Ppurple @Ssky @Agrey @gmoss @Kblack "
             "@Wwhite",
             "@Y@<@Ra colour put aside and @>taken up again, and @[a link@] in between",
             "plain, @iitalic@i, @Zwith a shadow@Z, @zwith a soft one@z, @sshaded@s",
             "an at sign @@, @qquoted@q, half@Ha blank, a caret@c, a rule @-@-@-",
             "Pay {2WW} or {X}, then {T}",
             wide,
             "An open brace ends a text: {2W",
             "A paragraph\n@Land half a line further down another one",
         }) {
        DefaultGUIObjFont->Print(margin, y, text);
        y += 2 * DefaultGUIObjFont->LineHeight;
    }
}

void DrawWrappedTexts()
{
    CurGfxDevice->ClearScreen(46, 52, 60);
    const std::string text =
        "Whenever the @YTown Hall Clock@W strikes, each player draws a card and pays {1}.\n"
        "It is always late. Nobodyhaseverfoundoutwhyitisso. @i(Ask again tomorrow.)";
    int x = margin;
    for (const int width : {320, 160, 90}) {
        std::string wrapped = text;
        const TextExtent size = DefaultGUIObjFont->TextSizeAndWrap(wrapped, width);
        DrawFrame(x - 1, margin - 1, size.Width + 2, size.Height + 2);
        DefaultGUIObjFont->Print(x, margin, wrapped);
        x += size.Width + 2 * margin;
    }
}

void DrawFonts()
{
    CurGfxDevice->ClearScreen(46, 52, 60);
    int y = 4;
    const auto Sample = [&](const char* name, Font2* font) {
        font->PrintF(
            margin, y, "@Y%s@W  Sphinx of black quartz, judge my vow {3GW} 0123456789", name);
        y += font->LineHeight + 3;
    };
    Sample("LargeFont", LargeFont);
    Sample("MedFont", MedFont);
    Sample("SmallFont", SmallFont);
    Sample("TextBoxFont", TextBoxFont);
    Sample("ChatFont", ChatFont);
    for (Font2* font : CardTextRenderingFonts)
        Sample("CardText", font);
    for (Font2* font : StatusRenderingFonts)
        Sample("Status", font);
}
