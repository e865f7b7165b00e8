#include "devices/direct_draw/direct3d_objects.h"

#include <algorithm>
#include <bit>

// From Direct3D's states and corners to those of the board.

namespace {

Comparison ComparisonOf(uint32_t function)
{
    return function == D3DCMP_LESSEQUAL ? Comparison::LessOrEqual
           : function == D3DCMP_GREATER ? Comparison::Greater
                                        : Comparison::Always;
}

BlendFactor FactorOf(uint32_t blend)
{
    return blend == D3DBLEND_ZERO          ? BlendFactor::Zero
           : blend == D3DBLEND_SRCALPHA    ? BlendFactor::SourceAlpha
           : blend == D3DBLEND_INVSRCALPHA ? BlendFactor::InverseSourceAlpha
                                           : BlendFactor::One;
}

ColourRule RuleOfColour(uint32_t texture_blend, bool texture_has_alpha)
{
    if (texture_blend == D3DTBLEND_DECAL)
        return [](const Rgba&, const TexelPair& texels) { return texels[0]; };

    // A texel without alpha has 255, which leaves that of the corners.
    const bool takes_alpha_of_texel = texture_blend == D3DTBLEND_MODULATE && texture_has_alpha;
    return [takes_alpha_of_texel](const Rgba& corners, const TexelPair& texels) {
        const Rgba& texel = texels[0];
        return Rgba{
            ChannelProduct(texel.Red, corners.Red), ChannelProduct(texel.Green, corners.Green),
            ChannelProduct(texel.Blue, corners.Blue),
            takes_alpha_of_texel ? texel.Alpha : ChannelProduct(texel.Alpha, corners.Alpha)};
    };
}

BoardCorner CornerOf(const D3DTLVERTEX& corner, uint32_t argb)
{
    const Rgba colour = Rgba::FromArgb(argb);
    const float clearness = float(corner.Specular >> 24) / 255;
    return {
        .X = corner.Sx + 0.5f,
        .Y = corner.Sy + 0.5f,
        .Depth = corner.Sz,
        .Red = float(colour.Red),
        .Green = float(colour.Green),
        .Blue = float(colour.Blue),
        .Alpha = float(colour.Alpha),
        .Fog = 1 - clearness,
        .Texture = {{{corner.Tu * corner.Rhw, corner.Tv * corner.Rhw, corner.Rhw}}}};
}

// Which corners the triangle has that ends with the corner `last`. All of a strip go one way round.
std::array<size_t, 3> CornersOfTriangle(D3DPRIMITIVETYPE type, size_t last)
{
    if (type == D3DPT_TRIANGLEFAN)
        return {0, last - 1, last};
    if (type == D3DPT_TRIANGLESTRIP && last % 2 == 1)
        return {last - 2, last, last - 1};
    return {last - 2, last - 1, last};
}

} // namespace

FogRule IDirect3DDevice2::RuleOfFog() const
{
    if (!states_[D3DRENDERSTATE_FOGENABLE])
        return {};
    if (states_[D3DRENDERSTATE_FOGTABLEMODE] == D3DFOG_LINEAR) {
        const auto start = std::bit_cast<float>(states_[D3DRENDERSTATE_FOGTABLESTART]);
        const auto end = std::bit_cast<float>(states_[D3DRENDERSTATE_FOGTABLEEND]);
        return [start, end](float depth, float) { return (depth - start) / (end - start); };
    }
    if (light_fog_mode_ == D3DFOG_LINEAR)
        return [](float, float corners) { return corners; };
    return {};
}

BoardState IDirect3DDevice2::StateOfBoard(const IDirectDrawSurface* texture) const
{
    BoardState board;
    board.Screen = &target_->Picture();
    if (texture) {
        const bool clamps = states_[D3DRENDERSTATE_TEXTUREADDRESS] == D3DTADDRESS_CLAMP;
        board.Textures[0] = texture->AsTexture(clamps);
        board.Colour = RuleOfColour(
            states_[D3DRENDERSTATE_TEXTUREMAPBLEND],
            board.Textures[0]->Format == SurfaceFormat::Argb4444);
    }
    board.Fog = RuleOfFog();
    board.FogColour = Rgba::FromArgb(states_[D3DRENDERSTATE_FOGCOLOR]);
    if (states_[D3DRENDERSTATE_ALPHATESTENABLE]) {
        board.AlphaTest = ComparisonOf(states_[D3DRENDERSTATE_ALPHAFUNC]);
        board.AlphaReference = int(states_[D3DRENDERSTATE_ALPHAREF]);
    }
    if (states_[D3DRENDERSTATE_ZENABLE] && target_->Attached()) {
        board.DepthBuffer = &target_->Attached()->Picture();
        board.DepthTest = ComparisonOf(states_[D3DRENDERSTATE_ZFUNC]);
        board.WritesDepth = states_[D3DRENDERSTATE_ZWRITEENABLE];
    }
    if (states_[D3DRENDERSTATE_ALPHABLENDENABLE]) {
        board.Source = FactorOf(states_[D3DRENDERSTATE_SRCBLEND]);
        board.Destination = FactorOf(states_[D3DRENDERSTATE_DESTBLEND]);
    }
    return board;
}

HRESULT IDirect3DDevice2::Draw(D3DPRIMITIVETYPE type, size_t count, auto corner)
{
    const uint32_t handle = states_[D3DRENDERSTATE_TEXTUREHANDLE];
    const auto* const texture = dynamic_cast<IDirectDrawSurface*>(OfHandle(handle));
    if (handle && !texture)
        return DDERR_INVALIDPARAMS;
    if (target_->State() != DD_OK || (texture && texture->State() != DD_OK))
        return DDERR_SURFACELOST;

    const BoardState board = StateOfBoard(texture);
    const bool is_flat = states_[D3DRENDERSTATE_SHADEMODE] == D3DSHADE_FLAT;
    const uint32_t culled = states_[D3DRENDERSTATE_CULLMODE];
    for (size_t last = 2; last < count; last += type == D3DPT_TRIANGLELIST ? 3 : 1) {
        const std::array<size_t, 3> numbers = CornersOfTriangle(type, last);
        const auto on_board = [&](size_t number) {
            return CornerOf(corner(number), corner(is_flat ? numbers[0] : number).Color);
        };
        const BoardCorner a = on_board(numbers[0]), b = on_board(numbers[1]),
                          c = on_board(numbers[2]);
        if (culled != (SignedArea(a, b, c) > 0 ? D3DCULL_CW : D3DCULL_CCW))
            FillTriangle(board, a, b, c);
    }
    return DD_OK;
}

HRESULT IDirect3DDevice2::DrawPrimitive(
    D3DPRIMITIVETYPE type, std::span<const D3DTLVERTEX> corners, uint32_t flags)
{
    if (const HRESULT failure = NoteCall("Device.DrawPrimitive", type, corners.size(), flags))
        return failure;
    return Draw(type, corners.size(), [&](size_t i) { return corners[i]; });
}

HRESULT IDirect3DDevice2::DrawIndexedPrimitive(
    D3DPRIMITIVETYPE type, std::span<const D3DTLVERTEX> corners, std::span<const uint16_t> indices,
    uint32_t flags)
{
    if (const HRESULT failure =
            NoteCall("Device.DrawIndexedPrimitive", type, corners.size(), indices.size(), flags))
        return failure;
    if (std::ranges::any_of(indices, [&](size_t index) { return index >= corners.size(); }))
        return DDERR_INVALIDPARAMS;
    return Draw(type, indices.size(), [&](size_t i) { return corners[indices[i]]; });
}
