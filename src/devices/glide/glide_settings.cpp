#include "devices/glide/glide_settings.h"

#include "devices/glide/glide_binding.h"

namespace {

void Send(decltype(grColorCombine) combine, const GlideMix& mix)
{
    combine(mix.Function, mix.Factor, mix.Local, mix.Other, false);
}

void Send(const GlideBlending& blending)
{
    grAlphaBlendFunction(
        blending.Source, blending.Destination, blending.AlphaSource, blending.AlphaDestination);
}

} // namespace

void GlideSettings::Begin()
{
    SetDepthMode(GrDepthMode::On);
    SetDepthTest(GrTest::Less);
    SetDepthMask(true);

    constexpr int plain_function = 1;
    guColorCombineFunction(plain_function);
    grTexCombineFunction(0, plain_function);

    // The board gets these three whatever the caches hold, and then the caches do.
    constexpr GlideMix alpha = {
        GrFunction::Scaled, GrFactor::One, GrLocal::Corners, GrOther::Texture};
    Send(grAlphaCombine, alpha);
    SetGlideAlphaCombine(alpha);
    grAlphaTestReferenceValue(0);

    constexpr GlideMix colour = {
        GrFunction::Scaled, GrFactor::One, GrLocal::Constant, GrOther::Texture};
    Send(grColorCombine, colour);
    SetColorCombine(colour);

    Send(NoBlending);
    SetAlphaBlendFunction(NoBlending);
}

void GlideSettings::SetColorCombine(const GlideMix& mix)
{
    if (colour_mix_.Changes(mix))
        Send(grColorCombine, mix);
}

void GlideSettings::SetGlideAlphaCombine(const GlideMix& mix)
{
    if (alpha_mix_.Changes(mix))
        Send(grAlphaCombine, mix);
}

void GlideSettings::SetTexCombine(int unit, const GlideUnitMix& mix)
{
    if (unit_mixes_[unit].Changes(mix))
        grTexCombine(
            unit, mix.ColourFunction, mix.ColourFactor, mix.AlphaFunction, mix.AlphaFactor, false,
            false);
}

void GlideSettings::SetAlphaBlendFunction(const GlideBlending& blending)
{
    if (blending_.Changes(blending))
        Send(blending);
}

void GlideSettings::SetAlphaTest(GrTest test)
{
    if (alpha_test_.Changes(test))
        grAlphaTestFunction(test);
}

void GlideSettings::SetConstantColor(uint32_t argb)
{
    if (constant_colour_.Changes(argb))
        grConstantColorValue(argb);
}

void GlideSettings::SetFogColor(uint32_t rgb)
{
    if (fog_colour_.Changes(rgb))
        grFogColorValue(rgb);
}

void GlideSettings::SetTextureClampMode(int unit, bool clamps_s, bool clamps_t)
{
    const auto edge = [](bool clamps) { return clamps ? GrEdge::Clamp : GrEdge::Wrap; };
    if (clamps_[unit].Changes({clamps_s, clamps_t}))
        grTexClampMode(unit, edge(clamps_s), edge(clamps_t));
}

void GlideSettings::SetDepthMask(bool writes)
{
    if (depth_mask_.Changes(writes))
        grDepthMask(writes);
}

void GlideSettings::SetDepthMode(GrDepthMode mode)
{
    if (depth_mode_.Changes(mode))
        grDepthBufferMode(mode);
}

void GlideSettings::SetDepthTest(GrTest test)
{
    if (depth_test_.Changes(test))
        grDepthBufferFunction(test);
}
