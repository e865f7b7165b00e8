#pragma once

#include "base/process.h"

// What this library does when a program starts and ends.
extern const LibrarySteps GfxSteps;
