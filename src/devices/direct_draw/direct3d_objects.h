#pragma once

#include "devices/direct_draw/direct3d_records.h"
#include "devices/direct_draw/direct_draw.h"

// Direct3D as a thin front on the graphics board: just what the Direct3D device calls. Main thread
// only.

class IDirect3DMaterial2 : public CountedObject {
public:
    IDirect3DMaterial2() : CountedObject("Material") {}
    HRESULT SetMaterial(const D3DMATERIAL& material);
    HRESULT GetHandle(IDirect3DDevice2* device, uint32_t* handle);

    const Rgba& Colour() const { return colour_; }

private:
    Rgba colour_;
};

class IDirect3DViewport2 : public CountedObject {
public:
    IDirect3DViewport2() : CountedObject("Viewport") {}
    HRESULT SetViewport2(const D3DVIEWPORT2& viewport);
    HRESULT SetBackground(uint32_t material_handle);
    HRESULT Clear(const D3DRECT& rectangle, uint32_t flags);

private:
    friend IDirect3DDevice2;

    HeldObject<IDirectDrawSurface> target_; // of the device that it was added to
    HeldObject<IDirect3DMaterial2> background_;
};

class IDirect3DDevice2 : public CountedObject {
public:
    explicit IDirect3DDevice2(IDirectDrawSurface* target);

    HRESULT GetCaps(D3DDEVICEDESC* hardware, D3DDEVICEDESC* software);
    HRESULT EnumTextureFormats(EnumerationCallback callback, void* context);
    HRESULT AddViewport(IDirect3DViewport2* viewport);
    HRESULT SetCurrentViewport(IDirect3DViewport2* viewport);

    HRESULT SetRenderState(D3DRENDERSTATETYPE state, uint32_t value);
    HRESULT SetLightState(D3DLIGHTSTATETYPE state, uint32_t value);

    HRESULT BeginScene();
    HRESULT EndScene();
    HRESULT
    DrawPrimitive(D3DPRIMITIVETYPE type, std::span<const D3DTLVERTEX> corners, uint32_t flags);
    HRESULT DrawIndexedPrimitive(
        D3DPRIMITIVETYPE type, std::span<const D3DTLVERTEX> corners,
        std::span<const uint16_t> indices, uint32_t flags);

private:
    // `corner` gives each of so many.
    HRESULT Draw(D3DPRIMITIVETYPE type, size_t count, auto corner);
    BoardState StateOfBoard(const IDirectDrawSurface* texture) const;
    FogRule RuleOfFog() const;

    HeldObject<IDirectDrawSurface> target_;
    std::array<uint32_t, RenderStateCount> states_{};
    uint32_t light_fog_mode_ = D3DFOG_NONE;
};

class IDirect3D2 : public CountedObject {
public:
    IDirect3D2() : CountedObject("Direct3D") {}
    HRESULT CreateDevice(D3DDeviceKind kind, IDirectDrawSurface* target, IDirect3DDevice2** device);
    HRESULT CreateViewport(IDirect3DViewport2** viewport, std::nullptr_t);
    HRESULT CreateMaterial(IDirect3DMaterial2** material, std::nullptr_t);
};
