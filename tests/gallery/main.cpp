#include "base/base_steps.h"
#include "base/window_geometry.h"
#include "gallery/pages.h"
#include "gallery/png_file.h"
#include "gfx/gfx_steps.h"
#include "gfx/textures.h"
#include "gfx/vga565_device.h"
#include "platform/os_window.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string_view>

// Shows what the program can draw. The arrow keys turn the pages of the window.
//     gallery                  in a window
//     gallery --save FOLDER    as PNG files, without a display

namespace {

size_t page = 0;
bool needs_redraw = true;

void SetWindowVars()
{
    MainWindowWidth = 640;
    MainWindowHeight = 400;
}

// Pictures whose files have come back since the last tick.
void LookForMissingPictures()
{
    for (TextureMap* texture = GfxDevice::TextureList; texture; texture = texture->Next) {
        if (!(texture->Attributes & TexturePlaceholder))
            continue;
        CurGfxDevice->ReloadMissingTexture(texture);
        needs_redraw = true;
    }
}

void HandleEvent(const platform::Event& event)
{
    constexpr int left = 0xCB, right = 0xCD;
    if (std::holds_alternative<platform::Resized>(event)) {
        CurGfxDevice->ResizeToClientWindow();
        needs_redraw = true;
    }
    if (const auto* key = std::get_if<platform::KeyPressed>(&event)) {
        if (key->ScanCode == right || key->ScanCode == left) {
            page = (page + (key->ScanCode == right ? 1 : GalleryPages.size() - 1)) %
                   GalleryPages.size();
            needs_redraw = true;
        }
    }
    if (std::holds_alternative<platform::Timer>(event))
        LookForMissingPictures();
}

void SavePages(const std::string& folder)
{
    std::filesystem::create_directories(folder);
    for (const GalleryPage& saved : GalleryPages) {
        saved.Draw();
        const std::string path = folder + "/" + saved.Name + ".png";
        if (!WritePng(*CurGfxDevice->ScreenCapture(), path))
            Fail("cannot write %s", path.c_str());
    }
}

void ShowPages()
{
    AddWindozeMessageHandler(HandleEvent);
    platform::SetTimer(platform::TimerId::Tick, platform::seconds(1));
    platform::LetWindowResize({320, 200});
    platform::ShowWindow();
    for (;;) {
        DoVeryOften();
        if (std::exchange(needs_redraw, false)) {
            GalleryPages[page].Draw();
            CurGfxDevice->PageSwap();
        }
        platform::WaitForEvent();
    }
}

void RunGallery(int count, char** arguments)
{
    DeviceMakers[DisplayDevice::Software] = MakeDevice<VGA565Device>;
    notgahook = AcceptMissingTexture;
    InitDisplay(DisplayDevice::Software, MainWindowWidth, MainWindowHeight);
    if (count == 3)
        SavePages(arguments[2]);
    else
        ShowPages();
}

} // namespace

int main(int count, char** arguments)
{
    std::string folder; // where the player stands, not the gallery
    if (count == 3 && arguments[1] == std::string_view("--save")) {
        folder = std::filesystem::absolute(arguments[2]);
        arguments[2] = folder.data();
        setenv("SDL_VIDEODRIVER", "dummy", 1);
    } else if (count != 1) {
        std::puts("gallery [--save FOLDER]");
        return 1;
    }
    std::filesystem::current_path(GalleryFolder);
    const LibrarySteps libraries[] = {BaseSteps, GfxSteps};
    RunProgram(
        {
            .ApplicationName = "Gallery",
            .Icon = {},
            .Libraries = libraries,
            .SetMainWindowVars = SetWindowVars,
            .RealMain = RunGallery,
            .OSSaysExitProgram = [] {},
        },
        count, arguments);
}
