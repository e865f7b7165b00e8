#pragma once

#include "scene/scene_corners.h"

#include <array>
#include <string>

// Modes that the tiles draw in
constexpr int Solid = DrawTextured | DrawTestsDepth;
constexpr int Sky = DrawTextured | DrawTwoTextures | DrawWritesDepth;
constexpr int WithCornerAlpha = Solid | 0x2000, WithConstantAlpha = Solid | 0x40000;

// A square of the effects page, and corners on it for the current device. Places on it run from 0
// to 1, and so do depths, of which 0 is the nearest.
class Tile {
public:
    static constexpr int Side = 56;
    const int Left, Top;

    Tile(int left, int top) : Left(left), Top(top) {}

    static TextureMap* Texture(const std::string& name)
    {
        return CurGfxDevice->LoadTexture("scene/" + name + ".tga");
    }

    // The z that gives a depth. On the Direct3D device there are three kinds: for flat and lit
    // polygons, for indexed quads, and for all others.
    static float LitZ(float depth) { return 1 / (depth * 65536); }
    static float QuadZ(float depth) { return IsGlideDevice() ? LitZ(depth) : depth / 65536; }
    static float Z(float depth) { return 1 / (depth * GfxDevice::MaxZValue); }

    // Sets the mode. Corners are scaled for this texture from then on.
    void Use(const std::string& texture, int mode, const std::string& second = "")
    {
        TextureMap* const first = Texture(texture);
        CurGfxDevice->SetTextureMode(first, mode, second.empty() ? nullptr : Texture(second));
        first->GetTextureMapScales(scales_.U, scales_.V);
    }
    static void Use(int mode) { CurGfxDevice->SetTextureMode(nullptr, mode, nullptr); }

    Vertex3D Point(float x, float y, float z) const
    {
        return {
            GfxDevice::CoordOffsetX + Left + x * Side, GfxDevice::CoordOffsetY + Top + y * Side, z};
    }

    // With the texture spread over the tile, and whatever else such a corner has.
    template <class Vertex = VertexT, class... More>
    Vertex Corner(float x, float y, float z, More... more) const
    {
        const Vertex3D at = Point(x, y, z);
        return {at.X, at.Y, z, x * scales_.U, y * scales_.V, float(more)...};
    }

    VertexTTF DoubleCorner(float x, float y, float depth, float fog = 0) const
    {
        const auto [left, top, z, u, v] = Corner(x, y, Z(depth));
        return {left, top, z, u, u, v, v, z, z, fog};
    }

    CompatibleVertex ListCorner(float x, float y, float depth, uint32_t argb = 0xFFFFFFFF) const
    {
        const auto [left, top, z, u, v] = Corner(x, y, Z(depth));
        return ForDevice({left, top, 1 / z, z, argb, 0xFF000000, u, v});
    }

    // What `corner` makes of x and y, clockwise from the upper left.
    static auto Square(auto corner)
    {
        return std::array{corner(0.f, 0.f), corner(1.f, 0.f), corner(1.f, 1.f), corner(0.f, 1.f)};
    }
    std::array<VertexT, 4> Square(float z) const
    {
        return Square([&](float x, float y) { return Corner(x, y, z); });
    }

private:
    TextureScales scales_{1, 1};
};
