#pragma once

#include "devices/cached.h"
#include "devices/glide_library/glide_types.h"

// The settings of the board that the Glide device changes often. Each reaches the library only when
// it differs from the one before. Main thread only.

struct GlideMix {
    GrFunction Function{};
    GrFactor Factor{};
    GrLocal Local{};
    GrOther Other{};

    bool operator==(const GlideMix&) const = default;
};

// Of a texture unit.
struct GlideUnitMix {
    GrFunction ColourFunction{};
    GrFactor ColourFactor{};
    GrFunction AlphaFunction{};
    GrFactor AlphaFactor{};

    bool operator==(const GlideUnitMix&) const = default;
};

struct GlideBlending {
    GrBlend Source{}, Destination{};
    GrBlend AlphaSource{}, AlphaDestination{};

    bool operator==(const GlideBlending&) const = default;
};
constexpr GlideBlending NoBlending = {GrBlend::One, GrBlend::Zero, GrBlend::One, GrBlend::Zero};

constexpr uint32_t NoTint = 0xFFFFFFFF;

class GlideSettings {
public:
    // Gives a board that has just been opened its first depth test, combines and blending.
    void Begin();

    void SetColorCombine(const GlideMix& mix);
    void SetGlideAlphaCombine(const GlideMix& mix);
    void SetTexCombine(int unit, const GlideUnitMix& mix);
    void SetAlphaBlendFunction(const GlideBlending& blending);
    void SetAlphaTest(GrTest test);
    void SetConstantColor(uint32_t argb);
    void SetFogColor(uint32_t rgb);
    void SetTextureClampMode(int unit, bool clamps_s, bool clamps_t);

    void SetDepthMask(bool writes);
    void SetDepthMode(GrDepthMode mode);
    void SetDepthTest(GrTest test);
    bool DepthMask() const { return *depth_mask_; }
    GrDepthMode DepthMode() const { return *depth_mode_; }

private:
    // Those that start with a value which is never asked for reach the board the first time.
    Cached<GlideMix> colour_mix_, alpha_mix_;
    std::array<Cached<GlideUnitMix>, MostTextureUnits> unit_mixes_;
    Cached<GlideBlending> blending_;
    Cached<GrTest> alpha_test_, depth_test_;
    Cached<uint32_t> fog_colour_ = 0xABADCAFE;

    // These start as the board does.
    Cached<uint32_t> constant_colour_ = NoTint;
    std::array<Cached<std::array<bool, 2>>, MostTextureUnits> clamps_;
    Cached<bool> depth_mask_;
    Cached<GrDepthMode> depth_mode_ = GrDepthMode::Off;
};
