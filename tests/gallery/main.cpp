#include "base/base_steps.h"
#include "base/files.h"
#include "base/window_geometry.h"
#include "build_folders.h"
#include "gallery/card_pages.h"
#include "gallery/pages.h"
#include "gallery/png_file.h"
#include "gfx/gfx_steps.h"
#include "gfx/texture_cache.h"
#include "gfx/textures.h"
#include "gfx/true_color_bitmap.h"
#include "gfx/vga565_device.h"
#include "gui/animation.h"
#include "gui/event_routing.h"
#include "gui/fonts.h"
#include "gui/redraw.h"
#include "gui/toolkit_textures.h"
#include "platform/os_window.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string_view>

// Shows what the program can draw.
//     gallery                  in a window
//     gallery --outline        the same, with a line round each area that is drawn again
//     gallery --save FOLDER    as PNG files, without a display
//
// In the window F3 and F4 turn the pages. F5 puts on the skin in the folder "skin", beside
// "default", and takes it off again; either way all pictures are looked for anew. One that is
// missing appears as soon as its file is there.

namespace {

std::vector<GalleryPage> pages;
size_t page = 0;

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
        Need_Redraw = true;
    }
}

// Sees the keys before the page does.
void HandleEvent(const platform::Event& event)
{
    if (std::holds_alternative<platform::Timer>(event))
        LookForMissingPictures();
    const auto* key = std::get_if<platform::KeyPressed>(&event);
    if (!key)
        return;
    constexpr int f3 = 0x3D, f4 = 0x3E, f5 = 0x3F;
    const size_t count = pages.size();
    if (key->ScanCode == f5) {
        CurGfxDevice->SetSkinPathName(GfxDevice::SkinDirName.empty() ? "skin" : "");
        PurgeAndReloadTextureMaps();
        Need_Redraw = true;
    } else if (key->ScanCode == f3 || key->ScanCode == f4) {
        page = (page + (key->ScanCode == f4 ? 1 : count - 1)) % count;
        ShowPage(pages[page]);
    }
}

void SavePages(const std::string& folder)
{
    std::filesystem::create_directories(folder);
    for (const GalleryPage& saved : pages) {
        ShowWholePage(saved);
        const std::string path = folder + "/" + saved.Name + ".png";
        if (!WritePng(*CurGfxDevice->ScreenCapture(), path))
            Fail("cannot write %s", path.c_str());
    }
}

void ShowPages()
{
    AddWindozeMessageHandler(HandleEvent);
    SetupGUIObjEventHandler();
    platform::LetWindowResize({320, 200});
    platform::ShowWindow();
    ShowPage(pages[page]);
    for (;;) {
        GUIDoEvents(false);
        GUIRedrawWindows();
        GUIAnimateWindows();
    }
}

void RunGallery(int count, char** arguments)
{
    DeviceMakers[DisplayDevice::Software] = MakeDevice<VGA565Device>;
    notgahook = AcceptMissingTexture;
    InitDisplay(DisplayDevice::Software, MainWindowWidth, MainWindowHeight);
    InitFonts();
    LoadToolkitTextures();
    PrepareCards();
    pages.assign(GalleryPages.begin(), GalleryPages.end());
    pages.insert(pages.end(), CardPages.begin(), CardPages.end());
    ShowRedrawnRegions = count == 2;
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
    } else if (count != 1 && !(count == 2 && arguments[1] == std::string_view("--outline"))) {
        std::puts("gallery [--outline | --save FOLDER]");
        return 1;
    }
    std::filesystem::current_path(WorldFolder);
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
