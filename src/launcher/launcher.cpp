#include "launcher/launcher.h"

#include "base/base_steps.h"
#include "base/fail.h"
#include "base/log.h"
#include "base/process.h"
#include "base/window_geometry.h"
#include "platform/os_desktop.h"
#include "platform/os_window.h"

#include <filesystem>
#include <fstream>

namespace {

constexpr int window_width = 728, window_height = 529;
constexpr char client[] = "valdrin", installer[] = "setup";

void SetMainWindowVars()
{
    const platform::Size screen = platform::ScreenSize();
    MainWindowWidth = window_width;
    MainWindowHeight = window_height;
    MainWindowLeft = (screen.Width - window_width) / 2;
    MainWindowTop = (screen.Height - window_height) / 2;
}

bool HasClient(const std::string& folder)
{
    std::error_code error;
    const std::string path = folder + client;
    return !folder.empty() && std::filesystem::is_regular_file(path, error) && std::ifstream(path);
}

void Launch(const char* program, const std::string& folder)
{
    if (!platform::StartProgram(program, folder))
        Fail("Failed to launch %s", program);
}

void RealMain(int, char**)
{
    const std::string folder = platform::ReadSetting("InstallationDirectory", "");
    if (HasClient(folder))
        Launch(client, folder);
    else
        Launch(installer, ".");
}

} // namespace

void RunLauncher(int count, char** arguments)
{
    LogEnabled = false; // the start steps would write to it
    RunProgram(
        {
            .ApplicationName = "Valdrin Dorure Autorun",
            .Libraries = {&BaseSteps, 1},
            .SetMainWindowVars = SetMainWindowVars,
            .RealMain = RealMain,
            .OSSaysExitProgram = [] {},
        },
        count, arguments);
}
