#pragma once

#include "base/process.h"

// What this library does when a program starts: it offers its devices to the InitDisplay of
// gfx/display_modes.h and fills the fog table. It opens none of them.
extern const LibrarySteps DeviceSteps;
