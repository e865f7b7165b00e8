#pragma once

#include "devices/given_corners.h"
#include "devices/glide_library/glide_types.h"

#include <algorithm>
#include <ranges>
#include <span>
#include <vector>

// From the corners that callers give to the vertices of the Glide library. Main thread only.

inline auto Corners(const CompatibleVertex* records, const uint16_t* indices, int n)
{
    return Corners(indices, n) | std::views::transform([=](uint16_t i) { return records[i]; });
}

enum class GlideCall { Polygon, PlanarPolygon, ClippedPolygon, Triangles };

// The vertices of one polygon. A field that no rule writes is 0.
class GlideVertices {
public:
    // Each vertex gets its corner's place and depth, and then what the rules make of the corner:
    //     [](const VertexTA& corner, GrVertex& vertex) { vertex.A = corner.A; }
    void Fill(const auto& corners, const auto&... rules)
    {
        vertices_.clear();
        for (const auto& corner : corners) {
            GrVertex& vertex = vertices_.emplace_back();
            Place(corner, vertex);
            (rules(corner, vertex), ...);
        }
    }

    // Fewer than three are nothing. As triangles, there are three or four.
    void Draw(GlideCall call);

private:
    static void Place(const auto& corner, GrVertex& vertex)
    {
        vertex.X = corner.X;
        vertex.Y = corner.Y;
        vertex.Oow = corner.Z;
    }
    static void Place(const CompatibleVertex& corner, GrVertex& vertex)
    {
        Place(Vertex3D{corner.Sx, corner.Sy, corner.Rhw}, vertex);
    }

    std::vector<GrVertex> vertices_;
    std::vector<int> identity_; // 0, 1, 2 and so on
};
