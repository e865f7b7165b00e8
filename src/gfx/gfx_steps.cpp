#include "gfx/gfx_steps.h"

#include "gfx/gfx_device.h"
#include "gfx/textures.h"

namespace {

constexpr ProgramStep start[] = {{"LoadTexturePig", LoadTexturePig}};
constexpr ProgramStep exit_steps[] = {{"CleanupDisplay", CleanupDisplay}};

} // namespace

const LibrarySteps GfxSteps = {start, exit_steps};
