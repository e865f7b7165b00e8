#include "devices/texture_choice.h"

#include "base/fail.h"
#include "base/ticks.h"
#include "base/trigonometry.h"
#include "gfx/vertex_records.h"

namespace {

constexpr int tick_bits = 6; // speeds are given for 64 ticks

// Up for one period and down for the next.
float PulseAt(const TextureLook& look, uint32_t ticks)
{
    const int64_t period = look.PulsePeriod;
    if (period < 2)
        return look.PulseHigh;
    const int64_t time = ticks % (2 * period);
    const int64_t phase = time > period ? 2 * period - time : time;
    return look.PulseLow + (look.PulseHigh - look.PulseLow) * float(phase) / float(period - 1);
}

float ScrollAt(int speed, uint32_t ticks)
{
    return uint16_t(ticks * uint32_t(speed) >> tick_bits) / 65536.f;
}

} // namespace

TextureMap* ChooseTexture(TextureMap* texture, uint32_t page)
{
    if (FrozenTexture)
        texture = FrozenTexture;
    if (!texture)
        return nullptr;
    TextureMap& frame = texture->CurrentFrame();
    MoveTextureOn(frame, page);
    return &frame;
}

void CheckTexturesOfMode(const TextureMap* texture, int mode, const TextureMap* second)
{
    if (!texture)
        Fail("no texture map specified for mode=%x", mode);
    if (mode & DrawTwoTextures && !second)
        Fail("2-texture mode called with no second map!");
    if (!(mode & DrawTwoTextures) && second)
        Fail("2 textures passed for 1");
}

void MoveTextureOn(TextureMap& texture, uint32_t page)
{
    if (texture.LastUpdateFrame == page)
        return;
    texture.LastUpdateFrame = page;
    const uint32_t ticks = GetTimerCount();
    if (texture.Flags & TexturePulses)
        texture.PulseIntensity = PulseAt(texture, ticks);
    if (!(texture.Flags & TextureMoves))
        return;
    texture.ScrollOffsetU = ScrollAt(texture.ScrollU, ticks);
    texture.ScrollOffsetV = ScrollAt(texture.ScrollV, ticks);
    if (texture.Rotate) {
        const uint16_t angle = uint16_t(int64_t(ticks) * texture.Rotate >> tick_bits);
        texture.RotateCos = WORDCos(angle) / 32767.f;
        texture.RotateSin = WORDSin(angle) / 32767.f;
    }
}

std::array<float, 2>
MovedPlace(const std::optional<TextureMotion>& motion, float side, float u, float v)
{
    if (!motion)
        return {u, v};
    const float middle = side / 2, du = u - middle, dv = v - middle;
    return {
        du * motion->RotateCos + dv * motion->RotateSin + middle + motion->ScrollOffsetU * side,
        dv * motion->RotateCos - du * motion->RotateSin + middle + motion->ScrollOffsetV * side};
}
