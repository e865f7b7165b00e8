#include "build_folders.h"
#include "devices/device_steps.h"
#include "scene/island_flight.h"
#include "scene/scene_pages.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <filesystem>
#include <utility>

namespace {

void StartOnce()
{
    static bool has_started = false;
    if (std::exchange(has_started, true))
        return;
    setenv("SDL_VIDEODRIVER", "dummy", 0);
    std::filesystem::current_path(WorldFolder);
    if (platform::OpenWindow("Benchmark", {0, 0, 640, 480}, {}))
        std::abort();
    for (const ProgramStep& step : DeviceSteps.Start)
        step.Run();
}

// A frame of 640 x 480, drawn and shown. The frames come from all round the island.
void Fly(benchmark::State& state, const SceneDevice& device)
{
    StartOnce();
    OpenSceneDevice(device);
    const FramePainter paint = PrepareFlight();
    uint32_t frame = 0;
    for (auto _ : state) {
        paint(frame = (frame + 97) % IslandFlight::FramesARound);
        CurGfxDevice->PageSwap();
    }
}

void Flight8Bit(benchmark::State& state)
{
    Fly(state, SceneDevices[0]);
}
BENCHMARK(Flight8Bit)->Unit(benchmark::kMillisecond);

void FlightDirect3D(benchmark::State& state)
{
    Fly(state, SceneDevices[2]);
}
BENCHMARK(FlightDirect3D)->Unit(benchmark::kMillisecond);

void FlightGlide(benchmark::State& state)
{
    Fly(state, SceneDevices[1]);
}
BENCHMARK(FlightGlide)->Unit(benchmark::kMillisecond);

} // namespace
