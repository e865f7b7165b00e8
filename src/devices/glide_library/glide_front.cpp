#include "devices/glide_library/glide_front.h"

#include "devices/board/graphics_board.h"
#include "platform/os_window.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace {

constexpr float fog_entries_a_doubling = 4;

const std::map<GrResolution, platform::Size> screen_sizes = {
    {GrResolution::R320x240, {320, 240}}, {GrResolution::R512x384, {512, 384}},
    {GrResolution::R640x400, {640, 400}}, {GrResolution::R640x480, {640, 480}},
    {GrResolution::R800x600, {800, 600}},
};

const std::map<GrTest, Comparison> comparisons = {
    {GrTest::Less, Comparison::Less},
    {GrTest::LessOrEqual, Comparison::LessOrEqual},
    {GrTest::Greater, Comparison::Greater},
    {GrTest::Always, Comparison::Always},
};

// But for OppositeColour, which depends on the side.
const std::map<GrBlend, BlendFactor> blend_factors = {
    {GrBlend::Zero, BlendFactor::Zero},
    {GrBlend::SourceAlpha, BlendFactor::SourceAlpha},
    {GrBlend::One, BlendFactor::One},
    {GrBlend::OneMinusSourceAlpha, BlendFactor::InverseSourceAlpha},
    {GrBlend::OneMinusDestinationColour, BlendFactor::InverseDestinationColour},
};

BlendFactor FactorOf(GrBlend blend, BlendFactor opposite_colour)
{
    return blend == GrBlend::OppositeColour ? opposite_colour : blend_factors.at(blend);
}

bool AlphaCounts(const BoardState& state)
{
    const auto is_alpha = [](BlendFactor factor) {
        return factor == BlendFactor::SourceAlpha || factor == BlendFactor::InverseSourceAlpha;
    };
    return state.AlphaTest != Comparison::Always || is_alpha(state.Source) ||
           is_alpha(state.Destination);
}

float OnScreen(float coordinate)
{
    return coordinate > GlideCoordinateOffset / 2 ? coordinate - GlideCoordinateOffset : coordinate;
}

} // namespace

void GlideFront::grGlideInit()
{
    *this = {};
    for (const uint32_t memory : TheBoard.Profile.TextureUnits)
        units_.emplace_back().Memory.resize(memory);
    state_.HasReciprocalDepths = true;
    state_.Colour = [this](const Rgba& corners, const TexelPair& texels) {
        return combines_.Of(corners, texels);
    };
}

bool GlideFront::grSstQueryHardware(GrHardware* hardware)
{
    *hardware = {TheBoard.Profile.BoardType, TheBoard.Profile.ChipRevision, int(units_.size())};
    for (int unit = 0; unit < std::min(hardware->TextureUnits, MostTextureUnits); ++unit)
        hardware->UnitMemory[unit] = grTexMaxAddress(unit);
    return true;
}

bool GlideFront::grSstWinOpen(void*, GrResolution resolution, int, int, int, int, int)
{
    const auto [width, height] = screen_sizes.at(resolution);
    front_ = back_ = BoardSurface(width, height, SurfaceFormat::Rgb565);
    depths_ = BoardSurface(width, height, SurfaceFormat::Depth16);
    depths_.FillDepth(depths_.Extent(), 1);
    front_.Show();
    return true;
}

void GlideFront::grClipWindow(int min_x, int min_y, int max_x, int max_y)
{
    state_.Window = AreaBetween(min_x, min_y, max_x, max_y);
}

void GlideFront::grBufferClear(uint32_t colour, uint8_t, uint16_t depth)
{
    const Area window = state_.Window.value_or(depths_.Extent());
    Buffer(render_buffer_).Fill(window, Rgba::FromArgb(colour));
    if (depth_mode_ == GrDepthMode::On && state_.WritesDepth)
        depths_.FillDepth(window, float(depth) / GlideFarthestDepth);
    if (render_buffer_ == GrBuffer::Front)
        front_.Show();
}

void GlideFront::grBufferSwap(int)
{
    std::swap(front_, back_);
    front_.Show();
}

bool GlideFront::grLfbLock(GrLock, GrBuffer buffer, GrLockFormat, int, bool, GrLfbInfo_t* info)
{
    info->Pixels = Buffer(buffer).Pixels.data();
    info->StrideInBytes = Buffer(buffer).Pitch;
    return true;
}

void GlideFront::grColorCombine(
    GrFunction function, GrFactor factor, GrLocal local, GrOther other, bool)
{
    combines_.Colour = {{function, factor}, local, other};
}

void GlideFront::grAlphaCombine(
    GrFunction function, GrFactor factor, GrLocal local, GrOther other, bool)
{
    combines_.Alpha = {{function, factor}, local, other};
}

void GlideFront::grAlphaTestFunction(GrTest test)
{
    state_.AlphaTest = comparisons.at(test);
}

// The screen keeps no alpha.
void GlideFront::grAlphaBlendFunction(GrBlend source, GrBlend destination, GrBlend, GrBlend)
{
    state_.Source = FactorOf(source, BlendFactor::DestinationColour);
    state_.Destination = FactorOf(destination, BlendFactor::SourceColour);
}

void GlideFront::grDepthBufferFunction(GrTest test)
{
    state_.DepthTest = comparisons.at(test);
}

void GlideFront::grFogMode(GrFog fog)
{
    if (fog == GrFog::ByAlpha)
        state_.Fog = [](float, float alpha) { return alpha / 255; };
    else if (fog == GrFog::ByTable)
        state_.Fog = [this](float depth, float) { return FogAt(depth * GlideFarthestDepth); };
    else
        state_.Fog = nullptr;
}

void GlideFront::grFogTable(const uint8_t* table)
{
    std::copy_n(table, fog_table_.size(), fog_table_.begin());
}

void GlideFront::guFogGenerateExp(uint8_t* table, float density)
{
    for (size_t i = 0; i < fog_table_.size(); ++i) {
        const float depth = std::exp2(i / fog_entries_a_doubling);
        table[i] = uint8_t(std::clamp(255 * (1 - std::exp(-density * depth)), 0.f, 255.f));
    }
}

// Between two entries of the table the fog goes evenly from one to the other.
float GlideFront::FogAt(float depth) const
{
    const float last = float(fog_table_.size() - 1);
    const float place = depth > 1 ? std::min(fog_entries_a_doubling * std::log2(depth), last) : 0;
    const float below = std::floor(place), above = std::ceil(place);
    return std::lerp(fog_table_[size_t(below)], fog_table_[size_t(above)], place - below) / 255.f;
}

void GlideFront::grDrawTriangle(const GrVertex* a, const GrVertex* b, const GrVertex* c)
{
    const GrVertex* const vertices[] = {a, b, c};
    DrawFan(3, [&](int i) -> const GrVertex& { return *vertices[i]; });
}

void GlideFront::grDrawPolygon(int n, const int* indices, const GrVertex* vertices)
{
    DrawFan(n, [=](int i) -> const GrVertex& { return vertices[indices[i]]; });
}

void GlideFront::guDrawPolygonVertexListWithClip(int n, const GrVertex* vertices)
{
    DrawFan(n, [=](int i) -> const GrVertex& { return vertices[i]; });
}

BoardCorner GlideFront::CornerOf(const GrVertex& vertex) const
{
    BoardCorner corner = {
        .X = OnScreen(vertex.X),
        .Y = OnScreen(vertex.Y),
        .Depth = vertex.Oow * GlideFarthestDepth,
        .Red = vertex.R,
        .Green = vertex.G,
        .Blue = vertex.B,
        .Alpha = vertex.A,
        .Fog = vertex.A,
        .Texture = {}};
    for (int unit = 0; unit < MostTextureUnits; ++unit)
        if (const auto& texture = state_.Textures[unit]) {
            const float texels = std::max(texture->Width, texture->Height) / GlideTextureSide;
            const auto& [sow, tow, oow] = vertex.Units[unit];
            corner.Texture[unit] = {
                sow * texels / texture->Width, tow * texels / texture->Height, oow};
        }
    return corner;
}

void GlideFront::DrawFan(int n, const std::function<const GrVertex&(int)>& vertex)
{
    state_.Screen = &Buffer(render_buffer_);
    state_.DepthBuffer = depth_mode_ == GrDepthMode::On ? &depths_ : nullptr;

    // The corners' values for a unit that isn't read may be anything.
    for (int unit = 0; unit < MostTextureUnits; ++unit) {
        const bool is_read =
            unit < int(units_.size()) && combines_.ReadsUnit(unit, AlphaCounts(state_));
        state_.Textures[unit] = is_read ? units_[unit].Texture() : std::nullopt;
    }

    for (int i = 2; i < n; ++i) {
        const BoardCorner a = CornerOf(vertex(0)), b = CornerOf(vertex(i - 1)),
                          c = CornerOf(vertex(i));
        const bool is_clockwise = SignedArea(a, b, c) > 0;
        if (culling_ != (is_clockwise ? GrCulling::PositiveArea : GrCulling::NegativeArea))
            FillTriangle(state_, a, b, c);
    }
    if (render_buffer_ == GrBuffer::Front)
        front_.Show();
}
