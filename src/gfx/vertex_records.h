#pragma once

#include <cstdint>

// Corners of polygons. X and Y are pixels of the page plus the device's offsets. Z is a reciprocal
// depth: larger is nearer. U and V are multiplied by what TextureMap::GetTextureMapScales gives.
// Colours, alpha, intensity and fog run from 0 to 255.

struct Vertex3D {
    float X, Y, Z;
};

struct VertexG {
    float X, Y, Z, R, G, B;
};

struct VertexGA {
    float X, Y, Z, R, G, B, A;
};

struct VertexT {
    float X, Y, Z, U, V;
};

struct VertexTA {
    float X, Y, Z, U, V, A;
};

struct VertexTG {
    float X, Y, Z, U, V, Intensity;
};

// With two textures, each with a reciprocal depth W for its coordinates.
struct VertexTTF {
    float X, Y, Z, U0, U1, V0, V1, W0, W1, Fog;
};

// The corner of strips and lists, which have both the depth Sz and its reciprocal Rhw.
struct CompatibleVertex {
    float Sx, Sy, Sz, Rhw;
    uint32_t Color, Specular; // ARGB
    float Tu, Tv;

    uint8_t Intensity() const { return uint8_t(Color >> 8); }
};

// A corner that several polygons share, and what each of them adds to it.
struct ScreenVertex {
    float X, Y, Z, Intensity;
};
struct IndexedTVertex {
    int Index;
    float U, V;
};

struct PixelNode {
    int X, Y;
    uint16_t Color; // 5-6-5
};

// Bits of the mode that SetTextureMode takes. Together they choose a row of the device's modes.
constexpr int DrawWritesDepth = 0x4; // without a test
constexpr int DrawModulated = 0x10;  // the texture is lit by one colour
constexpr int DrawGouraud = 0x20;
constexpr int DrawTestsDepth = 0x40; // and writes it
constexpr int DrawTextured = 0x80;
constexpr int DrawClamped = 0x100;
constexpr int DrawTwoTextures = 0x200;
constexpr int DrawVertexFog = 0x400;
constexpr int DrawTinted = 0x800;
constexpr int DrawUndithered = 0x1000;
constexpr int DrawSmallLevelsOnly = 0x4000;
constexpr int DrawCullsClockwise = 0x10000;
constexpr int DrawCullsCounterClockwise = 0x20000;

constexpr int DrawBlit = DrawTextured | DrawClamped;
constexpr int DrawGlyphs = DrawTextured | DrawTestsDepth | DrawTinted | DrawUndithered;
