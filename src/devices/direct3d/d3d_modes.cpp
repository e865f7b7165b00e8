#include "devices/colour_channels.h"
#include "devices/direct3d/d3d_device.h"
#include "devices/texture_choice.h"
#include "gfx/texture_cache.h"

// From a texture and a mode to the states of Direct3D.

namespace {

constexpr AlphaMode opaque = {false, D3DBLEND_ONE, D3DBLEND_ZERO, D3DCMP_ALWAYS};
constexpr AlphaMode blended = {true, D3DBLEND_SRCALPHA, D3DBLEND_INVSRCALPHA, D3DCMP_GREATER};

AlphaMode AlphaModeOf(const TextureMap& frame, bool can_add)
{
    const bool has_alpha = frame.Flags & TextureHasAlpha;
    if (frame.AddMode && can_add)
        return {true, D3DBLEND_ONE, D3DBLEND_ONE, has_alpha ? D3DCMP_GREATER : D3DCMP_ALWAYS};
    if (frame.AddMode)
        return blended;
    if (has_alpha && frame.AltAlpha)
        return {true, D3DBLEND_ONE, D3DBLEND_INVSRCALPHA, D3DCMP_GREATER};
    return has_alpha ? blended : opaque;
}

enum class Fog { Allowed, Forbidden };
enum class Shade { Flat, Gouraud, GouraudIfLit };
enum class Blend {
    Modulate,
    ModulateAlpha, // as far as the board can
    ModulateIfLit,
    Picture, // ModulateAlpha for a transparent texture
    Light,   // but a transparent texture only if it pulses
    OfTexture,
    OfGivenTexture, // not of its frame
};
enum class Alpha {
    Kept,
    Opaque,
    Blended,
    Picture,   // Blended for a transparent texture, else kept
    OfTexture, // Blended for a transparent texture, else opaque
};
enum class Step { Shade, Blend, Alpha };

struct ModeRow {
    std::vector<int> Modes;
    Fog FogRule;
    Shade ShadeRule;
    Blend BlendRule;
    Alpha AlphaRule = Alpha::Kept;
    std::array<Step, 3> Order = {Step::Shade, Step::Blend, Step::Alpha};
};

constexpr int solid = DrawTextured | DrawTestsDepth;
constexpr int lit = solid | DrawGouraud;
constexpr int with_corner_alpha = solid | 0x2000, with_constant_alpha = solid | 0x40000;
constexpr int sky = DrawTextured | DrawTwoTextures | DrawWritesDepth;
constexpr int water = with_constant_alpha | DrawTwoTextures;

// A row is chosen by the whole mode, not bit by bit.
const ModeRow* RowOf(int mode)
{
    constexpr Fog fog = Fog::Allowed, clear = Fog::Forbidden;
    constexpr std::array shade_last = {Step::Alpha, Step::Blend, Step::Shade};
    constexpr std::array blend_last = {Step::Shade, Step::Alpha, Step::Blend};
    static const ModeRow rows[] = {
        {{0x0, 0x4, 0x40}, fog, Shade::Flat, Blend::Modulate, Alpha::Opaque},
        {{0x20, 0x60, 0x860}, fog, Shade::Gouraud, Blend::Modulate, Alpha::Opaque},
        {{0x80, 0xC0, 0xC4, 0xC8}, fog, Shade::Flat, Blend::OfGivenTexture},
        {{0x90, 0xD0}, fog, Shade::Flat, Blend::Light},
        {{lit}, fog, Shade::GouraudIfLit, Blend::ModulateIfLit, Alpha::OfTexture, shade_last},
        {{DrawBlit}, clear, Shade::Flat, Blend::Picture, Alpha::Picture, blend_last},
        {{sky, sky | DrawVertexFog}, fog, Shade::Flat, Blend::OfTexture},
        {{DrawGlyphs}, clear, Shade::Flat, Blend::Modulate},
        {{with_corner_alpha}, clear, Shade::Gouraud, Blend::ModulateAlpha},
        {{with_constant_alpha}, clear, Shade::Flat, Blend::ModulateAlpha, Alpha::Blended},
        {{water}, fog, Shade::Flat, Blend::ModulateAlpha, Alpha::Blended},
    };
    const int key = mode & ~(DrawCullsClockwise | DrawCullsCounterClockwise);
    const auto row = std::ranges::find_if(
        rows, [&](const ModeRow& candidate) { return std::ranges::count(candidate.Modes, key); });
    return row == std::end(rows) ? nullptr : row;
}

// What the rules of a row ask about.
struct ModeFacts {
    uint32_t PictureFlags, FrameFlags, GivenFlags;
    bool HasAlphaTextures, CanModulateAlpha;

    bool IsTransparent() const { return PictureFlags & TextureHasAlpha; }
    bool IsLit() const { return !(FrameFlags & TextureUnlit); }
};

uint32_t ShadeModeBy(Shade rule, const ModeFacts& facts)
{
    const bool is_smooth = rule == Shade::Gouraud || (rule == Shade::GouraudIfLit && facts.IsLit());
    return is_smooth ? D3DSHADE_GOURAUD : D3DSHADE_FLAT;
}

uint32_t BlendModeBy(Blend rule, const ModeFacts& facts)
{
    const auto of_texture = [&](uint32_t flags) {
        const bool is_keyed = flags & TextureHasAlpha && !facts.HasAlphaTextures;
        return is_keyed ? D3DTBLEND_MODULATE : D3DTBLEND_DECAL;
    };
    const uint32_t own = of_texture(facts.PictureFlags);
    const uint32_t with_alpha =
        facts.CanModulateAlpha ? D3DTBLEND_MODULATEALPHA : D3DTBLEND_MODULATE;
    switch (rule) {
    case Blend::ModulateAlpha:
        return with_alpha;
    case Blend::ModulateIfLit:
        return facts.IsLit() ? D3DTBLEND_MODULATE : D3DTBLEND_DECAL;
    case Blend::Picture:
        return facts.IsTransparent() ? with_alpha : own;
    case Blend::Light:
        if (!facts.IsTransparent())
            return D3DTBLEND_MODULATE;
        return facts.PictureFlags & TexturePulses && facts.CanModulateAlpha ? with_alpha : own;
    case Blend::OfTexture:
        return own;
    case Blend::OfGivenTexture:
        return of_texture(facts.GivenFlags);
    default:
        return D3DTBLEND_MODULATE;
    }
}

// Null leaves it as it is.
const AlphaMode* AlphaModeBy(Alpha rule, const ModeFacts& facts)
{
    switch (rule) {
    case Alpha::Opaque:
        return &opaque;
    case Alpha::Blended:
        return &blended;
    case Alpha::Picture:
        return facts.IsTransparent() ? &blended : nullptr;
    case Alpha::OfTexture:
        return facts.IsTransparent() ? &blended : &opaque;
    default:
        return nullptr;
    }
}

// Counts a use of its picture, and brings that onto the board.
void Use(TextureMap& texture)
{
    ++TextureMap::CurLRUCtr;
    DirectXTexture::Behind(texture).PullIntoTextureMemory(0);
}

} // namespace

std::unique_ptr<TextureMap> D3DDevice::MakeTexture(std::string_view path)
{
    return std::make_unique<DirectXTexture>(path, textures_);
}

TextureMap* D3DDevice::LoadTexture(std::string_view name)
{
    TextureMap* texture = FindTexture(name);
    if (!texture)
        return GfxDevice::LoadTexture(name);
    DirectXTexture::Behind(*texture).PullIntoTextureMemory(0);
    return texture;
}

PixelFile D3DDevice::GetTextureFormatInfo(TextureMap* texture, const MipMapHeader& header)
{
    return textures_.ChooseFormat(static_cast<DirectXTexture&>(*texture), header);
}

void D3DDevice::LoadPalette(int number, const uint8_t* colours)
{
    textures_.LoadPalette(number, colours);
}

void D3DDevice::FreeTextureMaps()
{
    textures_.PurgeTextureMemory();
    GarbageCollectMainMemory();
}

void D3DDevice::SetConstColorVal(int red, int green, int blue)
{
    constant_colour_ = JoinChannels(255, red & 255, green & 255, blue & 255);
}

void D3DDevice::SetFogColor(float r, float g, float b)
{
    states_.SetFogColor(TruncatedColour(0, r, g, b));
}

void D3DDevice::SetTextureMode(TextureMap* texture, int mode, TextureMap* second)
{
    if (FrozenTexture)
        texture = FrozenTexture;
    if ((mode ^ CurDrawMode) & DrawUndithered)
        states_.SetDithering(!(mode & DrawUndithered));

    if (mode & DrawTextured) {
        CheckTexturesOfMode(texture, mode, second);
        second ? SelectTwoTextures(*texture, *second) : SelectTexture(*texture);
        tint_ = frame_->Tint & device_tint_;
        constant_colour_ = frame_->Flags & TextureHasAlpha ? tint_ | OpaqueAlpha : tint_;
    } else {
        frame_ = second_ = nullptr;
    }
    DXSetTextureHandle(hardware_.lpD3DDevice2, HasSoundHandle() ? handle_ : NoTextureHandle);

    mode &= ~DrawSmallLevelsOnly;
    const bool texture_clamps = texture_flags_ & (TextureClampsU | TextureClampsV);
    states_.SetTextureWrapping(!texture_clamps && !(mode & DrawClamped));
    states_.SetClampingOfMode(mode & DrawClamped);
    SetStatesOfMode(mode, texture);
    if (mode != CurDrawMode)
        states_.ChangeMode(CurDrawMode, mode);
    CurDrawMode = mode;
}

void D3DDevice::SelectTexture(TextureMap& texture)
{
    TextureMap* const frame = ChooseTexture(&texture, pages_shown_);
    const uint32_t clock = AnimTextureClocks[texture.AnimClock];
    const bool is_current = &texture == frame_ && !texture.Alias && HasSoundHandle();
    if (!is_current || clock != animation_clock_) {
        if (texture.AnimTotalTime)
            animation_clock_ = clock;
        frame_ = frame;
        second_ = nullptr;
        Use(*frame_);
        FetchHandle();
    }
    // Other modes change these while the texture stays.
    states_.DXSetAlphaMode(AlphaModeOf(*frame_, hardware_.D3DCapFlags.BlendsOntoOne));
    texture_flags_ = frame_->Flags;
    motion_ = *frame_;
}

void D3DDevice::SelectTwoTextures(TextureMap& first, TextureMap& second)
{
    if (&first != frame_ || !HasSoundHandle()) {
        frame_ = &first;
        Use(first);
        FetchHandle();
        texture_flags_ = first.Flags & ~TextureHasAlpha;
        MoveTextureOn(first, pages_shown_);
    }
    if (&second != second_ || !DirectXTexture::Behind(second).Surface) {
        second_ = &second;
        Use(second);
        MoveTextureOn(second, pages_shown_);
    }
}

void D3DDevice::FetchHandle()
{
    const DirectXTexture& picture = DirectXTexture::Behind(*frame_);
    CheckResult(
        picture.D3DTexture->GetHandle(hardware_.lpD3DDevice2, &handle_), "gettexturehandle failed");
    handle_upload_ = picture.Upload;
}

// Any texture that comes onto the board may have pushed the current one out.
bool D3DDevice::HasSoundHandle() const
{
    const DirectXTexture* const picture = frame_ ? &DirectXTexture::Behind(*frame_) : nullptr;
    return picture && picture->Surface && picture->Upload == handle_upload_;
}

IDirect3DDevice2& D3DDevice::ReadyToDraw()
{
    if (frame_ && !HasSoundHandle()) {
        Use(*frame_);
        FetchHandle();
        DXSetTextureHandle(hardware_.lpD3DDevice2, handle_);
    }
    return *hardware_.lpD3DDevice2;
}

void D3DDevice::SetStatesOfMode(int mode, const TextureMap* given)
{
    const ModeRow* const row = RowOf(mode);
    if (!row)
        return;
    const ModeFacts facts = {
        .PictureFlags = frame_ ? DirectXTexture::Behind(*frame_).Flags : 0,
        .FrameFlags = texture_flags_,
        .GivenFlags = frame_ ? given->Flags : 0,
        .HasAlphaTextures = hardware_.D3DCapFlags.AlphaTextures,
        .CanModulateAlpha = hardware_.D3DCapFlags.ModulateAlpha};

    row->FogRule == Fog::Allowed ? states_.AllowFog() : states_.ForbidFog();
    for (const Step step : row->Order) {
        if (step == Step::Shade)
            states_.SetShadeMode(ShadeModeBy(row->ShadeRule, facts));
        else if (step == Step::Blend)
            states_.SetBlendMode(BlendModeBy(row->BlendRule, facts));
        else if (const AlphaMode* alpha = AlphaModeBy(row->AlphaRule, facts))
            states_.DXSetAlphaMode(*alpha);
    }
    if (row->Modes[0] == DrawGlyphs)
        states_.SetDithering(false);
    if (row->Modes[0] == lit)
        lights_fancily_ = texture_flags_ & (TextureMoves | TexturePulses) || tint_ != White;
}
