#include "devices/colour_channels.h"
#include "devices/displaced_grid.h"
#include "devices/glide/glide_binding.h"
#include "devices/glide/glide_device.h"
#include "devices/texture_choice.h"

// Each operation names its constant colour, its call, and the rules for what its vertices have
// beside place and depth.

namespace {

using enum GlideCall;

constexpr auto without_depth = [](const auto&, GrVertex& vertex) { vertex.Oow = 1; };

constexpr auto own_colour = [](const VertexG& corner, GrVertex& vertex) {
    vertex.R = corner.R;
    vertex.G = corner.G;
    vertex.B = corner.B;
};

// The modes with light take it from the alpha.
constexpr auto own_light = [](const VertexTG& corner, GrVertex& vertex) {
    vertex.A = corner.Intensity;
};

void SetColour(GrVertex& vertex, uint32_t argb, float factor)
{
    const auto [red, green, blue] = Format888::Unpack(argb);
    vertex.R = red * factor;
    vertex.G = green * factor;
    vertex.B = blue * factor;
}

// Both units get the corner's place in the texture, since either may have the texture.
struct Mapped {
    std::optional<TextureMotion> Motion = {};
    float Scale = 1; // of all three values, which changes no picture

    void operator()(const auto& corner, GrVertex& vertex) const
    {
        const auto [s, t] = MovedPlace(Motion, GlideTextureSide, corner.U, corner.V);
        const float q = corner.Z * Scale;
        vertex.Units.fill({s * q, t * q, q});
    }
};

// One of two textures, scrolled, on a unit.
struct MappedOnUnit {
    int Which, Unit;
    const TextureMotion* Texture; // may be null

    void operator()(const VertexTTF& corner, GrVertex& vertex) const
    {
        const TextureMotion motion = Texture ? *Texture : TextureMotion();
        const float s = motion.ScrollOffsetU * GlideTextureSide + (Which ? corner.U1 : corner.U0);
        const float t = motion.ScrollOffsetV * GlideTextureSide + (Which ? corner.V1 : corner.V0);
        const float q = Which ? corner.W1 : corner.W0;
        vertex.Units[Unit] = {s * q, t * q, q};
    }
};

uint32_t Grey(uint32_t level)
{
    return JoinChannels(255, level, level, level);
}

} // namespace

void GlideDevice::FlatTriangle(const Vertex3D* v, float r, float g, float b)
{
    settings_.SetConstantColor(TruncatedColour(0, r, g, b));
    Draw(Triangles, Corners(v, 3));
}

void GlideDevice::FlatTriangleZbuf(const Vertex3D* v, float r, float g, float b)
{
    FlatTriangle(v, r, g, b);
}

void GlideDevice::FlatPoly(const Vertex3D* v, int n, float r, float g, float b)
{
    SetTintedColor(TruncatedColour(0, r, g, b));
    Draw(PlanarPolygon, Corners(v, n), without_depth);
}

void GlideDevice::FlatPolyZBuf(const Vertex3D* v, int n, float r, float g, float b)
{
    SetTintedColor(TruncatedColour(0, r, g, b));
    Draw(PlanarPolygon, Corners(v, n));
}

void GlideDevice::FlatPolyZBufClear(const Vertex3D* v, int n, float r, float g, float b)
{
    SetTintedColor(TruncatedColour(0, r, g, b));
    Draw(Polygon, Corners(v, n));
}

void GlideDevice::GTriangle(const VertexG* v)
{
    Draw(Triangles, Corners(v, 3), own_colour, without_depth);
}

void GlideDevice::GTriangleZBuf(const VertexG* v)
{
    Draw(Triangles, Corners(v, 3), own_colour);
}

void GlideDevice::GPoly(const VertexG* v, int n)
{
    Draw(Polygon, Corners(v, n), own_colour, without_depth);
}

void GlideDevice::GPolyZBuf(const VertexG* v, int n)
{
    Draw(Polygon, Corners(v, n), own_colour);
}

void GlideDevice::TmapLEPoly(const VertexT* v, int n)
{
    TmapZbufLEPoly(v, n);
}

void GlideDevice::TmapZbufLEPoly(const VertexT* v, int n)
{
    Draw(Polygon, Corners(v, n), Mapped{motion_});
}

// The units' values are brought into the range in which a board has its precision.
void GlideDevice::TmapZbufLEPolyBig(const VertexT* v, int n)
{
    constexpr float largest_q = 0.9f;
    float nearest = 0;
    for (const VertexT& corner : Corners(v, n))
        nearest = std::max(nearest, corner.Z);
    if (nearest > 0)
        Draw(Polygon, Corners(v, n), Mapped{motion_, largest_q / nearest});
}

void GlideDevice::TmapZbufLEAlphaPoly(const VertexTA* v, int n)
{
    const auto own_alpha = [](const VertexTA& corner, GrVertex& vertex) { vertex.A = corner.A; };
    Draw(Polygon, Corners(v, n), own_alpha, Mapped{motion_});
}

void GlideDevice::TmapZbufLEPolyConstantAlpha(const VertexT* v, int n, uint32_t argb)
{
    const auto pulsed = [&](const VertexT&, GrVertex& vertex) { SetColour(vertex, argb, pulse_); };
    settings_.SetConstantColor(argb);
    Draw(Polygon, Corners(v, n), pulsed, Mapped());
}

// The corners go clockwise from the upper left. The left and upper edges move in by half a pixel.
void GlideDevice::TmapZbufLEPolyNoDitherTint(const VertexT* v, int n)
{
    constexpr float inward_x[] = {0.5, 0, 0, 0.5}, inward_y[] = {0.5, 0.5, 0, 0};
    constexpr float short_of_edge = 0.00001f;
    if (n < 4 || !current_[0])
        return;
    const int longer_side = std::max(current_[0]->Width, current_[0]->Height);
    const float texel = motion_ ? 1 : GlideTextureSide / longer_side;
    const auto in_texels = [&](const VertexT& corner, GrVertex& vertex) {
        const float dx = inward_x[&corner - v], dy = inward_y[&corner - v];
        const auto [s, t] = MovedPlace(motion_, GlideTextureSide, corner.U, corner.V);
        vertex.X += dx;
        vertex.Y += dy;
        vertex.Units.fill(
            {(s * corner.Z + dx) * texel - short_of_edge,
             (t * corner.Z + dy) * texel - short_of_edge, corner.Z});
    };
    Draw(ClippedPolygon, Corners(v, 4), in_texels);
}

void GlideDevice::TmapZbufFSPoly(const VertexT* v, int n, float light)
{
    const uint32_t level = TruncatedChannel(light * pulse_);
    SetTintedColor(Grey(level ? level : 255));
    Draw(Polygon, Corners(v, n), Mapped{motion_});
}

void GlideDevice::TmapZbufGPoly(const VertexTG* v, int n)
{
    const auto pulsed_or_tinted = [&](const VertexTG& corner, GrVertex& vertex) {
        if (texture_tint_ == NoTint)
            vertex.A = corner.Intensity * pulse_;
        else
            SetColour(vertex, texture_tint_, corner.Intensity / 255 * pulse_);
    };
    if (has_fancy_gouraud_)
        Draw(Polygon, Corners(v, n), pulsed_or_tinted, Mapped{motion_});
    else
        Draw(Polygon, Corners(v, n), own_light, Mapped());
}

void GlideDevice::TmapZbufFSIndexedQuad(const IndexedTVertex* i, const ScreenVertex* v, float light)
{
    SetTintedColor(Grey(RoundedChannel(light)));
    Draw(Triangles, QuadCorners(i, v), Mapped());
}

void GlideDevice::TmapZbufGIndexedQuad(const IndexedTVertex* i, const ScreenVertex* v)
{
    Draw(Triangles, QuadCorners(i, v), own_light, Mapped());
}

void GlideDevice::TmapBlit(int x1, int x2, int y1, int y2, TextureMap* texture)
{
    TmapBlit(float(x1), x2 + 1.f, float(y1), y2 + 1.f, 1, texture, true);
}

void GlideDevice::TmapBlit(
    float x1, float x2, float y1, float y2, float z, TextureMap* texture, int clip)
{
    SetTextureMode(texture, DrawBlit, nullptr);
    constexpr float first = 0.5;
    float u_scale, v_scale;
    (texture ? texture : current_[0])->GetTextureMapScales(u_scale, v_scale);
    const float last_u = first + u_scale, last_v = first + v_scale;
    const VertexT corners[] = {
        {x1, y1, z, first, first},
        {x1, y2, z, first, last_v},
        {x2, y2, z, last_u, last_v},
        {x2, y1, z, last_u, first}};
    Draw(clip ? ClippedPolygon : Polygon, corners, Mapped());
}

// A board with one unit shows the first texture alone.
void GlideDevice::TmapZbufClearLETwoTexturesPoly(const VertexTTF* v, int n)
{
    Draw(Polygon, Corners(v, n), MappedOnUnit{0, 0, current_[0]}, MappedOnUnit{1, 1, current_[1]});
}

void GlideDevice::TmapZbufLETwoTexturesPolyConstantAlpha(const VertexTTF* v, int n, uint8_t alpha)
{
    settings_.SetConstantColor(JoinChannels(alpha, 255, 255, 255));
    TmapZbufClearLETwoTexturesPoly(v, n);
}

void GlideDevice::TmapZbufClearLETwoTexturesAlphaFogPoly(const VertexTTF* v, int n)
{
    const auto own_fog = [](const VertexTTF& corner, GrVertex& vertex) { vertex.A = corner.Fog; };
    const MappedOnUnit first = {0, 0, current_[0]};
    if (memory_.Units() == 2 || !current_[1])
        return Draw(Polygon, Corners(v, n), own_fog, first, MappedOnUnit{1, 1, current_[1]});

    // With one unit a second pass lightens the first, and only that one has fog.
    GlideTexture &under = CurrentPicture(0), &over = CurrentPicture(1);
    grFogMode(GrFog::Off);
    under.PullIntoTextureMemory(0);
    Draw(Polygon, Corners(v, n), own_fog, first);

    over.PullIntoTextureMemory(0);
    vertices_.Fill(Corners(v, n), own_fog, MappedOnUnit{1, 0, current_[1]});
    settings_.SetAlphaBlendFunction(
        {GrBlend::OneMinusDestinationColour, GrBlend::One, GrBlend::One, GrBlend::Zero});
    if (fogs_)
        grFogMode(GrFog::ByAlpha);
    MakeSource(0, over, true);
    vertices_.Draw(Polygon);

    under.PullIntoTextureMemory(0);
    MakeSource(0, under, true);
    settings_.SetAlphaBlendFunction(NoBlending);
}

void GlideDevice::DrawDisplacementMesh(
    const vec3& origin, const vec3& column_step, const vec3& row_step, unsigned height_stride,
    const uint8_t* heights, const float* uv, unsigned uv_stride, const vec3* offsets, int columns,
    int rows, float centre_x, float centre_y)
{
    if (columns < 2 || rows < 2)
        return;
    const DisplacedGrid grid = {origin,  column_step, row_step,  height_stride,
                                heights, uv,          uv_stride, offsets};
    std::vector<VertexT> above(columns), row(columns);
    for (int r = 0; r < rows; ++r) {
        for (int c = 0; c < columns; ++c) {
            const auto [point, u, v] = grid.At(r, c);
            const float q = 1 / point.Z;
            row[c] = {point.X * q + centre_x, point.Y * q + centre_y, q, u, v};
        }
        for (int c = 0; r > 0 && c + 1 < columns; ++c) {
            Draw(Triangles, std::array{row[c], above[c + 1], above[c]}, Mapped());
            Draw(Triangles, std::array{row[c + 1], above[c + 1], row[c]}, Mapped());
        }
        std::swap(above, row);
    }
}
