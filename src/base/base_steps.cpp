#include "base/base_steps.h"

#include "base/keyboard.h"
#include "base/memory.h"

namespace {

constexpr ProgramStep start[] = {{"MemInit", MemInit}};
constexpr ProgramStep exit_steps[] = {{"CleanupKeyboardHandler", CleanupKeyboardHandler}};

} // namespace

const LibrarySteps BaseSteps = {start, exit_steps};
