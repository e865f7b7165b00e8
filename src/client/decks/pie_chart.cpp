#include "client/decks/pie_chart.h"

#include "base/localised_text.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"

#include <algorithm>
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

// How far a line of text has to move sideways to lie beside the pie. Its place is taken from the
// pie's middle.
int WayOffThePie(int left, int top, const TextExtent& size, bool to_the_right)
{
    constexpr double clear_radius = radius + 4;
    const int nearest_row = std::clamp(0, top, top + size.Height);
    if (std::abs(nearest_row) >= clear_radius)
        return 0;
    const int rim = int(std::sqrt(clear_radius * clear_radius - nearest_row * nearest_row));
    return to_the_right ? std::max(rim - left, 0) : std::min(-rim - left - size.Width, 0);
}

void DrawLabel(int x, int y, int drop, const Label& label, Font2& font)
{
    const std::string share = SPrintF("@K%d.%d%%", label.Permille / 10, label.Permille % 10);
    const std::string name = label.Name ? "@K" + GetString(label.Name) : "";
    const TextExtent size = font.TextSize(share), name_size = font.TextSize(name);
    const double angle = AngleOf(label.Middle);
    const int left = int(std::floor(label_radius * std::sin(angle) - size.Width / 2.0));
    const int top = int(std::floor(label_radius * std::cos(angle) - size.Height / 2.0)) + drop;
    const bool ends_with_share = label.End >= whole / 2;
    const int name_left = ends_with_share ? left + size.Width - name_size.Width : left;
    const int name_top = top - size.Height;

    const bool on_the_right = label.Middle < whole / 2;
    const int share_way = WayOffThePie(left, top, size, on_the_right);
    const int name_way =
        label.Name ? WayOffThePie(name_left, name_top, name_size, on_the_right) : 0;
    x += on_the_right ? std::max(share_way, name_way) : std::min(share_way, name_way);
    font.Print(x + left, y + top, share);
    font.Print(x + name_left, y + name_top, name);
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
        DrawLabel(x, y, label_drop, label, font);
}
