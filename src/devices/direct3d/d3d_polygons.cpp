#include "devices/colour_channels.h"
#include "devices/direct3d/d3d_device.h"
#include "devices/given_corners.h"
#include "devices/scene_view.h"
#include "devices/texture_choice.h"

#include <ranges>

// Each polygon is a fan whose corners are made by one loop. An operation says how z becomes a depth
// and how u and v are taken, and paints what it has of colour and specular.

enum class D3DDevice::Depth {
    Flat,
    Blit,
    Far,
    Reciprocal,
    Plain,
    Direct,
    Inverse,
    Clamped,
    Capped,
};

// A moving texture is scrolled, or turned about its middle as well.
enum class D3DDevice::Places { Kept, AsGiven, Scrolled, Turned };

namespace {

// The place in the first texture, which is the only one that shows.
std::pair<float, float> PlaceOf(const auto& v)
{
    if constexpr (requires { v.U; })
        return {v.U, v.V};
    else if constexpr (requires { v.U0; })
        return {v.U0, v.V0};
    else
        return {};
}

uint32_t RoundedColour(uint32_t alpha, float r, float g, float b)
{
    return JoinChannels(alpha, RoundedChannel(r), RoundedChannel(g), RoundedChannel(b));
}

// The specular colour that says how clear the air is at a depth.
uint32_t FogAt(float depth)
{
    constexpr float steps = 256;
    const uint32_t clearness =
        depth >= 0 ? FogCoeffTable[size_t(std::nearbyint(std::min(depth, 1.f) * steps))] : 255;
    return clearness << 24;
}

constexpr uint32_t no_fog = 0xFF000000;

auto Painted(uint32_t colour)
{
    return [colour](D3DTLVERTEX& corner, const auto&) { corner.Color = colour; };
}

constexpr auto unpainted = [](D3DTLVERTEX&, const auto&) {};

void PaintAsGiven(D3DTLVERTEX& corner, const VertexG& v)
{
    corner.Color = RoundedColour(0, v.R, v.G, v.B);
}

} // namespace

// Gives sz and rhw.
std::pair<float, float> D3DDevice::DepthOf(Depth form, float z)
{
    const float scaled = z * 65536;
    switch (form) {
    case Depth::Flat:
        return {Nearest, 1};
    case Depth::Blit:
        return {Nearest, Farthest};
    case Depth::Far:
        return {Farthest, Nearest};
    case Depth::Reciprocal:
        return {1 / scaled, scaled};
    case Depth::Plain:
        return {scaled, 1 / scaled};
    case Depth::Direct:
        return {z, 1 / z};
    case Depth::Inverse:
        return {1 / z, z};
    case Depth::Clamped:
        return {std::min(1 / z, Farthest), z};
    case Depth::Capped:
        return {1 / z, std::min(z, MaxZValue)};
    }
    return {};
}

void D3DDevice::DrawFan(const auto& given, Depth depth, Places places, auto paint)
{
    if (std::size(given) < 3)
        return;
    const bool turns = places == Places::Turned && TextureIsMoving();
    const auto turn = turns ? std::optional(motion_) : std::nullopt;
    const std::span<D3DTLVERTEX> corners = VertexList(std::size(given));
    for (size_t i = 0; i < corners.size(); ++i) {
        const auto& v = given[i];
        D3DTLVERTEX& corner = corners[i];
        corner.Sx = v.X;
        corner.Sy = v.Y;
        std::tie(corner.Sz, corner.Rhw) = DepthOf(depth, v.Z);
        if (places != Places::Kept) {
            const auto [s, t] = PlaceOf(v);
            const auto [tu, tv] = MovedPlace(turn, 1, s, t);
            corner.Tu = tu;
            corner.Tv = tv;
        }
        if (places == Places::Scrolled)
            Scroll(corner);
        paint(corner, v);
    }
    Draw(D3DPT_TRIANGLEFAN, corners);
}

// Tinted and opaque, it becomes the constant colour.
uint32_t D3DDevice::TakeConstantColour(float r, float g, float b)
{
    return constant_colour_ = (RoundedColour(0, r, g, b) & device_tint_) | OpaqueAlpha;
}

void D3DDevice::TmapBlit(int x1, int x2, int y1, int y2, TextureMap* texture)
{
    // Here the last column and row belong to the rectangle.
    TmapBlit(float(x1), x2 + 1.f, float(y1), y2 + 1.f, 1, texture, 1);
}

void D3DDevice::TmapBlit(float x1, float x2, float y1, float y2, float, TextureMap* texture, int)
{
    SetTextureMode(texture, DrawBlit, nullptr);
    const VertexT v[] = {
        {x1, y1, 0, 0, 0}, {x1, y2, 0, 0, 1}, {x2, y2, 0, 1, 1}, {x2, y1, 0, 1, 0}};
    DrawFan(v, Depth::Blit, Places::AsGiven, Painted(constant_colour_));
}

void D3DDevice::FlatTriangle(const Vertex3D* v, float r, float g, float b)
{
    FlatPoly(v, 3, r, g, b);
}

void D3DDevice::FlatTriangleZbuf(const Vertex3D* v, float r, float g, float b)
{
    FlatPolyZBuf(v, 3, r, g, b);
}

void D3DDevice::FlatPoly(const Vertex3D* v, int n, float r, float g, float b)
{
    DrawFan(Corners(v, n), Depth::Flat, Places::Kept, Painted(TakeConstantColour(r, g, b)));
}

void D3DDevice::FlatPolyZBuf(const Vertex3D* v, int n, float r, float g, float b)
{
    DrawFan(Corners(v, n), Depth::Reciprocal, Places::Kept, Painted(TakeConstantColour(r, g, b)));
}

void D3DDevice::FlatPolyZBufClear(const Vertex3D* v, int n, float r, float g, float b)
{
    const auto reversed = Corners(v, n) | std::views::reverse;
    DrawFan(reversed, Depth::Far, Places::Kept, Painted(RoundedColour(0, r, g, b)));
}

void D3DDevice::GTriangle(const VertexG* v)
{
    DrawFan(Corners(v, 3), Depth::Flat, Places::Kept, unpainted);
}

void D3DDevice::GPoly(const VertexG* v, int n)
{
    DrawFan(Corners(v, n), Depth::Flat, Places::Kept, PaintAsGiven);
}

void D3DDevice::GPolyZBuf(const VertexG* v, int n)
{
    DrawFan(Corners(v, n), Depth::Reciprocal, Places::Kept, PaintAsGiven);
}

void D3DDevice::TmapLEPoly(const VertexT* v, int n)
{
    DrawFan(Corners(v, n), Depth::Direct, Places::AsGiven, [](D3DTLVERTEX& corner, const VertexT&) {
        corner.Specular = no_fog;
    });
}

void D3DDevice::TmapZbufLEPoly(const VertexT* v, int n)
{
    DrawFan(Corners(v, n), Depth::Clamped, Places::Turned, [](D3DTLVERTEX& corner, const VertexT&) {
        corner.Color = White;
        corner.Specular = FogAt(corner.Sz);
    });
}

void D3DDevice::TmapZbufLEAlphaPoly(const VertexTA* v, int n)
{
    DrawFan(
        Corners(v, n), Depth::Direct, Places::Scrolled,
        [](D3DTLVERTEX& corner, const VertexTA& from) {
            corner.Color = WhiteWithAlpha(TruncatedChannel(from.A));
        });
}

void D3DDevice::TmapZbufLEPolyConstantAlpha(const VertexT* v, int n, uint32_t abgr)
{
    const auto [blue, green, red] = Format888::Unpack(abgr);
    const uint32_t colour = JoinChannels(abgr >> 24, red, green, blue);
    DrawFan(
        Corners(v, n), Depth::Capped, Places::AsGiven,
        [colour](D3DTLVERTEX& corner, const VertexT&) {
            corner.Color = colour;
            corner.Specular = no_fog;
        });
}

void D3DDevice::TmapZbufLEPolyNoDitherTint(const VertexT* v, int n)
{
    const auto in_parts = [](VertexT corner) {
        corner.U /= 255;
        corner.V /= 255;
        return corner;
    };
    const auto quad = Corners(v, std::min(n, 4)) | std::views::transform(in_parts);
    const Depth depth = TextureIsMoving() ? Depth::Flat : Depth::Blit;
    DrawFan(quad, depth, Places::Turned, Painted(constant_colour_));
}

void D3DDevice::TmapZbufFSPoly(const VertexT* v, int n, float light)
{
    const uint32_t colour = TakeConstantColour(light, light, light);
    DrawFan(Corners(v, n), Depth::Reciprocal, Places::AsGiven, Painted(colour));
}

void D3DDevice::TmapZbufGPoly(const VertexTG* v, int n)
{
    const float pulse = lights_fancily_ ? motion_.PulseIntensity : 1;
    const bool has_tint = lights_fancily_ && tint_ != White;
    const auto paint = [&](D3DTLVERTEX& corner, const VertexTG& from) {
        const float light = from.Intensity * pulse;
        const auto tinted = [&](int channel) { return from.Intensity * channel / 255 * pulse; };
        const auto [red, green, blue] = Format888::Unpack(tint_);
        corner.Color = has_tint ? RoundedColour(0, tinted(red), tinted(green), tinted(blue))
                                : RoundedColour(255, light, light, light) & device_tint_;
    };
    DrawFan(
        Corners(v, n), Depth::Reciprocal, lights_fancily_ ? Places::Turned : Places::AsGiven,
        paint);
}

void D3DDevice::TmapZbufGIndexedQuad(const IndexedTVertex* i, const ScreenVertex* v)
{
    DrawFan(QuadCorners(i, v), Depth::Plain, Places::AsGiven, unpainted);
}

void D3DDevice::TmapZbufFSIndexedQuad(const IndexedTVertex* i, const ScreenVertex* v, float light)
{
    const uint32_t colour = TakeConstantColour(light, light, light);
    DrawFan(QuadCorners(i, v), Depth::Plain, Places::AsGiven, Painted(colour));
}

void D3DDevice::TmapZbufClearLETwoTexturesPoly(const VertexTTF* v, int n)
{
    DrawFan(Corners(v, n), Depth::Clamped, Places::Scrolled, Painted(White));
}

void D3DDevice::TmapZbufLETwoTexturesPolyConstantAlpha(const VertexTTF* v, int n, uint8_t alpha)
{
    DrawFan(Corners(v, n), Depth::Inverse, Places::Scrolled, Painted(WhiteWithAlpha(alpha)));
}

// A sky: its fan starts at the screen's upper left corner, or else at the upper right.
void D3DDevice::TmapZbufClearLETwoTexturesAlphaFogPoly(const VertexTTF* v, int n)
{
    const std::span given = Corners(v, n);
    auto start = std::ranges::find_if(given, [](auto& at) { return at.X < 0.5f && at.Y < 0.5f; });
    if (start == given.end())
        start = std::ranges::find_if(
            given, [](auto& at) { return at.X > Width - 0.5f && at.Y < 0.5f; });
    const size_t first = start - given.begin(); // without either, once round to the first corner
    const auto sky = std::views::iota(first, first + given.size()) |
                     std::views::transform([&](size_t i) { return given[i % given.size()]; });

    DrawFan(sky, Depth::Far, Places::Scrolled, [](D3DTLVERTEX& corner, auto& from) {
        corner.Rhw = from.W0;
        corner.Color = White;
        corner.Specular = TruncatedChannel(255 - from.Fog) << 24;
    });
}
