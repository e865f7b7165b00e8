#include "devices/colour_channels.h"
#include "devices/glide/glide_device.h"
#include "devices/texture_choice.h"
#include "gfx/vectors.h"

namespace {

// The channels of a corner's colour or specular, from its lowest byte up.
enum Channel { Alpha, Red, Green, Blue };

// `tint` is 0xAARRGGBB.
float ChannelOf(uint32_t bytes, Channel channel, uint32_t tint = NoTint)
{
    return uint8_t(bytes >> 8 * channel & tint >> 8 * (Blue - channel));
}

// The modes with light take it from the alpha.
constexpr auto own_light = [](const CompatibleVertex& corner, GrVertex& vertex) {
    vertex.A = corner.Intensity();
};

struct OwnColour {
    uint32_t Tint = NoTint;
    bool HasSpecularAlpha = false;

    void operator()(const CompatibleVertex& corner, GrVertex& vertex) const
    {
        const uint32_t alpha = HasSpecularAlpha ? corner.Specular >> 8 : corner.Color;
        vertex.A = ChannelOf(alpha, Alpha, Tint);
        vertex.R = ChannelOf(corner.Color, Red, Tint);
        vertex.G = ChannelOf(corner.Color, Green, Tint);
        vertex.B = ChannelOf(corner.Color, Blue, Tint);
    }
};

// The corner's place in the texture has been divided by its depth already.
struct Divided {
    std::optional<TextureMotion> Motion = {};

    void operator()(const CompatibleVertex& corner, GrVertex& vertex) const
    {
        GrUnitPlace place = {corner.Tu, corner.Tv, corner.Rhw};
        if (Motion) {
            const auto [s, t] =
                MovedPlace(Motion, GlideTextureSide, corner.Tu * corner.Sz, corner.Tv * corner.Sz);
            place = {s * corner.Rhw, t * corner.Rhw, corner.Rhw};
        }
        vertex.Units.fill(place);
    }
};

} // namespace

void GlideDevice::DrawList(
    const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons,
    const auto&... rules)
{
    for (int polygon = 0; sides >= 3 && polygon < polygons; ++polygon, indices += sides)
        Draw(GlideCall::Polygon, Corners(v, indices, sides), rules...);
}

// Every second triangle is turned round, so that all face the same way.
void GlideDevice::DrawZBufLEIndexedTriStrip(
    uint16_t* indices, int n_indices, int, CompatibleVertex* v)
{
    for (int i = 0; i + 2 < n_indices; ++i) {
        uint16_t corners[] = {indices[i], indices[i + 1], indices[i + 2]};
        if (corners[0] == corners[1] || corners[1] == corners[2] || corners[0] == corners[2])
            continue;
        if (i % 2)
            std::swap(corners[0], corners[2]);
        Draw(GlideCall::Triangles, Corners(v, corners, 3), Divided());
    }
}

void GlideDevice::TMapGZBufIndexedPolyList(
    const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, int)
{
    DrawList(v, indices, sides, polygons, own_light, Divided{motion_});
}

void GlideDevice::TMapCGZBufIndexedPolyList(
    const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, int)
{
    DrawList(v, indices, sides, polygons, OwnColour{texture_tint_}, Divided{motion_});
}

void GlideDevice::TMapCGZBufSpecularIndexedPolyList(
    const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, int)
{
    const OwnColour with_specular = {.Tint = texture_tint_, .HasSpecularAlpha = true};
    DrawList(v, indices, sides, polygons, with_specular, Divided{motion_});
}

void GlideDevice::TMapFSZBufIndexedPoly(
    const CompatibleVertex* v, const uint16_t* indices, int sides, const vec3& light, int)
{
    const vec3 pulsed = light * pulse_;
    SetTintedColor(TruncatedColour(255, pulsed.X, pulsed.Y, pulsed.Z));
    DrawList(v, indices, sides, 1, Divided{motion_});
}

void GlideDevice::TMapLEZBufIndexedPolyList(
    const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, int)
{
    DrawList(v, indices, sides, polygons, Divided());
}

void GlideDevice::TMapLEZBufIndexedPolyList(
    const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, int, float bias)
{
    const auto biased = [=](const CompatibleVertex& corner, GrVertex& vertex) {
        constexpr double nearest = 0.001;
        vertex.Oow = float(1 / std::max(1. / corner.Rhw + bias, nearest));
    };
    DrawList(v, indices, sides, polygons, biased, Divided());
}

void GlideDevice::GZBufTintedIndexedPolyList(
    const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, int,
    uint32_t colour)
{
    settings_.SetConstantColor(colour);
    DrawList(v, indices, sides, polygons, own_light);
}

void GlideDevice::CGZBufTintedIndexedPolyList(
    const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, int,
    uint32_t colour)
{
    settings_.SetConstantColor(colour);
    DrawList(v, indices, sides, polygons, OwnColour());
}
