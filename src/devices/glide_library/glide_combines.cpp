#include "devices/glide_library/glide_combines.h"

#include <algorithm>

namespace {

int Scaled(int other, GrFactor factor, int local, int local_alpha)
{
    switch (factor) {
    case GrFactor::Local:
        return ChannelProduct(other, local);
    case GrFactor::LocalAlpha:
        return ChannelProduct(other, local_alpha);
    case GrFactor::One:
        return other;
    case GrFactor::OneMinusLocal:
        return ChannelProduct(other, 255 - local);
    default:
        return 0;
    }
}

// "Local alpha" is the alpha of `local`, for the colour too.
Rgba Combined(
    const GlideCombine& colour, const GlideCombine& alpha, const Rgba& local, const Rgba& other)
{
    return {
        colour.Of(local.Red, other.Red, local.Alpha),
        colour.Of(local.Green, other.Green, local.Alpha),
        colour.Of(local.Blue, other.Blue, local.Alpha),
        alpha.Of(local.Alpha, other.Alpha, local.Alpha)};
}

Rgba WithAlphaOf(const Rgba& colour, const Rgba& alpha)
{
    return {colour.Red, colour.Green, colour.Blue, alpha.Alpha};
}

} // namespace

int GlideCombine::Of(int local, int other, int local_alpha) const
{
    if (Function == GrFunction::Local)
        return local;
    const int added = Function == GrFunction::ScaledPlusLocal        ? local
                      : Function == GrFunction::ScaledPlusLocalAlpha ? local_alpha
                                                                     : 0;
    return std::min(Scaled(other, Factor, local, local_alpha) + added, 255);
}

bool GlideCombine::ReadsLocal() const
{
    return Function != GrFunction::Scaled || (Factor != GrFactor::Zero && Factor != GrFactor::One);
}

Rgba GlideCombines::Of(const Rgba& corners, const TexelPair& texels) const
{
    Rgba texture = {0, 0, 0, 0};
    if (Units[0].ReadsOther())
        texture = Combined(Units[1].Colour, Units[1].Alpha, texels[1], texture);
    texture = Combined(Units[0].Colour, Units[0].Alpha, texels[0], texture);

    const auto local = [&](const PixelCombine& combine) -> const Rgba& {
        return combine.Local == GrLocal::Constant ? Constant : corners;
    };
    const auto other = [&](const PixelCombine& combine) -> const Rgba& {
        return combine.Other == GrOther::Texture    ? texture
               : combine.Other == GrOther::Constant ? Constant
                                                    : corners;
    };
    return Combined(
        Colour, Alpha, WithAlphaOf(local(Colour), local(Alpha)),
        WithAlphaOf(other(Colour), other(Alpha)));
}

bool GlideCombines::ReadsUnit(int unit, bool alpha_counts) const
{
    const bool shows_texture = Colour.ReadsTexture() || (alpha_counts && Alpha.ReadsTexture());
    const bool is_reached = unit == 0 || Units[0].ReadsOther();
    return shows_texture && is_reached && Units[unit].ReadsLocal();
}
