#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gfx/vga565_device.h"
#include "platform/os_window.h"

#include <benchmark/benchmark.h>

#include <cstdlib>

namespace {

constexpr std::string_view run = "Whenever the town hall clock strikes, each player draws one.";
static_assert(run.size() == 60);

Font2& OpenFont()
{
    static Font2& font = []() -> Font2& {
        setenv("SDL_VIDEODRIVER", "dummy", 0);
        if (platform::OpenWindow("Benchmark", {0, 0, 800, 600}, {}))
            std::abort();
        DeviceMakers[DisplayDevice::Software] = MakeDevice<VGA565Device>;
        InitDisplay(DisplayDevice::Software, 800, 600);
        return *new Font2("sserife.fon", 0, 16);
    }();
    return font;
}

void PrintRun(benchmark::State& state)
{
    Font2& font = OpenFont();
    for (auto _ : state)
        font.Print(10, 10, run);
}
BENCHMARK(PrintRun);

// What is left when the run's mask is ready.
void BlendMask(benchmark::State& state)
{
    const TextExtent size = OpenFont().TextSize(run);
    const auto font = platform::RasterFont::Open("sserife.fon", 0, 16);
    std::vector<uint8_t> mask(size_t(size.Width) * size.Height);
    font->Draw(run, false, mask, size.Width);
    for (auto _ : state)
        CurGfxDevice->BlitColor(
            255, 255, 255, 10, 10, size.Width, size.Height, size.Width, mask.data());
}
BENCHMARK(BlendMask);

} // namespace
