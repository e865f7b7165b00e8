#include "devices/direct_draw/direct3d_objects.h"

#include <algorithm>
#include <cmath>

HRESULT
IDirect3D2::CreateDevice(D3DDeviceKind, IDirectDrawSurface* target, IDirect3DDevice2** device)
{
    return MakeObject(NoteCall("Direct3D.CreateDevice"), device, target);
}

HRESULT IDirect3D2::CreateViewport(IDirect3DViewport2** viewport, std::nullptr_t)
{
    return MakeObject(NoteCall("Direct3D.CreateViewport"), viewport);
}

HRESULT IDirect3D2::CreateMaterial(IDirect3DMaterial2** material, std::nullptr_t)
{
    return MakeObject(NoteCall("Direct3D.CreateMaterial"), material);
}

HRESULT IDirect3DMaterial2::SetMaterial(const D3DMATERIAL& material)
{
    const auto& [size, red, green, blue, alpha, ramp_size] = material;
    if (const HRESULT failure =
            NoteCall("Material.SetMaterial", red, green, blue, alpha, ramp_size))
        return failure;
    const auto channel = [](float part) {
        return int(std::lround(255 * std::clamp(part, 0.f, 1.f)));
    };
    colour_ = {channel(red), channel(green), channel(blue)};
    return DD_OK;
}

HRESULT IDirect3DMaterial2::GetHandle(IDirect3DDevice2*, uint32_t* handle)
{
    *handle = Handle();
    return NoteCall("Material.GetHandle");
}

HRESULT IDirect3DViewport2::SetViewport2(const D3DVIEWPORT2& view)
{
    return NoteCall(
        "Viewport.SetViewport2", view.X, view.Y, view.Width, view.Height, view.ClipX, view.ClipY,
        view.ClipWidth, view.ClipHeight, view.MinZ, view.MaxZ);
}

HRESULT IDirect3DViewport2::SetBackground(uint32_t material_handle)
{
    if (const HRESULT failure = NoteCall("Viewport.SetBackground", material_handle))
        return failure;
    background_ = dynamic_cast<IDirect3DMaterial2*>(OfHandle(material_handle));
    return background_ ? DD_OK : DDERR_INVALIDPARAMS;
}

HRESULT IDirect3DViewport2::Clear(const D3DRECT& rectangle, uint32_t flags)
{
    const auto [left, top, right, bottom] = rectangle;
    if (const HRESULT failure = NoteCall("Viewport.Clear", flags, left, top, right, bottom))
        return failure;
    if (!target_ || !background_)
        return DDERR_INVALIDPARAMS;
    const Area area = AreaBetween(left, top, WholePixels(right) - 1, WholePixels(bottom) - 1);
    if (flags & D3DCLEAR_TARGET)
        target_->Picture().Fill(area, background_->Colour());
    if (flags & D3DCLEAR_ZBUFFER && target_->Attached())
        target_->Attached()->Picture().FillDepth(area, 1);
    return DD_OK;
}

IDirect3DDevice2::IDirect3DDevice2(IDirectDrawSurface* target) : CountedObject("Device")
{
    target_ = target;
}

HRESULT IDirect3DDevice2::GetCaps(D3DDEVICEDESC* hardware, D3DDEVICEDESC* software)
{
    const BoardProfile& board = TheBoard.Profile;
    *software = {};
    *hardware = {
        .ColorModel = D3DCOLOR_RGB,
        .TextureCaps = board.HasAlphaTextures * D3DPTEXTURECAPS_ALPHA |
                       board.TakesSquareTexturesOnly * D3DPTEXTURECAPS_SQUAREONLY,
        .TextureBlendCaps = board.ModulatesAlpha * D3DPTBLENDCAPS_MODULATEALPHA,
        .TextureFilterCaps = board.HasLinearFilter * D3DPTFILTERCAPS_LINEAR |
                             board.HasNearestLevelFilter * D3DPTFILTERCAPS_MIPNEAREST |
                             board.HasLinearLevelFilter * D3DPTFILTERCAPS_MIPLINEAR,
        .DestBlendCaps = board.AddsColours * D3DPBLENDCAPS_ONE,
        .RasterCaps = board.HasTableFog * D3DPRASTERCAPS_FOGTABLE |
                      board.HasVertexFog * D3DPRASTERCAPS_FOGVERTEX};
    return NoteCall("Device.GetCaps");
}

HRESULT IDirect3DDevice2::EnumTextureFormats(EnumerationCallback callback, void* context)
{
    if (const HRESULT failure = NoteCall("Device.EnumTextureFormats"))
        return failure;
    for (const SurfaceFormat format : TheBoard.Profile.TextureFormats)
        if (callback({.PixelFormat = PixelFormatOf(format)}, context) != 1)
            break;
    return DD_OK;
}

HRESULT IDirect3DDevice2::AddViewport(IDirect3DViewport2* viewport)
{
    if (const HRESULT failure = NoteCall("Device.AddViewport"))
        return failure;
    viewport->target_ = static_cast<IDirectDrawSurface*>(target_);
    return DD_OK;
}

HRESULT IDirect3DDevice2::SetCurrentViewport(IDirect3DViewport2*)
{
    return NoteCall("Device.SetCurrentViewport");
}

HRESULT IDirect3DDevice2::SetRenderState(D3DRENDERSTATETYPE state, uint32_t value)
{
    if (const HRESULT failure = NoteCall("Device.SetRenderState", state, value))
        return failure;
    states_[state] = value;
    return DD_OK;
}

HRESULT IDirect3DDevice2::SetLightState(D3DLIGHTSTATETYPE state, uint32_t value)
{
    if (const HRESULT failure = NoteCall("Device.SetLightState", state, value))
        return failure;
    if (state == D3DLIGHTSTATE_FOGMODE)
        light_fog_mode_ = value;
    return DD_OK;
}

HRESULT IDirect3DDevice2::BeginScene()
{
    const HRESULT failure = NoteCall("Device.BeginScene");
    return failure ? failure : target_->State();
}

HRESULT IDirect3DDevice2::EndScene()
{
    const HRESULT failure = NoteCall("Device.EndScene");
    return failure ? failure : target_->State();
}
