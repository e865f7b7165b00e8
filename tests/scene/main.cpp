#include "base/base_steps.h"
#include "base/fail.h"
#include "base/window_geometry.h"
#include "devices/board/graphics_board.h"
#include "devices/device_steps.h"
#include "gfx/gfx_steps.h"
#include "gfx/true_color_bitmap.h"
#include "scene/scene_pages.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <thread>

// Shows a scene on one of the devices that the client doesn't use. It runs where it finds the
// practice world, such as in build/check/world. With --save it writes one frame as a Targa file and
// needs no display.

namespace {

constexpr char usage[] = "scene [--device 8bit|direct3d|glide] [--board default|small]\n"
                         "      [--page flight|chart|effects] [--frame N] [--save FILE]";

struct {
    const SceneDevice* Device;
    const ScenePage* Page;
    uint32_t Frame = 0;
    std::string File;
} options;

template <class Row>
const Row* Find(std::span<const Row> table, std::string_view name)
{
    const auto found = std::ranges::find(table, name, &Row::Name);
    return found == table.end() ? nullptr : &*found;
}

bool TakeOption(std::string_view name, std::string_view value)
{
    if (name == "--device")
        return (options.Device = Find(SceneDevices, value));
    if (name == "--page")
        return (options.Page = Find(ScenePages, value));
    if (name == "--board") {
        TheBoard.Profile = value == "small" ? SmallBoardProfile() : BoardProfile();
        return value == "small" || value == "default";
    }
    if (name == "--save")
        return !(options.File = value).empty();
    const auto [end, error] = std::from_chars(value.begin(), value.end(), options.Frame);
    return name == "--frame" && error == std::errc() && end == value.end();
}

// The program's own clocks follow the frames, so the system's sets the pace. Frames that come too
// late are left out, but after a sleep the flight goes on where it stood.
[[noreturn]] void Fly(const FramePainter& paint)
{
    using Frames = std::chrono::duration<int64_t, std::ratio<1, FramesASecond>>;
    using Clock = std::chrono::steady_clock;
    platform::ShowWindow();
    for (auto start = Clock::now();;) {
        const Frames now = std::chrono::floor<Frames>(Clock::now() - start);
        paint(options.Frame + uint32_t(now.count()));
        CurGfxDevice->PageSwap();

        const auto before_events = Clock::now();
        DoVeryOften();
        start += Clock::now() - before_events;
        std::this_thread::sleep_until(start + now + Frames(1));
    }
}

void RunScene(int, char**)
{
    OpenSceneDevice(*options.Device);
    const FramePainter paint = options.Page->Prepare();
    if (options.File.empty())
        Fly(paint);
    paint(options.Frame);
    if (!CurGfxDevice->ScreenCapture()->WriteTGAFile(options.File))
        Fail("cannot write %s", options.File.c_str());
}

void SetWindowVars()
{
    MainWindowWidth = 640;
    MainWindowHeight = 480;
}

} // namespace

int main(int count, char** arguments)
{
    options.Device = &SceneDevices.front();
    options.Page = &ScenePages.front();
    for (int i = 1; i < count; i += 2) {
        if (i + 1 == count || !TakeOption(arguments[i], arguments[i + 1])) {
            std::puts(usage);
            return 1;
        }
    }
    if (!options.File.empty())
        setenv("SDL_VIDEODRIVER", "dummy", 1);
    const LibrarySteps libraries[] = {BaseSteps, GfxSteps, DeviceSteps};
    RunProgram(
        {
            .ApplicationName = "Scene",
            .Icon = {},
            .Libraries = libraries,
            .SetMainWindowVars = SetWindowVars,
            .RealMain = RunScene,
            .OSSaysExitProgram = [] {},
        },
        count, arguments);
}
