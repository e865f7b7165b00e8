#include "base/text_format.h"
#include "build_folders.h"
#include "gfx/textures.h"
#include "gfx/vga565_device.h"
#include "gui/columnar_text_box.h"
#include "gui/fonts.h"
#include "gui/redraw.h"
#include "gui/toolkit_textures.h"
#include "platform/os_window.h"

#include <benchmark/benchmark.h>
#include <strings.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>

// What players have open all evening: a chat, and a table of games or cards.

namespace {

// Puts a list alone on the screen.
template <class Box>
Box* Show(Box* box)
{
    static const bool is_open = [] {
        setenv("SDL_VIDEODRIVER", "dummy", 1);
        std::filesystem::current_path(WorldFolder);
        if (platform::OpenWindow("Benchmark", {0, 0, 1000, 700}, {}))
            std::abort();
        DeviceMakers[DisplayDevice::Software] = MakeDevice<VGA565Device>;
        notgahook = AcceptMissingTexture;
        InitDisplay(DisplayDevice::Software, 1000, 700);
        InitFonts();
        LoadToolkitTextures();
        return true;
    }();
    benchmark::DoNotOptimize(is_open);
    KillAllGUIObjects();
    GUIObjList.push_back(box);
    box->Width = 600;
    box->Height = 500;
    box->Background = CurGfxDevice->LoadTexture("backgrnd/galvtile.tga");
    return box;
}

void Say(GUITextBox* chat)
{
    static int count = 0;
    chat->AddLineAtBottom(SPrintF(
        "@RYsolde (%d): @KDoes anybody know when the next draft begins? The board by the gate "
        "still shows yesterday's, {2}{B} and the innkeeper only @Bshrugs@K.",
        count++));
}

GUITextBox* NewChat(int lines)
{
    auto* const chat = Show(new GUITextBox(0, 0, 0, 0, {}));
    chat->WordWrap = true;
    chat->LayoutChildren();
    chat->BeginUpdate();
    for (int i = 0; i < lines; ++i)
        Say(chat);
    chat->EndUpdate();
    chat->ScrollToBottom();
    return chat;
}

void RedrawChat(benchmark::State& state)
{
    GUITextBox* const chat = NewChat(2000);
    for (auto _ : state) {
        chat->RedrawRegion();
        GUIRedrawWindows();
    }
}
BENCHMARK(RedrawChat)->Unit(benchmark::kMillisecond);

void AddLineToChat(benchmark::State& state)
{
    const int lines = int(state.range(0));
    GUITextBox* chat = NewChat(lines);
    for (auto _ : state) {
        Say(chat);
        chat->ScrollToBottom();
    }
}
BENCHMARK(AddLineToChat)->Arg(10)->Arg(10'000)->Iterations(1000)->Unit(benchmark::kMicrosecond);

std::vector<std::string> Rows()
{
    std::vector<std::string> rows;
    for (int i = 0; i < 5000; ++i)
        rows.push_back(SPrintF(
            "%d&@RCard %d&Creature&{%d}{B}&%d&%d&Town Clerk&%s&Common&Draw a card for each town.",
            i % 4, i * 7919 % 5000, i % 7, i % 5, i % 6, i % 2 ? "Gates" : "Bells"));
    return rows;
}

// By a column with few different texts, so that most comparisons go on to the next one.
void SortTable(benchmark::State& state)
{
    auto* const table = Show(new ColumnarTextBox(0, 0, 0, 0));
    for (int i = 0; i < 10; ++i)
        table->AddColumn("Title", 60);
    table->BeginUpdate();
    for (const std::string& row : Rows())
        table->AddLineAtBottom(row);
    table->EndUpdate();
    int column = 0;
    for (auto _ : state)
        table->SortBy(column = 1 - column, 1);
}
BENCHMARK(SortTable)->Unit(benchmark::kMillisecond);

// What the standard library needs for plain texts.
void SortStrings(benchmark::State& state)
{
    const std::vector<std::string> rows = Rows();
    for (auto _ : state) {
        std::vector<std::string> sorted = rows;
        std::ranges::stable_sort(sorted, [](const std::string& a, const std::string& b) {
            return strcasecmp(a.c_str(), b.c_str()) < 0;
        });
    }
}
BENCHMARK(SortStrings)->Unit(benchmark::kMillisecond);

} // namespace
