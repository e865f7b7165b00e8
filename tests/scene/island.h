#pragma once

#include "gfx/vectors.h"

#include <array>
#include <cstdint>
#include <vector>

// The island that the scene shows, as plain data. x and z count the cells of its grid, and y goes
// up from the sea.

struct Island {
    static constexpr int Cells = 64, Points = Cells + 1; // along a side

    // A way over the ground, by its two edges.
    struct Crossing {
        vec3 Left, Right;
    };
    struct Tower {
        vec3 Foot;
        float Radius, Height;
    };
    // A picture that stands upright and faces the viewer.
    struct Figure {
        vec3 Foot;
        float Height;
    };

    std::array<uint8_t, Points * Points> Relief; // row by row; 0 is the open sea
    std::vector<Crossing> Road, River;
    std::vector<Tower> Towers;
    std::vector<Figure> Pines, Oaks, Waves, Boats, Clouds;

    Island(); // from scene/relief.png, and the same each time

    static float HeightOf(uint8_t relief);
    vec3 OnGround(float x, float z) const;
};
