#include "client/shell/fonts.h"

#include "gfx/font2.h"
#include "gui/default_fonts.h"

#include <memory>
#include <string>
#include <vector>

Font2 *TextBoxFont, *SmallFont, *LargeFont, *ChatFont;
std::array<Font2*, 8> CardTextRenderingFonts;
std::array<Font2*, 4> StatusRenderingFonts;

void InitFonts()
{
    constexpr char sans[] = "sserife.fon", system[] = "vgasys.fon", small[] = "smalle.fon";
    const struct {
        Font2*& Font;
        const char* File;
        int Height;
        int SymbolSize;
        int Tighter = 0; // lines stand closer than the font's own height
        const char* LowerSymbols = "symbols/umana%c";
    } fonts[] = {
        {TextBoxFont, sans, 10, 15},
        {SmallFont, sans, 13, 15},
        {MedFont, system, 18, 15},
        {LargeFont, sans, 24, 15},
        {ChatFont, sans, 10, 12},
        {CardTextRenderingFonts[0], sans, 20, 15},
        {CardTextRenderingFonts[1], sans, 16, 15},
        {CardTextRenderingFonts[2], sans, 11, 12},
        {CardTextRenderingFonts[3], sans, 10, 9, 1},
        {CardTextRenderingFonts[4], sans, 10, 9, 2},
        {CardTextRenderingFonts[5], small, 11, 7, 2},
        {CardTextRenderingFonts[6], small, 10, 7, 3},
        {CardTextRenderingFonts[7], small, 8, 7, 3},
        {StatusRenderingFonts[0], sans, 24, 15},
        {StatusRenderingFonts[1], sans, 24, 12},
        {StatusRenderingFonts[2], sans, 16, 9},
        {StatusRenderingFonts[3], sans, 11, 9, 0, "symbols/mana%c"},
    };
    // A new display has new pictures, so fonts that show some are made anew.
    static std::vector<std::unique_ptr<Font2>> made;
    made.clear();
    for (const auto& [font, file, height, symbol_size, tighter, lower_symbols] : fonts) {
        const std::string size = std::to_string(symbol_size) + ".tga";
        font = made.emplace_back(std::make_unique<Font2>(file, 0, height)).get();
        font->SymbolNameFormat = "symbols/mana%c" + size;
        font->LowerSymbolNameFormat = lower_symbols + size;
        font->LineHeight -= tighter;
    }

    DefaultGUIObjFont = CardTextRenderingFonts[1];
    BalloonHelpFont = CardTextRenderingFonts[3];
    WindowTitleBarFont = TextBoxFont;
    DefaultSimpleDialogButtonFont = DefaultStringInputFont = MedFont;
}
