#pragma once

#include "devices/board/board_triangles.h"
#include "devices/glide_library/glide_types.h"

// How a pixel gets its colour and alpha from the corners, the constant colour and the texels.

struct GlideCombine {
    GrFunction Function = GrFunction::Local;
    GrFactor Factor = GrFactor::Zero;

    int Of(int local, int other, int local_alpha) const; // one channel
    bool ReadsLocal() const;
    bool ReadsOther() const { return Function != GrFunction::Local; }
};

// For a texture unit, local is its own texel. Other is the result of the unit behind it, or zero.
struct UnitCombines {
    GlideCombine Colour, Alpha;

    bool ReadsLocal() const { return Colour.ReadsLocal() || Alpha.ReadsLocal(); }
    bool ReadsOther() const { return Colour.ReadsOther() || Alpha.ReadsOther(); }
};

// "The texture" is the result of unit 0.
struct PixelCombine : GlideCombine {
    GrLocal Local = GrLocal::Corners;
    GrOther Other = GrOther::Corners;

    bool ReadsTexture() const { return ReadsOther() && Other == GrOther::Texture; }
};

struct GlideCombines {
    std::array<UnitCombines, MostTextureUnits> Units;
    PixelCombine Colour, Alpha;
    Rgba Constant = {255, 255, 255, 255};

    Rgba Of(const Rgba& corners, const TexelPair& texels) const;

    // Whether the unit's texel has a part in what shows.
    bool ReadsUnit(int unit, bool alpha_counts) const;
};
