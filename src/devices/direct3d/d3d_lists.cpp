#include "devices/colour_channels.h"
#include "devices/direct3d/d3d_device.h"
#include "devices/displaced_grid.h"
#include "devices/given_corners.h"
#include "gfx/vectors.h"

#include <bit>

// Strips, lists and the mesh, whose corners are Direct3D's own, and the ways to Direct3D that the
// polygons take too. A call that fails draws nothing, and nobody hears of it.

std::span<D3DTLVERTEX> D3DDevice::VertexList(size_t n)
{
    vertex_list_.resize(std::max(vertex_list_.size(), n));
    return {vertex_list_.data(), n};
}

void D3DDevice::Draw(D3DPRIMITIVETYPE type, std::span<const D3DTLVERTEX> corners)
{
    if (corners.size() >= 3)
        ReadyToDraw().DrawPrimitive(type, corners, DrawPrimFlags);
}

void D3DDevice::Draw(
    D3DPRIMITIVETYPE type, std::span<const D3DTLVERTEX> corners, std::span<const uint16_t> indices)
{
    if (indices.size() >= 3)
        ReadyToDraw().DrawIndexedPrimitive(type, corners, indices, DrawPrimFlags);
}

void D3DDevice::Scroll(D3DTLVERTEX& corner) const
{
    if (!frame_ || !TextureIsMoving())
        return;
    corner.Tu += frame_->ScrollOffsetU;
    corner.Tv += frame_->ScrollOffsetV;
}

// Fans of copies, each of which is changed first.
void D3DDevice::DrawPicked(
    const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, auto change)
{
    const std::span<D3DTLVERTEX> corners = VertexList(std::max(sides, 0));
    for (int polygon = 0; polygon < polygons; ++polygon) {
        for (D3DTLVERTEX& corner : corners)
            change(corner = v[*indices++]);
        Draw(D3DPT_TRIANGLEFAN, corners);
    }
}

void D3DDevice::TmapZbufClearLEStrip(CompatibleVertex* v, int n)
{
    for (CompatibleVertex& corner : Corners(v, n)) {
        corner.Sz = std::min(corner.Sz, 1.f);
        Scroll(corner);
    }
    Draw(D3DPT_TRIANGLESTRIP, Corners(v, n));
}

void D3DDevice::TmapZbufLETwoTexturesStripConstantAlpha(CompatibleVertex* v, int n, uint8_t alpha)
{
    for (CompatibleVertex& corner : Corners(v, n)) {
        corner.Sz = std::min(corner.Sz + water_bias_, MaxZValue);
        corner.Color = WhiteWithAlpha(alpha);
        Scroll(corner);
    }
    Draw(D3DPT_TRIANGLESTRIP, Corners(v, n));
}

void D3DDevice::DrawZBufLEIndexedTriStrip(
    uint16_t* indices, int n_indices, int n, CompatibleVertex* v)
{
    Draw(D3DPT_TRIANGLESTRIP, Corners(v, n), Corners(indices, n_indices));
}

void D3DDevice::TMapLEZBufIndexedPolyList(
    const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, int n)
{
    if (sides == 3)
        return Draw(D3DPT_TRIANGLELIST, Corners(v, n), Corners(indices, 3 * polygons));
    for (int polygon = 0; sides > 3 && polygon < polygons; ++polygon)
        Draw(D3DPT_TRIANGLEFAN, Corners(v, n), Corners(indices + polygon * sides, sides));
}

void D3DDevice::TMapGZBufIndexedPolyList(
    const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, int n)
{
    if (TextureIsMoving())
        DrawPicked(v, indices, sides, polygons, [&](D3DTLVERTEX& corner) { Scroll(corner); });
    else
        TMapLEZBufIndexedPolyList(v, indices, sides, polygons, n);
}

void D3DDevice::TMapFSZBufIndexedPoly(
    const CompatibleVertex* v, const uint16_t* indices, int sides, const vec3& light, int)
{
    const float grey = light.X * motion_.PulseIntensity;
    DrawPicked(v, indices, sides, 1, [&](D3DTLVERTEX& corner) {
        corner.Color = TruncatedColour(255, grey, grey, grey);
        Scroll(corner);
    });
}

uint32_t D3DDevice::MapARGBToColorHandleForGZBufTinted(uint32_t argb)
{
    return std::rotl(argb, 8);
}

// A corner's colour has its red in the lowest byte here.
void D3DDevice::GZBufTintedIndexedPolyList(
    const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, int,
    uint32_t colour)
{
    const std::array<uint8_t, 3> tint = Format888::Unpack(colour >> 8);
    DrawPicked(v, indices, sides, polygons, [&](D3DTLVERTEX& corner) {
        const auto [blue, green, red] = Format888::Unpack(corner.Color);
        corner.Color =
            JoinChannels(255, red * tint[0] >> 8, green * tint[1] >> 8, blue * tint[2] >> 8);
    });
}

// A row's points take every other corner, from the row's number on: so two rows make a strip.
void D3DDevice::DrawDisplacementMesh(
    const vec3& origin, const vec3& column_step, const vec3& row_step, unsigned height_stride,
    const uint8_t* heights, const float* uv, unsigned uv_stride, const vec3* offsets, int columns,
    int rows, float centre_x, float centre_y)
{
    if (columns < 2 || rows < 2)
        return;
    const DisplacedGrid grid = {origin,  column_step, row_step,  height_stride,
                                heights, uv,          uv_stride, offsets};
    const size_t strip_length = 2 * size_t(columns);
    const std::span<D3DTLVERTEX> corners = VertexList(strip_length + rows - 2);
    for (size_t row = 0; row < size_t(rows); ++row) {
        for (size_t column = 0; column < size_t(columns); ++column) {
            const auto [point, u, v] = grid.At(row, column);
            D3DTLVERTEX& corner = corners[row + 2 * column];
            corner = {
                .Sx = point.X / point.Z + centre_x,
                .Sy = point.Y / point.Z + centre_y,
                .Sz = std::min(point.Z, Farthest),
                .Rhw = 1 / point.Z,
                .Color = White,
                .Specular = corner.Specular,
                .Tu = u,
                .Tv = v};
        }
        if (row > 0)
            Draw(D3DPT_TRIANGLESTRIP, corners.subspan(row - 1, strip_length));
    }
}
