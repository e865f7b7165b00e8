#include "base/window_geometry.h"

#include "platform/os_window.h"

#include <algorithm>
#include <cstdio>

int MainWindowWidth, MainWindowHeight;
int MainWindowLeft, MainWindowTop;
int CustomWindowWidth = 800, CustomWindowHeight = 580;
int CustomWindowLeft, CustomWindowTop;
bool CustomWindowApplied = false;
bool Update_wincfg = false;

namespace {

constexpr char file_name[] = "win.cfg";

// The stored size is larger than the client area by these.
constexpr int extra_width = 4, extra_height = 1;

constexpr int least_width = 800, least_height = 580;

// One dimension of the window, between two edges.
void Fit(int& start, int& size, int least, int from, int to)
{
    size = std::min(std::max(size, least), to - from);
    start = std::clamp(start, from, to - size);
}

} // namespace

void ReadCustomWindow()
{
    std::FILE* file = std::fopen(file_name, "r");
    if (!file)
        return;
    int width, height, left, top;
    if (std::fscanf(file, "%d %d %d %d", &width, &height, &left, &top) == 4) {
        CustomWindowWidth = width - extra_width;
        CustomWindowHeight = height - extra_height;
        CustomWindowLeft = left;
        CustomWindowTop = top;
    }
    std::fclose(file);
}

void NoteCustomWindow()
{
    if (!CustomWindowApplied)
        return;
    const platform::WindowPlace place = platform::GetWindowPlace();
    CustomWindowWidth = place.Width;
    CustomWindowHeight = place.Height;
    CustomWindowLeft = place.Left;
    CustomWindowTop = place.Top;
}

void ApplyCustomWindow()
{
    NoteCustomWindow(); // what the player has made of it since the last time
    const platform::WindowPlace screen = platform::FreeScreen();
    const auto [left, top, right, bottom] = platform::GetFrameBorders();
    Fit(CustomWindowLeft, CustomWindowWidth, least_width, screen.Left + left,
        screen.Left + screen.Width - right);
    Fit(CustomWindowTop, CustomWindowHeight, least_height, screen.Top + top,
        screen.Top + screen.Height - bottom);
    CustomWindowApplied = true;
    platform::LetWindowResize(
        {std::min(least_width, CustomWindowWidth), std::min(least_height, CustomWindowHeight)});
    platform::SetWindowPlace(
        {CustomWindowLeft, CustomWindowTop, CustomWindowWidth, CustomWindowHeight});
}

void WriteCustomWindow()
{
    if (!Update_wincfg)
        return;
    if (std::FILE* file = std::fopen(file_name, "w")) {
        std::fprintf(
            file, "%d %d %d %d\n", CustomWindowWidth + extra_width,
            CustomWindowHeight + extra_height, CustomWindowLeft, CustomWindowTop);
        std::fclose(file);
    }
}
