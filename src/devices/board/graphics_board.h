#pragma once

#include "devices/board/board_surface.h"

#include <optional>
#include <string>
#include <vector>

// A graphics board in software, for the devices that were written for a real one. They reach it
// through a front, which gives it the calls of their interface. Main thread only.
//
// board_surface.h has its memory and board_triangles.h what it draws. Here is what it pretends to
// be, and what tests learn of it. Filters, smaller levels, dithering and gamma do nothing.

struct BoardMode {
    int Width, Height, Bits;
};
std::vector<BoardMode> UsualBoardModes(); // 320 x 200 to 1600 x 1200 with 8, 16, 24 and 32 bits

// The `Nth` call from now on whose line in the record starts with these words fails, and so do
// those after it until it has failed so many `Times`.
struct PlannedFailure {
    std::string Call;
    uint32_t Result; // not 0
    int Nth = 1, Times = 1;
};

struct BoardProfile {
    std::vector<BoardMode> Modes = UsualBoardModes();
    SurfaceFormat HighColour = SurfaceFormat::Rgb565; // of a screen with 16 bits
    size_t VideoMemory = 8 << 20;

    std::vector<SurfaceFormat> TextureFormats = {
        SurfaceFormat::Rgb565, SurfaceFormat::Rgb555, SurfaceFormat::Palette8,
        SurfaceFormat::Argb4444};
    bool HasAlphaTextures = true, ModulatesAlpha = true, AddsColours = true;
    bool HasTableFog = true, HasVertexFog = true;
    bool HasLinearFilter = true, HasNearestLevelFilter = true, HasLinearLevelFilter = true;
    bool TakesSquareTexturesOnly = false;

    // Of a board whose texture units have memory of their own, and whose calls are found by name.
    std::vector<uint32_t> TextureUnits = {4 << 20, 4 << 20}; // the memory of each
    int BoardType = 0, ChipRevision = 0;
    bool HasLibrary = true;
    std::string MissingEntryPoint;

    std::vector<PlannedFailure> Failures;
    bool SurfacesAreLost = false; // now: the front takes note and clears it
};

// Little memory, square textures, no palettes, vertex fog, one texture unit.
BoardProfile SmallBoardProfile();

struct GraphicsBoard {
    BoardProfile Profile;

    // Once it is switched on, a line for each call of a front: "Name 1 0.5".
    std::optional<std::vector<std::string>> Record;

    size_t UsedVideoMemory = 0;
    int LivingObjects = 0;

    // Each call of a front starts here. Gives the result of a planned failure, or 0.
    template <class... Numbers>
    uint32_t Call(std::string_view name, Numbers... numbers)
    {
        if (!Record && Profile.Failures.empty())
            return 0;
        return Note(name, {double(numbers)...});
    }

private:
    uint32_t Note(std::string_view name, std::initializer_list<double> numbers);
};

extern GraphicsBoard TheBoard;
