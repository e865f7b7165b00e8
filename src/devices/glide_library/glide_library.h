#pragma once

#include <string_view>

// The Glide library, as a program finds it by name. It is our own, a front on the board in
// software, and the board's profile says whether it is there and whole. Main thread only.

// Has to be cast to the entry's own type, which glide_entries.h gives.
using GlideEntryPoint = void (*)();

struct GlideLibrary {
    // By its decorated name, or null.
    GlideEntryPoint Find(std::string_view decorated_name) const;
};

// Null when there is none of this name.
const GlideLibrary* OpenGlideLibrary(std::string_view name);
