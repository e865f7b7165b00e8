#pragma once

#include "gfx/vertex_records.h"

#include <algorithm>
#include <array>
#include <span>

// The corners that callers give to a device, as ranges.

// None for a count below 0.
template <class Record>
std::span<Record> Corners(Record* records, int n)
{
    return {records, size_t(std::max(n, 0))};
}

inline std::array<VertexTG, 4> QuadCorners(const IndexedTVertex* quad, const ScreenVertex* points)
{
    std::array<VertexTG, 4> corners;
    std::ranges::transform(quad, quad + 4, corners.begin(), [&](const IndexedTVertex& corner) {
        const ScreenVertex& point = points[corner.Index];
        return VertexTG{point.X, point.Y, point.Z, corner.U, corner.V, point.Intensity};
    });
    return corners;
}
