#include "client/shell/startup.h"

#include "base/process.h"
#include "base/window_geometry.h"
#include "gfx/textures.h"
#include "gfx/vga565_device.h"
#include "platform/os_window.h"

namespace {

// The window opens at this size; the player's own applies from log-in on.
constexpr int sign_in_width = 731, sign_in_height = 556;

} // namespace

void SetMainWindowVars()
{
    Update_wincfg = true;
    ReadCustomWindow();
    const platform::Size screen = platform::ScreenSize();
    MainWindowWidth = sign_in_width;
    MainWindowHeight = sign_in_height;
    MainWindowLeft = (screen.Width - MainWindowWidth) / 2;
    MainWindowTop = (screen.Height - MainWindowHeight) / 2;
}

void RealMain(int, char**)
{
    DeviceMakers[DisplayDevice::Software] = MakeDevice<VGA565Device>;
    notgahook = AcceptMissingTexture;
    platform::ShowWindow();
    for (;;) {
        platform::WaitForEvent();
        DoVeryOften();
    }
}

void OSSaysExitProgram() {}
