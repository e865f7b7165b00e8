#include "base/base_steps.h"
#include "base/process.h"
#include "client/shell/startup.h"
#include "gfx/gfx_steps.h"
#include "icon.h"
#include "sound/sound_steps.h"

int main(int count, char** arguments)
{
    const LibrarySteps libraries[] = {BaseSteps, GfxSteps, SoundSteps};
    RunProgram(
        {
            .ApplicationName = "Valdrin Dorure V1.0.962.1",
            .Icon = icon,
            .Libraries = libraries,
            .SetMainWindowVars = SetMainWindowVars,
            .RealMain = RealMain,
            .OSSaysExitProgram = OSSaysExitProgram,
        },
        count, arguments);
}
