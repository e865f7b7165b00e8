#include "devices/glide/glide_binding.h"
#include "devices/glide/glide_device.h"
#include "devices/texture_choice.h"

// What a mode and its textures ask of the board.

namespace {

using enum GrFunction;

// Combines, by what they give. "Light" is the alpha combine's local value.
constexpr GlideMix constant = {Local, GrFactor::Zero, GrLocal::Constant, GrOther::Constant};
constexpr GlideMix corners = {Local, GrFactor::Zero, GrLocal::Corners, GrOther::Constant};
constexpr GlideMix texture = {Scaled, GrFactor::One, GrLocal::Corners, GrOther::Texture};
constexpr GlideMix texture_by_constant = {
    Scaled, GrFactor::Local, GrLocal::Constant, GrOther::Texture};
constexpr GlideMix texture_by_corners = {
    Scaled, GrFactor::Local, GrLocal::Corners, GrOther::Texture};
constexpr GlideMix texture_by_light = {
    Scaled, GrFactor::LocalAlpha, GrLocal::Constant, GrOther::Texture};
constexpr GlideMix texture_by_corners_plus_light = {
    ScaledPlusLocalAlpha, GrFactor::Local, GrLocal::Corners, GrOther::Texture};
constexpr GlideMix constant_by_light = {
    Scaled, GrFactor::LocalAlpha, GrLocal::Corners, GrOther::Constant};
constexpr GlideMix constant_by_corners = {
    Scaled, GrFactor::Local, GrLocal::Corners, GrOther::Constant};

// What a texture unit gives.
constexpr GlideUnitMix own_texel = {Local, GrFactor::Zero, Local, GrFactor::Zero};
constexpr GlideUnitMix other_units_texel = {Scaled, GrFactor::One, Scaled, GrFactor::One};
constexpr GlideUnitMix lightened_by_other_unit = {
    ScaledPlusLocal, GrFactor::OneMinusLocal, ScaledPlusLocal, GrFactor::One};

constexpr GlideBlending Blending(GrBlend source, GrBlend destination)
{
    return {source, destination, GrBlend::One, GrBlend::Zero};
}
constexpr GlideBlending by_alpha = Blending(GrBlend::SourceAlpha, GrBlend::OneMinusSourceAlpha);
constexpr GlideBlending premultiplied = Blending(GrBlend::One, GrBlend::OneMinusSourceAlpha);
constexpr GlideBlending added = Blending(GrBlend::One, GrBlend::One);
constexpr GlideBlending by_alpha_dropping_it = {
    GrBlend::SourceAlpha, GrBlend::OneMinusSourceAlpha, GrBlend::Zero, GrBlend::Zero};
constexpr GlideBlending multiplied = {
    GrBlend::OppositeColour, GrBlend::OppositeColour, GrBlend::One, GrBlend::One};

// What the current texture changes about a row.
enum class Variant {
    None,
    Modulated,   // such a texture multiplies the screen
    Lit,         // an unlit one takes the constant colour in place of the light
    LitOrTinted, // and a tinted one takes its light from the corners' colour
};

// What is empty stays as it is.
struct ModeRow {
    std::vector<int> Keys;
    std::optional<GrTest> AlphaTest;
    std::optional<GlideMix> Alpha;
    std::optional<GlideBlending> Blending;
    GlideMix Colour;
    Variant Varies = Variant::None;
};

// A key is a whole mode, not a choice of bits.
const ModeRow* RowFor(int key)
{
    constexpr GrTest all = GrTest::Always;
    constexpr std::nullopt_t same = std::nullopt;
    static const ModeRow rows[] = {
        {{0, 0x4, 0x40}, all, texture, NoBlending, constant},
        {{0x20, 0x60}, all, texture, NoBlending, corners},
        {{0x80, 0xC0, 0xC4, 0xC8, 0x180},
         same,
         texture,
         same,
         texture_by_constant,
         Variant::Modulated},
        {{0x90, 0xD0, 0x284, 0x684, 0x18C0}, same, texture, same, texture_by_constant},
        {{0xE0, 0x800E0}, same, texture, same, texture_by_light, Variant::LitOrTinted},
        {{0x860}, all, same, NoBlending, constant_by_light},
        {{0x20C0}, same, texture_by_corners, by_alpha, texture_by_constant},
        {{0x80E0}, same, texture, same, texture_by_corners, Variant::Lit},
        {{0x8860}, all, same, NoBlending, constant_by_corners},
        {{0x400C0}, same, texture_by_constant, by_alpha, texture_by_constant},
        {{0x402C0}, same, texture_by_constant, by_alpha_dropping_it, texture_by_constant},
        {{0x880E0}, same, texture, same, texture_by_corners_plus_light, Variant::Lit},
    };
    const auto found = std::ranges::find_if(
        rows, [&](const ModeRow& row) { return std::ranges::count(row.Keys, key); });
    return found == std::end(rows) ? nullptr : found;
}

constexpr int cull_bits = DrawCullsClockwise | DrawCullsCounterClockwise;

// Which of the vertices' values differ from unit to unit.
uint32_t HintsFor(int mode, int units)
{
    constexpr uint32_t of_one_unit = 0x7, of_two_units = 0x1F;
    return !(mode & DrawTwoTextures) ? 0 : units == 1 ? of_one_unit : of_two_units;
}

GlideBlending BlendingOf(const TextureMap& frame)
{
    if (frame.AddMode)
        return added;
    if (!(frame.Flags & TextureHasAlpha))
        return NoBlending;
    return frame.AltAlpha ? premultiplied : by_alpha;
}

} // namespace

void GlideDevice::SetTextureMode(TextureMap* first, int mode, TextureMap* second)
{
    WaitForRoom();
    if ((mode ^ CurDrawMode) & DrawTwoTextures)
        grHints(0, HintsFor(mode, memory_.Units()));
    if (FrozenTexture)
        first = FrozenTexture;

    keeps_to_small_levels_ = mode & DrawSmallLevelsOnly;
    if (mode & DrawTextured) {
        CheckTexturesOfMode(first, mode, second);
        second ? SelectTwoTextures(*first, *second) : SelectOneTexture(*first);
    } else {
        current_ = {};
    }
    SetModeRow(mode & ~(DrawSmallLevelsOnly | cull_bits));
    SetModeBits(mode);
    CurDrawMode = mode & ~DrawSmallLevelsOnly;
}

void GlideDevice::WaitForRoom() const
{
    constexpr uint32_t enough = 0x800; // for a burst of settings
    while (!is_rush_ && (grSstStatus() >> GlideRoomShift & GlideRoomMask) < enough)
        ;
}

void GlideDevice::SelectOneTexture(TextureMap& asked)
{
    const uint32_t clock = AnimTextureClocks[asked.AnimClock];
    if (&asked == current_[0] && !current_[1] && clock == last_anim_clock_ &&
        DrawsFrom(first_textures_unit_, CurrentPicture(0)))
        return;
    if (asked.AnimTotalTime)
        last_anim_clock_ = clock;

    TextureMap& frame = *ChooseTexture(&asked, pages_shown_);
    current_ = {&frame, nullptr};
    SourceOneTexture();
    TakeTint();
    settings_.SetAlphaTest(frame.Flags & TextureHasAlpha ? GrTest::Greater : GrTest::Always);
    settings_.SetAlphaBlendFunction(BlendingOf(frame));

    texture_flags_ = frame.Flags;
    pulse_ = frame.Flags & TexturePulses ? frame.PulseIntensity : 1;
    motion_.reset();
    if (frame.Flags & TextureMoves)
        motion_ = frame;
}

// They are taken as they are, without a choice of frames. One unit shows the first alone.
void GlideDevice::SelectTwoTextures(TextureMap& first, TextureMap& second)
{
    const std::array before = current_;
    current_ = {&first, &second};
    first_textures_unit_ = 0;
    for (int which = 0; which < 2; ++which) {
        const bool has_unit = which < memory_.Units();
        const bool is_new = current_[which] != before[which];
        if (has_unit && (is_new || !DrawsFrom(which, CurrentPicture(which)))) {
            SourceOnUnit(which);
        } else if (is_new) {
            ++TextureMap::CurLRUCtr;
            CurrentPicture(which).PullIntoTextureMemory(0);
        }
        if (is_new)
            MoveTextureOn(*current_[which], pages_shown_);
    }

    const int last_unit = memory_.Units() - 1;
    for (int unit = last_unit; unit >= 0; --unit)
        settings_.SetTexCombine(unit, unit == last_unit ? own_texel : lightened_by_other_unit);
    for (int unit = last_unit; unit >= 0; --unit)
        settings_.SetTextureClampMode(unit, false, false);
    TakeTint();
}

void GlideDevice::TakeTint()
{
    texture_tint_ = current_[0]->Tint & tint_mask_;
    settings_.SetConstantColor(texture_tint_);
}

void GlideDevice::SetModeRow(int key)
{
    const ModeRow* const row = RowFor(key);
    if (!row)
        return;
    std::optional<GlideBlending> blending = row->Blending;
    GlideMix colour = row->Colour;
    if (row->Varies == Variant::Modulated && texture_flags_ & TextureModulated)
        blending = multiplied;
    if (row->Varies == Variant::LitOrTinted) {
        const bool is_tinted = texture_tint_ != NoTint;
        has_fancy_gouraud_ = is_tinted || texture_flags_ & (TexturePulses | TextureMoves);
        if (is_tinted)
            colour = texture_by_corners;
    }
    const bool is_lit = row->Varies == Variant::Lit || row->Varies == Variant::LitOrTinted;
    if (is_lit && texture_flags_ & TextureUnlit)
        colour = texture_by_constant;

    if (row->AlphaTest)
        settings_.SetAlphaTest(*row->AlphaTest);
    if (row->Alpha)
        settings_.SetGlideAlphaCombine(*row->Alpha);
    if (blending)
        settings_.SetAlphaBlendFunction(*blending);
    settings_.SetColorCombine(colour);
}

void GlideDevice::SetModeBits(int mode)
{
    const int changed = mode ^ CurDrawMode;
    if (changed & cull_bits)
        grCullMode(
            mode & DrawCullsClockwise          ? GrCulling::PositiveArea
            : mode & DrawCullsCounterClockwise ? GrCulling::NegativeArea
                                               : GrCulling::Off);
    if (changed & DrawUndithered) {
        CurDitherMode = !(mode & DrawUndithered);
        grDitherMode(CurDitherMode ? GrDither::On : GrDither::Off);
    }
    if (changed & DrawVertexFog && fogs_)
        grFogMode(mode & DrawVertexFog ? GrFog::ByAlpha : GrFog::ByTable);

    const bool has_depth = mode & (DrawTestsDepth | DrawWritesDepth);
    settings_.SetDepthMask(has_depth);
    settings_.SetDepthMode(has_depth ? GrDepthMode::On : GrDepthMode::Off);
    if (has_depth)
        settings_.SetDepthTest(mode & DrawTestsDepth ? GrTest::LessOrEqual : GrTest::Always);
}

bool GlideDevice::DrawsFrom(int unit, const GlideTexture& picture) const
{
    const std::optional<GlideSource> source = picture.SourceOn(unit);
    if (!source || source != units_[unit].Source)
        return false;
    const uint8_t palette = picture.Shape->Palette;
    return palette == TextureMap::NoPalette || palette == units_[unit].Palette;
}

// The picture has its place on the unit.
void GlideDevice::MakeSource(int unit, GlideTexture& picture, bool no_load)
{
    memory_.GetMultibase(unit, picture, no_load);
    UnitInUse& in_use = units_[unit];
    const uint8_t palette = picture.Shape->Palette;
    if (palette != TextureMap::NoPalette && palette != in_use.Palette) {
        SetPalette(unit, palettes_[palette].data());
        in_use.Palette = palette;
    }
    in_use.Source = picture.SourceOn(unit);
    grTexSource(unit, in_use.Source->Address, GrLevels::EvenAndOdd, &in_use.Source->Info);
}

// It may lie on either unit; the other passes its texels on.
void GlideDevice::SourceOneTexture()
{
    GlideTexture& picture = CurrentPicture(0);
    ++TextureMap::CurLRUCtr;
    picture.PullIntoTextureMemory(EitherUnit);
    first_textures_unit_ = picture.FirstUnit();
    settings_.SetTextureClampMode(
        first_textures_unit_, picture.Flags & TextureClampsU, picture.Flags & TextureClampsV);
    MakeSource(first_textures_unit_, picture, keeps_to_small_levels_);
    for (int unit = 0; unit < memory_.Units(); ++unit)
        settings_.SetTexCombine(unit, unit == first_textures_unit_ ? own_texel : other_units_texel);
}

// Of two textures, each has the unit of its number.
void GlideDevice::SourceOnUnit(int unit)
{
    GlideTexture& picture = CurrentPicture(unit);
    ++TextureMap::CurLRUCtr;
    picture.PullIntoTextureMemory(unit);
    MakeSource(unit, picture, keeps_to_small_levels_);
}

void GlideDevice::KeepTexturesInPlace()
{
    if (current_[1]) {
        for (int unit = 0; unit < memory_.Units(); ++unit)
            if (!DrawsFrom(unit, CurrentPicture(unit)))
                SourceOnUnit(unit);
    } else if (current_[0] && !DrawsFrom(first_textures_unit_, CurrentPicture(0))) {
        SourceOneTexture();
    }
}
