#pragma once

#include "devices/board/board_surface.h"

#include <functional>
#include <optional>

// The one thing that the graphics board can draw: a triangle.
//
// For each pixel, in this order: the nearest texel of each texture, in right perspective; the rule
// for colour and alpha; fog; the alpha test; the depth test; blending; the depth write.

// A place in a texture, whose sides run from 0 to 1, times the reciprocal depth Q.
struct TexturePlace {
    float SQ = 0, TQ = 0, Q = 1;
};

// The centre of a pixel lies at x + 0.5, y + 0.5. All but the places in the textures change evenly
// across the screen.
struct BoardCorner {
    float X = 0, Y = 0;
    float Depth = 0;                                       // from 0, the nearest, to 1
    float Red = 255, Green = 255, Blue = 255, Alpha = 255; // held to 0 to 255 at each pixel
    float Fog = 0;                                         // what the fog rule makes of it
    std::array<TexturePlace, 2> Texture;
};

// Texels that somebody else owns. There are Height rows of Pitch bytes.
struct BoardTexture {
    const uint8_t* Texels;
    int Width, Height, Pitch;
    SurfaceFormat Format;
    const BoardPalette* Palette; // for indices
    bool ClampsS, ClampsT;       // else the texture repeats itself
};

// A test passes when the pixel's value stands in this relation to the other.
enum class Comparison { Less, LessOrEqual, Greater, Always };

enum class BlendFactor {
    Zero,
    One,
    SourceAlpha,
    InverseSourceAlpha,
    SourceColour,
    DestinationColour,
    InverseDestinationColour,
};

// From the corners' colour at a pixel and a texel of each texture, white for one that isn't there.
// The result has channels from 0 to 255.
using TexelPair = std::array<Rgba, 2>;
using ColourRule = std::function<Rgba(const Rgba& corners, const TexelPair& texels)>;

// From a pixel's depth and the corners' Fog there, how much it has of the fog's colour: from 0 to
// 1, and held to that.
using FogRule = std::function<float(float depth, float corners)>;

struct BoardState {
    BoardSurface* Screen = nullptr;
    BoardSurface* DepthBuffer = nullptr; // of the same size; without one, no test and no write
    std::optional<Area> Window;          // nothing is drawn outside it, nor outside the screen

    std::array<std::optional<BoardTexture>, 2> Textures;
    ColourRule Colour; // without one, the corners'
    FogRule Fog;       // may be empty
    Rgba FogColour;

    Comparison AlphaTest = Comparison::Always;
    int AlphaReference = 0;

    bool HasReciprocalDepths = false; // a pixel's depth is 1 over what the corners give there
    Comparison DepthTest = Comparison::Always;
    bool WritesDepth = false;

    BlendFactor Source = BlendFactor::One, Destination = BlendFactor::Zero;
};

// Twice the area, above 0 when the corners go clockwise on the screen. Fronts cull by it.
double SignedArea(const BoardCorner& a, const BoardCorner& b, const BoardCorner& c);

// Draws the pixels whose centres lie inside. Of two triangles that share an edge, exactly one has a
// pixel on it. A corner that is not finite, or a Q that is used and not above 0, drops the
// triangle.
void FillTriangle(
    const BoardState& state, const BoardCorner& a, const BoardCorner& b, const BoardCorner& c);
