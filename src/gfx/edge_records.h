#pragma once

#include "gfx/vertex_records.h"

#include <span>
#include <vector>

// The rows of a convex polygon, of either winding: where each begins and ends, and what the
// corners' values have become there. Both ends belong to a row. Main thread only.

constexpr int DepthFractionBits = 15, ShadeFractionBits = 16;

// One end of a row. What was not asked for is 0.
struct EdgePoint {
    int64_t X;
    int64_t U, V;     // as TextureMap::GetTextureMapScales has them
    int64_t Depth;    // from 0 to 65,535, with its fraction
    int64_t Shade;    // from 0 to 255, with its fraction
    double Q, UQ, VQ; // the reciprocal depth, and u and v times that
};

// It is empty when Right lies left of Left.
struct EdgeRecord {
    int Y;
    EdgePoint Left, Right;
};

// Bits of EdgeRequest::Values
constexpr unsigned EdgeShade = 0x1;        // from a corner's intensity
constexpr unsigned EdgeTexture = 0x2;      // U and V
constexpr unsigned EdgeDepth = 0x4;        // from Sz
constexpr unsigned EdgePerspective = 0x10; // Q, UQ and VQ

struct EdgeRequest {
    int FirstRow, LastRow; // the others are left out
    unsigned Values = 0;
    int ScrollU = 0, ScrollV = 0; // added to each corner's u and v
};

// As far as rows need it: the depth is 1 / Rhw, and Sz stays 0.
inline CompatibleVertex ToCompatible(const VertexT& corner)
{
    return {.Sx = corner.X, .Sy = corner.Y, .Rhw = corner.Z, .Tu = corner.U, .Tv = corner.V};
}

// Keeps its memory from one polygon to the next. The rows that it gives last until then.
//
// A polygon has no rows when it has no area, when a value that is asked for is no number or out of
// all reach, or when its reciprocal depth is asked for and not above 0.
class EdgeGenerator {
public:
    std::span<const EdgeRecord> GenerateEdgeRecordsForPolygon(
        std::span<const CompatibleVertex> corners, const EdgeRequest& request);

    std::span<const EdgeRecord> GenerateEdgeRecordsForTriangle(
        const CompatibleVertex& a, const CompatibleVertex& b, const CompatibleVertex& c,
        const EdgeRequest& request)
    {
        const CompatibleVertex corners[] = {a, b, c};
        return GenerateEdgeRecordsForPolygon(corners, request);
    }

private:
    struct Corner : EdgePoint {
        int64_t Y;
    };

    int64_t TwiceTheArea() const; // above 0 when the corners go round clockwise
    void WalkEdge(const Corner& from, const Corner& to, EdgePoint EdgeRecord::*side);

    std::vector<Corner> corners_;
    std::vector<EdgeRecord> rows_; // only grows
    int top_ = 0, bottom_ = 0;     // of the rows in use
};
