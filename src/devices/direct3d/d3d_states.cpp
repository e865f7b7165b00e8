#include "devices/direct3d/d3d_states.h"

#include <bit>

#pragma GCC diagnostic ignored "-Wconversion-null" // handles are numbers, and NULL is none

namespace {

constexpr float fogstart = 0.65f, fogend = 1, vfogstart = 0.65f, vfogend = 1;

constexpr uint32_t FLOAT_INT(float value)
{
    return std::bit_cast<uint32_t>(value);
}

} // namespace

void DXSetTextureHandle(IDirect3DDevice2* device, uint32_t handle)
{
    if (handle == NoTextureHandle)
        D3D_CALL(device, SetRenderState(D3DRENDERSTATE_TEXTUREHANDLE,NULL));
    else
        D3D_CALL(device, SetRenderState(D3DRENDERSTATE_TEXTUREHANDLE,handle));
}

void D3DStates::SetStartStates()
{
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_TEXTUREHANDLE,NULL));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_ANTIALIAS,0));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_TEXTUREADDRESS,D3DTADDRESS_WRAP));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_TEXTUREPERSPECTIVE,1));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_WRAPU,0));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_WRAPV,0));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_ZENABLE,1));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_ZWRITEENABLE,1));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_ZFUNC,D3DCMP_LESSEQUAL));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_FILLMODE,D3DFILL_SOLID));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_SHADEMODE,D3DSHADE_GOURAUD));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_CULLMODE,D3DCULL_NONE));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_LINEPATTERN,0));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_MONOENABLE,0));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_ROP2,R2_COPYPEN));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_PLANEMASK,0xffffffff));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_LASTPIXEL,1));
    SetFilters();
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_SRCBLEND,D3DBLEND_ONE));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_DESTBLEND,D3DBLEND_ZERO));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_TEXTUREMAPBLEND,D3DTBLEND_MODULATE));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_ALPHATESTENABLE,0));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_ALPHAREF,0.));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_ALPHAFUNC,D3DCMP_ALWAYS));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_ALPHABLENDENABLE,0));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_DITHERENABLE,0));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_FOGENABLE,0));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_COLORKEYENABLE,0));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_SPECULARENABLE,0));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_ZVISIBLE,0));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_SUBPIXEL,1));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_SUBPIXELX,0));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_STIPPLEDALPHA,0));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_FOGCOLOR,0));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_FOGTABLESTART,FLOAT_INT(fogstart)));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_FOGTABLEEND,FLOAT_INT(fogend)));
    D3D_CALL(device_, SetLightState(D3DLIGHTSTATE_FOGSTART,FLOAT_INT(vfogstart)));
    D3D_CALL(device_, SetLightState(D3DLIGHTSTATE_FOGEND,FLOAT_INT(vfogend)));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_STIPPLEENABLE,0));
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_ZBIAS,0));
    D3D_CALL(device_, SetLightState(D3DLIGHTSTATE_MATERIAL,NULL));
    D3D_CALL(device_, SetLightState(D3DLIGHTSTATE_AMBIENT,0));
    D3D_CALL(device_, SetLightState(D3DLIGHTSTATE_COLORMODEL,D3DCOLOR_RGB));
}

void D3DStates::SetFilters() const
{
    const bool is_plain =
        hardware_.D3DCapFlags.MipmappingOff || hardware_.MustConvertToSquareTexture;
    const uint32_t offered =
        is_plain ? D3DPTFILTERCAPS_LINEAR : hardware_.D3DCapFlags.TextureFilters;
    if (offered & D3DPTFILTERCAPS_MIPLINEAR) {
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_TEXTUREMAG,D3DFILTER_MIPLINEAR));
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_TEXTUREMIN,D3DFILTER_MIPLINEAR));
    } else if (offered & D3DPTFILTERCAPS_MIPNEAREST) {
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_TEXTUREMAG,D3DFILTER_MIPNEAREST));
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_TEXTUREMIN,D3DFILTER_MIPNEAREST));
    } else if (offered & D3DPTFILTERCAPS_LINEAR) {
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_TEXTUREMAG,D3DFILTER_LINEAR));
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_TEXTUREMIN,D3DFILTER_LINEAR));
    } else {
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_TEXTUREMAG,D3DFILTER_NEAREST));
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_TEXTUREMIN,D3DFILTER_NEAREST));
    }
}

void D3DStates::SetShadeMode(uint32_t shademode)
{
    if (shade_mode_.Changes(shademode))
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_SHADEMODE,shademode));
}

void D3DStates::SetBlendMode(uint32_t blendmode)
{
    if (blend_mode_.Changes(blendmode))
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_TEXTUREMAPBLEND,blendmode));
}

void D3DStates::DXSetAlphaMode(const AlphaMode& mode)
{
    if (!hardware_.D3DCapFlags.AlphaTextures)
        return;
    const auto [blends, srcmode, destmode, func] = mode;
    if (blends_.Changes(blends)) {
        if (blends) {
            D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_BLENDENABLE,1));
            D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_ALPHATESTENABLE,1));
        } else {
            D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_BLENDENABLE,0));
            D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_ALPHATESTENABLE,0));
        }
    }
    if (alpha_test_.Changes(func))
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_ALPHAFUNC,func));
    if (source_blend_.Changes(srcmode))
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_SRCBLEND,srcmode));
    if (destination_blend_.Changes(destmode))
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_DESTBLEND,destmode));
}

void D3DStates::SetDithering(bool on)
{
    if (std::exchange(GfxDevice::CurDitherMode, on) == on)
        return;
    if (on)
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_DITHERENABLE,1));
    else
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_DITHERENABLE,0));
}

void D3DStates::SetTextureWrapping(bool is_wrapped)
{
    if (is_wrapped_.Changes(is_wrapped))
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_TEXTUREADDRESS,
                                         is_wrapped?D3DTADDRESS_WRAP:D3DTADDRESS_CLAMP));
}

void D3DStates::SetClampingOfMode(bool clamped)
{
    if (!mode_clamps_.Changes(clamped))
        return;
    if (clamped)
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_TEXTUREADDRESS,D3DTADDRESS_CLAMP));
    else
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_TEXTUREADDRESS,D3DTADDRESS_WRAP));
}

void D3DStates::ChangeMode(int before, int mode)
{
    const int changed = before ^ mode;
    if (changed & DrawVertexFog) {
        if (mode & DrawVertexFog || hardware_.D3DCapFlags.VertexFog) {
            PixelFogOff();
            VertexFogOn();
        } else {
            VertexFogOff();
            PixelFogOn();
        }
    }
    if (changed & (DrawCullsClockwise | DrawCullsCounterClockwise))
        SetCulling(mode);
    SetDepthStates(mode);
}

void D3DStates::SetCulling(int mode) const
{
    if (mode & DrawCullsClockwise)
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_CULLMODE,D3DCULL_CW));
    else if (mode & DrawCullsCounterClockwise)
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_CULLMODE,D3DCULL_CCW));
    else
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_CULLMODE,D3DCULL_NONE));
}

void D3DStates::SetDepthStates(int mode) const
{
    if (!(mode & DrawTestsDepth))
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_ZFUNC,D3DCMP_ALWAYS));
    if (mode & (DrawTestsDepth | DrawWritesDepth)) {
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_ZENABLE,1));
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_ZWRITEENABLE,1));
    } else {
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_ZENABLE,0));
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_ZWRITEENABLE,0));
    }
    if (mode & DrawTestsDepth)
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_ZFUNC,D3DCMP_LESSEQUAL));
}

void D3DStates::FogOn()
{
    if (std::exchange(do_fog_, true))
        return;
    AllowFog();
    hardware_.D3DCapFlags.VertexFog ? VertexFogOn() : PixelFogOn();
}

void D3DStates::FogOff()
{
    VertexFogOff();
    PixelFogOff();
    do_fog_ = false;
}

// On a new device it takes fog for enabled already: none shows before the first ForbidFog.
void D3DStates::AllowFog()
{
    const bool has_fog = hardware_.D3DCapFlags.TableFog || hardware_.D3DCapFlags.VertexFog;
    if (do_fog_ && has_fog && fog_enabled_.Changes(true))
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_FOGENABLE,1));
}

void D3DStates::ForbidFog()
{
    if (!do_fog_ || !fog_enabled_.Changes(false))
        return;
    VertexFogOff();
    D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_FOGENABLE,0));
}

void D3DStates::SetFogColor(uint32_t fogcolor)
{
    if (fog_colour_.Changes(fogcolor))
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_FOGCOLOR,fogcolor));
}

void D3DStates::PixelFogOn() const
{
    if (do_fog_ && hardware_.D3DCapFlags.TableFog)
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_FOGTABLEMODE,D3DFOG_LINEAR));
}

void D3DStates::PixelFogOff() const
{
    if (do_fog_)
        D3D_CALL(device_, SetRenderState(D3DRENDERSTATE_FOGTABLEMODE,D3DFOG_NONE));
}

void D3DStates::VertexFogOn() const
{
    if (do_fog_ && hardware_.D3DCapFlags.VertexFog)
        D3D_CALL(device_, SetLightState(D3DLIGHTSTATE_FOGMODE,D3DFOG_LINEAR));
}

void D3DStates::VertexFogOff() const
{
    if (do_fog_)
        D3D_CALL(device_, SetLightState(D3DLIGHTSTATE_FOGMODE,D3DFOG_NONE));
}
