#pragma once

#include "devices/glide_library/glide_entries.h"
#include "devices/glide_library/glide_library.h"

#include <type_traits>

// The Glide library's entry points: a pointer for each, named like it and null until it is bound.
// They are the device's only way to the board, and stay bound when it goes. Main thread only.

#define GLIDE_POINTER(name, bytes, type) inline std::add_pointer_t<type> name = nullptr;
#define GLIDE_UNCALLED_POINTER(name, bytes) inline GlideEntryPoint name = nullptr;
GLIDE_ENTRIES(GLIDE_POINTER, GLIDE_UNCALLED_POINTER)
#undef GLIDE_POINTER
#undef GLIDE_UNCALLED_POINTER

inline const GlideLibrary* glideDLLInst = nullptr;

// Opens the library and binds all entry points. False at the first that is missing, be it one that
// is never called.
[[nodiscard]] bool GetProcAddresses();
