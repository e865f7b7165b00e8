#include "devices/board/board_triangles.h"

#include "devices/board/board_pixels.h"
#include "gfx/pixel_loops.h"

#include <cmath>

namespace {

// All that a corner has beside its place, so that one loop serves for all of it.
enum Value { Depth, Red, Green, Blue, Alpha, Fog, FirstTexture, ValueCount = FirstTexture + 6 };
using Values = std::array<float, ValueCount>;

Values ValuesOf(const BoardCorner& corner, const BoardState& state)
{
    // Where there is no texture, its place may hold anything.
    const TexturePlace first = state.Textures[0] ? corner.Texture[0] : TexturePlace();
    const TexturePlace second = state.Textures[1] ? corner.Texture[1] : TexturePlace();
    return {corner.Depth, corner.Red, corner.Green, corner.Blue, corner.Alpha, corner.Fog,
            first.SQ,     first.TQ,   first.Q,      second.SQ,   second.TQ,    second.Q};
}

TexturePlace PlaceIn(const Values& values, int texture)
{
    const float* const place = &values[FirstTexture + 3 * texture];
    return {place[0], place[1], place[2]};
}

bool IsSound(const BoardCorner& corner, const Values& values)
{
    return std::isfinite(corner.X) && std::isfinite(corner.Y) &&
           std::ranges::all_of(values, [](float value) { return std::isfinite(value); }) &&
           PlaceIn(values, 0).Q > 0 && PlaceIn(values, 1).Q > 0;
}

// What is no number gives the lower bound.
float Held(float value, float least, float most)
{
    return value > least ? std::min(value, most) : least;
}

int Channel(float value)
{
    return int(Held(value, 0, 255) + 0.5f);
}

int TexelAt(float part, int size, bool clamps)
{
    // A picture of its own size has pixel centres on the edges of texels: rounding must not decide.
    constexpr float nudge = 1 / 256.f, far = 1 << 30;
    const float place = Held(part * size + nudge, -far, far);
    const int texel = int(place) - (place < int(place));
    if (unsigned(texel) < unsigned(size))
        return texel;
    return clamps ? std::clamp(texel, 0, size - 1) : (texel % size + size) % size;
}

Rgba Sample(const BoardTexture& texture, int texel_size, const TexturePlace& place)
{
    const float depth = 1 / place.Q;
    const int x = TexelAt(place.SQ * depth, texture.Width, texture.ClampsS);
    const int y = TexelAt(place.TQ * depth, texture.Height, texture.ClampsT);
    const uint8_t* const texel = texture.Texels + y * texture.Pitch + x * texel_size;
    return LoadPixel(texture.Format, texel, texture.Palette);
}

bool Passes(Comparison test, uint32_t value, uint32_t other)
{
    switch (test) {
    case Comparison::Less:
        return value < other;
    case Comparison::LessOrEqual:
        return value <= other;
    case Comparison::Greater:
        return value > other;
    default:
        return true;
    }
}

Rgba InFog(const Rgba& colour, const Rgba& fog, float thickness)
{
    const int part = Channel(255 * thickness);
    const auto mix = [part](int clear, int foggy) {
        return (clear * (255 - part) + foggy * part + 127) / 255;
    };
    return {
        mix(colour.Red, fog.Red), mix(colour.Green, fog.Green), mix(colour.Blue, fog.Blue),
        colour.Alpha};
}

// The factor for each channel.
Rgba Weights(BlendFactor factor, const Rgba& source, const Rgba& destination)
{
    const auto all = [](int weight) { return Rgba{weight, weight, weight}; };
    switch (factor) {
    case BlendFactor::Zero:
        return all(0);
    case BlendFactor::SourceAlpha:
        return all(source.Alpha);
    case BlendFactor::InverseSourceAlpha:
        return all(255 - source.Alpha);
    case BlendFactor::SourceColour:
        return source;
    case BlendFactor::DestinationColour:
        return destination;
    case BlendFactor::InverseDestinationColour:
        return {255 - destination.Red, 255 - destination.Green, 255 - destination.Blue};
    default:
        return all(255);
    }
}

Rgba Blended(const BoardState& state, const Rgba& source, const Rgba& destination)
{
    const Rgba of_source = Weights(state.Source, source, destination);
    const Rgba of_destination = Weights(state.Destination, source, destination);
    const auto sum = [&](int Rgba::*channel) {
        const int weighted =
            source.*channel * of_source.*channel + destination.*channel * of_destination.*channel;
        return std::min((weighted + 127) / 255, 255);
    };
    return {sum(&Rgba::Red), sum(&Rgba::Green), sum(&Rgba::Blue)};
}

struct Span {
    int X, Y, Length;
    Values First, Step; // at its first pixel, and from one to the next
};

// The depth test goes first: a hidden pixel ends as it would, and costs less.
PIXEL_LOOP void FillSpan(const BoardState& state, const Span& span)
{
    const SurfaceFormat format = state.Screen->Format;
    const int pixel_size = BytesPerPixel(format);
    uint8_t* const pixels = state.Screen->At(span.X, span.Y);

    const SurfaceFormat depth_format = state.DepthBuffer ? state.DepthBuffer->Format : format;
    const int depth_size = BytesPerPixel(depth_format);
    uint8_t* const depths = state.DepthBuffer ? state.DepthBuffer->At(span.X, span.Y) : nullptr;

    std::array<int, 2> texel_sizes{};
    for (int unit = 0; unit < 2; ++unit)
        if (state.Textures[unit])
            texel_sizes[unit] = BytesPerPixel(state.Textures[unit]->Format);
    const bool blends = state.Source != BlendFactor::One || state.Destination != BlendFactor::Zero;

    constexpr Rgba white = {255, 255, 255};
    TexelPair texels = {white, white};
    for (int i = 0; i < span.Length; ++i) {
        const auto value = [&](int which) { return span.First[which] + span.Step[which] * i; };
        const float depth = state.HasReciprocalDepths ? 1 / value(Depth) : value(Depth);
        const uint32_t depth_word = DepthWord(depth_format, depth);
        if (depths &&
            !Passes(state.DepthTest, depth_word, LoadDepth(depth_format, depths + i * depth_size)))
            continue;

        for (int unit = 0; unit < 2; ++unit)
            if (const int place = FirstTexture + 3 * unit; texel_sizes[unit])
                texels[unit] = Sample(
                    *state.Textures[unit], texel_sizes[unit],
                    {value(place), value(place + 1), value(place + 2)});
        Rgba colour = {
            Channel(value(Red)), Channel(value(Green)), Channel(value(Blue)),
            Channel(value(Alpha))};
        if (state.Colour)
            colour = state.Colour(colour, texels);
        if (!Passes(state.AlphaTest, colour.Alpha, state.AlphaReference))
            continue;
        if (state.Fog)
            colour = InFog(colour, state.FogColour, state.Fog(depth, value(Fog)));

        uint8_t* const pixel = pixels + i * pixel_size;
        if (blends)
            colour = Blended(state, colour, LoadPixel(format, pixel, nullptr));
        StorePixel(format, pixel, colour);
        if (depths && state.WritesDepth)
            StoreDepth(depth_format, depths + i * depth_size, depth_word);
    }
}

// The first column or row whose centre is not before this place.
int FirstPixelFrom(double place)
{
    return WholePixels(std::ceil(place - 0.5));
}

// Both triangles at an edge name its ends in this order, so they get the very same column.
int ColumnOfEdge(const BoardCorner& upper, const BoardCorner& lower, double y)
{
    const double part = (y - upper.Y) / (double(lower.Y) - upper.Y);
    return FirstPixelFrom(upper.X + part * (double(lower.X) - upper.X));
}

} // namespace

double SignedArea(const BoardCorner& a, const BoardCorner& b, const BoardCorner& c)
{
    return (double(b.X) - a.X) * (double(c.Y) - a.Y) - (double(c.X) - a.X) * (double(b.Y) - a.Y);
}

void FillTriangle(
    const BoardState& state, const BoardCorner& a, const BoardCorner& b, const BoardCorner& c)
{
    const Values at_a = ValuesOf(a, state), at_b = ValuesOf(b, state), at_c = ValuesOf(c, state);
    const double area = SignedArea(a, b, c);
    if (!IsSound(a, at_a) || !IsSound(b, at_b) || !IsSound(c, at_c) || area == 0)
        return;

    // How each value changes from pixel to pixel.
    std::array<double, ValueCount> across, down;
    Span span;
    for (int i = 0; i < ValueCount; ++i) {
        const double to_b = (double(at_b[i]) - at_a[i]) / area;
        const double to_c = (double(at_c[i]) - at_a[i]) / area;
        across[i] = to_b * (double(c.Y) - a.Y) - to_c * (double(b.Y) - a.Y);
        down[i] = to_c * (double(b.X) - a.X) - to_b * (double(c.X) - a.X);
        span.Step[i] = float(across[i]);
    }

    std::array corners = {&a, &b, &c};
    std::ranges::sort(corners, {}, &BoardCorner::Y);
    const BoardCorner &top = *corners[0], &middle = *corners[1], &bottom = *corners[2];

    const Area screen = state.Screen->Extent();
    const Area window = Intersection(screen, state.Window.value_or(screen));
    const int end_row = std::min(FirstPixelFrom(bottom.Y), window.Y + window.Height);
    for (span.Y = std::max(FirstPixelFrom(top.Y), window.Y); span.Y < end_row; ++span.Y) {
        const double y = span.Y + 0.5;
        const int long_side = ColumnOfEdge(top, bottom, y);
        const int short_side =
            y < middle.Y ? ColumnOfEdge(top, middle, y) : ColumnOfEdge(middle, bottom, y);
        span.X = std::max(std::min(long_side, short_side), window.X);
        span.Length = std::min(std::max(long_side, short_side), window.X + window.Width) - span.X;
        if (span.Length <= 0)
            continue;
        for (int i = 0; i < ValueCount; ++i)
            span.First[i] = float(at_a[i] + across[i] * (span.X + 0.5 - a.X) + down[i] * (y - a.Y));
        FillSpan(state, span);
    }
}
