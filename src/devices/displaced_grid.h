#pragma once

#include "gfx/vectors.h"

#include <cstddef>
#include <cstdint>

// The points that DrawDisplacementMesh is given, before they are divided by their depths.
struct DisplacedGrid {
    vec3 Origin, ColumnStep, RowStep;
    size_t HeightStride;
    const uint8_t* Heights; // indices of Offsets
    const float* Places;    // in the texture: u and v of each point
    size_t PlaceStride;
    const vec3* Offsets;

    struct Point {
        vec3 Position;
        float U, V;
    };
    Point At(size_t row, size_t column) const
    {
        const vec3 level = Origin + RowStep * row + ColumnStep * column;
        const float* const place = &Places[row * PlaceStride + 2 * column];
        return {level + Offsets[Heights[row * HeightStride + column]], place[0], place[1]};
    }
};
