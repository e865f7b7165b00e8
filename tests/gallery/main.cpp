#include "base/base_steps.h"
#include "base/files.h"
#include "base/window_geometry.h"
#include "gallery/pages.h"
#include "gallery/png_file.h"
#include "gfx/gfx_steps.h"
#include "gfx/texture_cache.h"
#include "gfx/textures.h"
#include "gfx/true_color_bitmap.h"
#include "gfx/vga565_device.h"
#include "platform/os_window.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string_view>

// Shows what the program can draw.
//     gallery                  in a window
//     gallery --save FOLDER    as PNG files, without a display
//
// In the window Left and Right turn the pages. S puts on the skin in the folder "skin", beside
// "default", and takes it off again; either way all pictures are looked for anew. One that is
// missing appears as soon as its file is there.

namespace {

size_t page = 0;
bool needs_redraw = true;

void SetWindowVars()
{
    MainWindowWidth = 1000;
    MainWindowHeight = 700;
}

void LookForMissingPictures()
{
    for (TextureMap* texture = GfxDevice::TextureList; texture; texture = texture->Next) {
        if (!(texture->Attributes & TexturePlaceholder) ||
            !FindFile(WithExtension(texture->OrigPathName, ".png")))
            continue;
        CurGfxDevice->ReloadMissingTexture(texture);
        needs_redraw = true;
    }
}

void HandleKey(int scan_code)
{
    constexpr int left = 0xCB, right = 0xCD, s = 0x1F;
    const size_t count = GalleryPages.size();
    if (scan_code == right)
        page = (page + 1) % count;
    if (scan_code == left)
        page = (page + count - 1) % count;
    if (scan_code == s) {
        CurGfxDevice->SetSkinPathName(GfxDevice::SkinDirName.empty() ? "skin" : "");
        PurgeAndReloadTextureMaps();
    }
    needs_redraw = true;
}

void HandleEvent(const platform::Event& event)
{
    if (std::holds_alternative<platform::Resized>(event)) {
        CurGfxDevice->ResizeToClientWindow();
        needs_redraw = true;
    }
    if (const auto* key = std::get_if<platform::KeyPressed>(&event))
        HandleKey(key->ScanCode);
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
