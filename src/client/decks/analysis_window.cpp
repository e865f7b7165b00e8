#include "client/decks/analysis_window.h"

#include "base/localised_text.h"
#include "client/decks/deck_figures.h"
#include "client/decks/pie_chart.h"
#include "gfx/font2.h"
#include "gui/balloon_help.h"
#include "gui/fonts.h"

#include <algorithm>
#include <numeric>

using chart::Fill;

namespace {

// In the order of DeckCounts
constexpr PieSlice colour_slices[] = {
    {{0, 0, 0}},       // black
    {{0, 0, 205}},     // blue
    {{0, 205, 0}},     // green
    {{205, 0, 0}},     // red
    {{220, 220, 220}}, // white
    {{91, 55, 0}},     // colourless
    {{235, 116, 0}},   // multicoloured
};
constexpr PieSlice type_slices[] = {
    {{235, 116, 0}, "Lands"},
    {{205, 0, 0}, "Instants"},
    {{0, 0, 205}, "Sorceries"},
    {{220, 220, 220}, "Enchantments"},
    {{91, 55, 0}, "Artifacts"},
    {{0, 205, 0}, "Creatures"},
    {{136, 82, 0}, "Artifact Creatures"},
};
constexpr struct {
    const char *Label, *Picture;
} symbol_rows[] = {
    {"@Z@KBlack:", "{B}"}, {"@Z@BBlue:", "{U}"},  {"@Z@GGreen:", "{G}"},
    {"@Z@RRed:", "{R}"},   {"@Z@WWhite:", "{W}"},
};

// From the corner of the statistics window
constexpr int colour_pie_x = 142, type_pie_x = 402, pies_y = 170;

constexpr int title_height = 15; // of the two lower boxes

Font2& TitleFont()
{
    return *CardTextRenderingFonts[1];
}

// The lower boxes are given by their outer corners.
struct Box {
    int Left, Top, Right, Bottom;
};

void DrawBox(const Box& box)
{
    Fill(chart::Frame, box.Left, box.Top, box.Right, box.Bottom);
    Fill(chart::Ground, box.Left + 2, box.Top + title_height, box.Right - 2, box.Bottom - 2);
}

void DrawPieFrame(const Box& box)
{
    Fill(chart::Frame, box.Left, box.Top, box.Right, box.Top + 1);
    Fill(chart::Frame, box.Left, box.Bottom - 1, box.Right, box.Bottom);
    Fill(chart::Frame, box.Right - 1, box.Top, box.Right, box.Bottom);
    Fill(chart::Frame, box.Left, box.Top - 1, box.Left + 1, box.Bottom);

    const std::string title = GetString(" @WSpells by Color & Card by Type");
    const int title_end = box.Left + 1 + TitleFont().TextWidth(SPrintF("%s ", title));
    Fill(chart::Frame, box.Left, box.Top, title_end, box.Top + 16);
    TitleFont().Print(box.Left + 1, box.Top, title);
}

std::string AverageCost(std::span<const int> curve)
{
    int total = 0;
    for (size_t cost = 0; cost < curve.size(); ++cost)
        total += curve[cost] * int(cost);
    const int average = total * 100 / std::max(std::reduce(curve.begin(), curve.end()), 1);
    const int hundredths = average % 100;
    return SPrintF(
        GetFormat(hundredths < 10 ? "@YAvg. Cost @W[%d].0[%d]" : "@YAvg. Cost @W[%d].[%d]"),
        average / 100, hundredths);
}

// It stops growing before it reaches the limit.
void DrawCurveBar(int x, int base, int limit, int faces, bool is_last)
{
    if (faces == 0)
        return;
    constexpr int width = 18, face_height = 7;
    const int top = base - std::min(faces, (base - limit - 1) / face_height) * face_height;
    Fill(chart::Bar, x, top, x + width, base);

    if (faces == 1)
        TitleFont().PrintF(x + 5, top - 18, "@Z@W%d", faces);
    else if (faces < 10)
        TitleFont().PrintF(x + 5, top - 2, "@Z@B%d", faces);
    else if (is_last)
        TitleFont().PrintF(x + 1, top - 2, "@Z@B%d", faces);
    else if (faces < 1000)
        (faces < 100 ? TitleFont() : *CardTextRenderingFonts[6])
            .PrintF(x + 1, top - 2, "@B%d", faces);
}

void DrawCurve(const Box& box, std::span<const int> curve)
{
    DrawBox(box);
    const int left = box.Left + 2, base = box.Bottom - 18, limit = box.Top + title_height;
    TitleFont().Print(left, box.Top - 1, GetString(" @WMana Curve"));
    TitleFont().Print(box.Left + 144, box.Top - 1, AverageCost(curve));
    Fill(chart::Frame, left, base + 1, box.Right, base + 1);
    Fill(chart::Axis, left, base + 2, box.Right - 2, box.Bottom - 2);

    constexpr int own_bars = 10, spacing = 20; // higher costs share one more
    Font2& axis_font = *CardTextRenderingFonts[0];
    for (int cost = 0; cost < own_bars; ++cost) {
        axis_font.PrintF(left + cost * spacing, base, " @Z@W%d", cost);
        DrawCurveBar(left + cost * spacing, base, limit, curve[cost], false);
    }
    const int last = left + own_bars * spacing;
    axis_font.Print(last - 3, base, " @Z@W10+");
    DrawCurveBar(last, base, limit, std::reduce(curve.begin() + own_bars, curve.end()), true);
}

// Returns where the next row begins.
int DrawSymbolRow(const Box& box, int y, size_t colour, int count)
{
    constexpr int line_height = 13, most_shown = 40;
    constexpr Colour label_ground = {150, 150, 150};
    const bool is_cut = count > most_shown; // then the lines leave room for the number
    const int in_line = is_cut ? 18 : 20, shown = is_cut ? 2 * in_line : count;
    const int lines = (shown + in_line - 1) / in_line;

    Font2& font = *CardTextRenderingFonts[2];
    Fill(label_ground, box.Left + 5, y, box.Left + 40, y + lines * line_height);
    font.Print(box.Left + 5, y + 1, GetString(symbol_rows[colour].Label));
    for (int line = 0; line < lines; ++line) {
        std::string pictures;
        for (int i = 0; i < std::min(in_line, shown - line * in_line); ++i)
            pictures += symbol_rows[colour].Picture;
        font.Print(box.Left + 45, y + line * line_height, pictures);
    }
    if (is_cut)
        TitleFont().PrintF(box.Right - 27, y + 3, "@W%d", count);
    return y + lines * line_height;
}

void DrawSymbols(const Box& box, const std::array<int, 5>& symbols)
{
    DrawBox(box);
    TitleFont().Print(box.Left, box.Top - 1, GetString("@W Colored Mana Symbols on Spell Cards"));

    std::array<size_t, 5> colours = {0, 1, 2, 3, 4};
    std::ranges::stable_sort(colours, std::greater(), [&](size_t i) { return symbols[i]; });
    int y = box.Top + title_height + 2;
    for (const size_t colour : colours)
        if (symbols[colour] > 0)
            y = DrawSymbolRow(box, y, colour, symbols[colour]);
}

} // namespace

AnalysisWindow::AnalysisWindow(const Area& place, const ValdrinCardList& deck)
    : StatisticsTab(place, "icons/ianal.tga"), deck_(deck)
{
    constexpr int margin = 5;
    AddHotSpot(
        margin, " Mana Curve",
        "Decks with lower mana curves play faster and require fewer lands. A deck with a high mana "
        "curve is slower and requires more lands and/or alternate mana sources.");
    AddHotSpot(
        margin + int(Width * 0.4 - 8), " Colored Mana Symbols on Spell Cards",
        "The ratio of different colored mana symbols in a deck's combined casting cost is a good "
        "indicator of the proportion of different land types that should be used.");
}

void AnalysisWindow::AddHotSpot(int x, const char* title, const char* help)
{
    constexpr int height = 16;
    auto* const spot = new GUITransparentHelpObject(
        x, Height / 2 - 6, TitleFont().TextWidth(GetString(title)), height, GetString(help));
    spot->Flags |= FlagHelpAbove;
    AddChild(spot);
}

void AnalysisWindow::Draw(int x, int y)
{
    StatisticsTab::Draw(x, y);
    const DeckCounts counts = CountDeck(deck_);

    const int left = x + X, top = y + Y + 2, bottom = top + Height - 10;
    const int middle = top + Height / 2, centre = left + Width / 2;
    DrawPieFrame({left + 1, top + 8, left + Width - 2, middle + 33});
    DrawCurve({left, middle + 35, centre - 34, bottom}, counts.Curve);
    DrawSymbols({centre - 32, middle + 35, centre + Width / 2 - 2, bottom}, counts.Symbols);
    if (deck_.Entries.empty())
        return;
    DrawPie(x + colour_pie_x, y + pies_y, colour_slices, counts.Colours, TextFont(), -2);
    DrawPie(x + type_pie_x, y + pies_y, type_slices, counts.Types, TextFont(), 2);
}
