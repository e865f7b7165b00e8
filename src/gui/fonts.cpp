#include "gui/fonts.h"

#include "gfx/font2.h"
#include "gui/default_fonts.h"

#include <memory>
#include <string>
#include <vector>

Font2 *TextBoxFont, *SmallFont, *LargeFont, *ChatFont;
std::array<Font2*, 8> CardTextRenderingFonts;
std::array<Font2*, 4> StatusRenderingFonts;
bool DumpFonts = false;

void InitFonts()
{
    struct FontFace {
        const char *Name, *File;
    };
    constexpr FontFace sans = {"ms sans serif", "sserife.fon"}, system = {"system", "vgasys.fon"},
                       small = {"Small Fonts", "smalle.fon"};
    const struct {
        Font2*& Font;
        const FontFace& Face;
        int Width, Height; // of a letter's cell; the width only names the dump
        int SymbolSize;
        int Tighter = 0; // lines stand closer than the font's own height
        const char* LowerSymbols = "symbols/umana%c";
    } fonts[] = {
        {TextBoxFont, sans, 4, 10, 15},
        {SmallFont, sans, 5, 13, 15},
        {MedFont, system, 7, 18, 15},
        {LargeFont, sans, 7, 24, 15},
        {ChatFont, sans, 4, 10, 12},
        {CardTextRenderingFonts[0], sans, 8, 20, 15},
        {CardTextRenderingFonts[1], sans, 6, 16, 15},
        {CardTextRenderingFonts[2], sans, 5, 11, 12},
        {CardTextRenderingFonts[3], sans, 4, 10, 9, 1},
        {CardTextRenderingFonts[4], sans, 4, 10, 9, 2},
        {CardTextRenderingFonts[5], small, 5, 11, 7, 2},
        {CardTextRenderingFonts[6], small, 4, 10, 7, 3},
        {CardTextRenderingFonts[7], small, 4, 8, 7, 3},
        {StatusRenderingFonts[0], sans, 7, 24, 15},
        {StatusRenderingFonts[1], sans, 7, 24, 12},
        {StatusRenderingFonts[2], sans, 6, 16, 9},
        {StatusRenderingFonts[3], sans, 5, 11, 9, 0, "symbols/mana%c"},
    };
    // A new display has new pictures, so fonts that show some are made anew.
    static std::vector<std::unique_ptr<Font2>> made;
    made.clear();
    for (const auto& [font, face, width, height, symbol_size, tighter, lower_symbols] : fonts) {
        const std::string size = std::to_string(symbol_size) + ".tga";
        font = made.emplace_back(std::make_unique<Font2>(face.File, 0, height)).get();
        font->SymbolNameFormat = "symbols/mana%c" + size;
        font->LowerSymbolNameFormat = lower_symbols + size;
        font->LineHeight -= tighter;
        if (DumpFonts)
            font->Dump(StringPrintF("%s.%dx%d", face.Name, width, height));
    }

    DefaultGUIObjFont = CardTextRenderingFonts[1];
    BalloonHelpFont = CardTextRenderingFonts[3];
    WindowTitleBarFont = TextBoxFont;
    DefaultSimpleDialogButtonFont = DefaultStringInputFont = MedFont;
}
