#include "client/decks/pie_chart.h"

#include "base/localised_text.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"

#include <cmath>
#include <numeric>
#include <vector>

namespace {

constexpr int whole = 100; // wedges
constexpr double radius = 73, label_radius = 91.25;
constexpr Colour shadow = {40, 40, 40}, white = {255, 255, 255};

double AngleOf(int wedge)
{
    return wedge * 0.01 * 3.141592 * 2;
}

void FillWedges(int x, int y, int first, int end, const Colour& colour)
{
    TextureMap* const texture = CurGfxDevice->LoadTexture("icons/white.tga");
    float u = 0, v = 0;
    texture->GetTextureMapScales(u, v);
    std::vector<VertexT> fan = {{float(x), float(y), 1, 0, 0}};
    for (int wedge = first; wedge <= end; ++wedge) {
        const int rim_x = x + int(radius * std::sin(AngleOf(wedge)));
        const int rim_y = y + int(radius * std::cos(AngleOf(wedge)));
        fan.push_back({float(rim_x), float(rim_y), 1, wedge % 2 ? u : 0, v});
    }
    constexpr int tinted_texture = 0x80;
    CurGfxDevice->SetTextureMode(texture, tinted_texture, nullptr);
    CurGfxDevice->SetConstColorVal(colour.Red, colour.Green, colour.Blue);
    CurGfxDevice->TmapLEPoly(fan.data(), int(fan.size()));
}

struct Label {
    int Permille;
    int Middle, End; // wedges
    const char* Name;
};

void DrawLabel(int x, int y, const Label& label, Font2& font)
{
    const std::string share = SPrintF("@K%d.%d%%", label.Permille / 10, label.Permille % 10);
    const auto [width, height] = font.TextSize(share);
    const int left = int(x + label_radius * std::sin(AngleOf(label.Middle)) - width / 2.0);
    const int top = int(y + label_radius * std::cos(AngleOf(label.Middle)) - height / 2.0);
    font.Print(left, top, share);
    if (!label.Name)
        return;
    const std::string name = "@K" + GetString(label.Name);
    const bool ends_with_share = label.End >= whole / 2;
    font.Print(ends_with_share ? left + width - font.TextWidth(name) : left, top - height, name);
}

} // namespace

void DrawPie(
    int x, int y, std::span<const PieSlice> slices, std::span<const int> counts, Font2& font,
    int label_drop)
{
    FillWedges(x, y, 0, whole, shadow);
    FillWedges(x - 2, y - 2, 0, whole, white);

    const int total = std::reduce(counts.begin(), counts.end());
    std::vector<Label> labels;
    Colour colour = white;
    int start = 0;
    for (size_t i = 0; i < slices.size(); ++i) {
        if (counts[i] == 0)
            continue;
        const int permille = counts[i] * 1000 / total, end = start + permille / 10;
        colour = slices[i].Fill;
        FillWedges(x - 1, y - 1, start, end, colour);
        labels.push_back({permille, start + permille / 20, end, slices[i].Name});
        start = end;
    }
    FillWedges(x - 1, y - 1, start, whole, colour); // what rounding has left over

    for (const Label& label : labels)
        DrawLabel(x, y + label_drop, label, font);
}
