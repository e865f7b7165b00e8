#pragma once

#include "gfx/textures.h"

#include <string>
#include <string_view>
#include <vector>

// The texture control file, which says how single textures are kept and shown, and the form in
// which textures are named. Main thread only.

struct TextureControl : TextureLook {
    std::string Name; // up to the first dot; "*" stands for any end
    uint32_t Flags = 0;
    std::string AliasName; // the texture whose picture it shows, or nothing

    struct Frame {
        std::string Name;
        int Time;
    };
    int FrameTime = 1;         // how long the texture itself shows
    std::vector<Frame> Frames; // that follow it
};

// Replaces all entries by those of the file.
void ReadTextureControlFile(const std::string& name);

// The entry for a texture, or null. Its own name goes before one with "*".
const TextureControl* FindTControl(std::string_view texture_name);

// The path as textures are known by it: in capitals, with backslashes, and without what leads to
// the folder where the art is made.
std::string ProcessFilename(std::string_view path);
