#pragma once

#include "devices/cached.h"
#include "devices/direct3d/d3d_hardware.h"

// The render states of the Direct3D device. Most are set only when they differ from what was set
// last. Main thread only.

constexpr uint32_t NoTextureHandle = 0xFFFFFFFF;
void DXSetTextureHandle(IDirect3DDevice2* device, uint32_t handle);

struct AlphaMode {
    bool Blends; // and tests
    uint32_t Source, Destination, Test;
};

class D3DStates {
public:
    explicit D3DStates(const D3DHardware& hardware)
        : hardware_(hardware), device_(hardware.lpD3DDevice2)
    {
    }

    void SetStartStates();

    void SetShadeMode(uint32_t shademode);
    void SetBlendMode(uint32_t blendmode);
    void DXSetAlphaMode(const AlphaMode& mode); // only on a board with alpha textures
    void SetDithering(bool on);

    // Two ways to the same state, and neither knows what the other has set.
    void SetTextureWrapping(bool is_wrapped);
    void SetClampingOfMode(bool clamped);

    // The fog kind, culling and depth of a mode that differs from the one before.
    void ChangeMode(int before, int mode);

    // Fog shows while it is asked for and the current mode allows it.
    void FogOn();
    void FogOff();
    void AllowFog();
    void ForbidFog();
    void SetFogColor(uint32_t fogcolor);

private:
    void SetFilters() const;
    void SetCulling(int mode) const;
    void SetDepthStates(int mode) const;

    // None does anything unless fog is asked for.
    void PixelFogOn() const;
    void PixelFogOff() const;
    void VertexFogOn() const;
    void VertexFogOff() const;

    const D3DHardware& hardware_;
    IDirect3DDevice2* const device_;

    Cached<uint32_t> shade_mode_, blend_mode_;
    Cached<bool> blends_;
    Cached<uint32_t> alpha_test_, source_blend_, destination_blend_;
    Cached<bool> is_wrapped_, mode_clamps_;

    bool do_fog_ = false;
    Cached<bool> fog_enabled_ = true; // though the board starts without: see AllowFog
    Cached<uint32_t> fog_colour_;
};
