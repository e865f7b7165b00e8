#include "devices/glide/glide_device.h"

#include "base/fail.h"
#include "base/log.h"
#include "base/process.h"
#include "devices/colour_channels.h"
#include "devices/glide/glide_binding.h"

#include <utility>

namespace {

struct Screen {
    DisplayRes Page, Whole;
    GrResolution Code;
};

const Screen& ScreenFor(DisplayRes res)
{
    using enum DisplayRes;
    static constexpr Screen screens[] = {
        {Res320x200, Res640x480, GrResolution::R640x480},
        {Res320x240, Res320x240, GrResolution::R320x240},
        {Res512x384, Res512x384, GrResolution::R512x384},
        {Res640x400, Res640x400, GrResolution::R640x400},
        {Res640x480, Res640x480, GrResolution::R640x480},
        {Res800x600, Res800x600, GrResolution::R800x600},
    };
    const auto found = std::ranges::find(screens, res, &Screen::Page);
    if (found == std::end(screens))
        Fail("bad glide resolution");
    return *found;
}

void GlideMessageHandler(const platform::Event& event)
{
    if (const auto* window = std::get_if<platform::Activated>(&event)) {
        ProgramNeedsToSleep = !window->Active;
        Log(window->Active ? "gactivate" : "gdeactivate");
        grSstControl(window->Active ? GrControl::TakeMonitor : GrControl::LeaveMonitor);
    }
}

} // namespace

GlideDevice::GlideDevice(DisplayRes res, uint32_t flags) : never_fogs_(flags & NeverFogs)
{
    if (!glideDLLInst && !GetProcAddresses())
        Fail("Can't open glide2x.dll");

    MinZValue = 1;
    MaxZValue = GlideFarthestDepth;
    ScreenFormat = MemoryPixelFormat::Rgb565;
    CurDrawMode = CurDitherMode = 1;
    CoordOffsetX = CoordOffsetY = GlideCoordinateOffset;
    CurTextureLoadMode = TextureLoadMode::IntoTextureMemory;

    const Screen& screen = ScreenFor(res);
    screen_ = SizeOfResolution(screen.Whole);
    Width = SizeOfResolution(res).Width;
    Height = SizeOfResolution(res).Height;
    InitClippingRegion();

    grGlideInit();
    const int units = FindTextureUnits();
    grSstSelect(0);
    grGlideShamelessPlug(false);
    constexpr int colour_buffers = 2, depth_buffers = 1;
    if (!grSstWinOpen(nullptr, screen.Code, 0, 0, 0, colour_buffers, depth_buffers))
        Fail("Hardware init failed. 3dfx not present?");
    AddWindozeMessageHandler(GlideMessageHandler);

    memory_.Open(units);
    for (int unit = 0; unit < units; ++unit) {
        constexpr int smooth = 1, nearest_level = 1;
        grTexFilterMode(unit, smooth, smooth);
        grTexMipMapMode(unit, nearest_level, false);
        grTexClampMode(unit, GrEdge::Wrap, GrEdge::Wrap);
    }
    settings_.Begin();
    grRenderBuffer(GrBuffer::Back);
    grGammaCorrectionValue(1.2f);
}

GlideDevice::~GlideDevice()
{
    RemoveWindozeMessageHandler(GlideMessageHandler);
    ProgramNeedsToSleep = false;
    grGlideShutdown();
}

int GlideDevice::FindTextureUnits()
{
    GrHardware hardware;
    if (!grSstQueryHardware(&hardware))
        Fail("Failed to detect graphics hardware");

    constexpr int plain_type = 0, rush_type = 1, last_plain_revision = 0x1000;
    is_rush_ = hardware.BoardType == rush_type ||
               (hardware.BoardType == plain_type && hardware.ChipRevision > last_plain_revision);

    const int units = std::clamp(hardware.TextureUnits, 0, MostTextureUnits);
    if (units == 0)
        Fail("No Texture Units detected on 3dfx card");
    for (int unit = 0; unit < units; ++unit)
        if (!is_rush_ && hardware.UnitMemory[unit] == 0)
            forces_high_colour_ = true;
    return units;
}

void GlideDevice::WithAllDepthsWritten(auto clear)
{
    const bool mask = settings_.DepthMask();
    const GrDepthMode mode = settings_.DepthMode();
    settings_.SetDepthMask(true);
    settings_.SetDepthMode(GrDepthMode::On);
    clear();
    settings_.SetDepthMode(mode);
    settings_.SetDepthMask(mask);
}

void GlideDevice::ClearScreen(int red, int green, int blue)
{
    const uint32_t colour = JoinChannels(0, uint8_t(red), uint8_t(green), uint8_t(blue));
    WithAllDepthsWritten([&] { grBufferClear(colour, 0, GlideFarthestDepth); });
}

void GlideDevice::ClearRegion(int red, int green, int blue, int x1, int y1, int x2, int y2)
{
    WithAllDepthsWritten([&] {
        grClipWindow(x1, y1, x2, y2);
        ClearScreen(red, green, blue);
        grClipWindow(0, 0, Width, Height);
    });
}

void GlideDevice::PageSwap()
{
    memory_.BeginFrame();
    AnimTextureClocks[0] = int(++pages_shown_);
    grBufferSwap(0);
}

void GlideDevice::RenderToVisiblePage(int on)
{
    grRenderBuffer(on ? GrBuffer::Front : GrBuffer::Back);
}

void GlideDevice::PassThru(int on)
{
    grSstControl(on ? GrControl::LeaveMonitor : GrControl::TakeMonitor);
    if (!on)
        ClearScreen(0, 0, 0);
}

uint32_t GlideDevice::SetTintMask(uint32_t argb)
{
    return std::exchange(tint_mask_, argb);
}

void GlideDevice::SetConstColorVal(int red, int green, int blue)
{
    settings_.SetConstantColor(JoinChannels(255, uint8_t(red), uint8_t(green), uint8_t(blue)));
}

void GlideDevice::LoadFogTable(const uint8_t* table)
{
    grFogTable(table);
}

void GlideDevice::SetFogValue(int density)
{
    constexpr int densest = 100;
    GrFogTable table;
    guFogGenerateExp(table.data(), float(std::min(density, densest)) / densest);
    grFogTable(table.data());
}

void GlideDevice::SetFogColor(float r, float g, float b)
{
    settings_.SetFogColor(TruncatedColour(0, r, g, b));
}

void GlideDevice::FogOn()
{
    if (!never_fogs_ && !std::exchange(fogs_, true))
        grFogMode(GrFog::ByTable);
}

void GlideDevice::FogOff()
{
    if (std::exchange(fogs_, false))
        grFogMode(GrFog::Off);
}
