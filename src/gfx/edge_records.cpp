#include "gfx/edge_records.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int column_fraction_bits = 16; // while an edge is walked

// False also for what is no number.
bool IsWithinReach(const CompatibleVertex& corner, unsigned values)
{
    constexpr float farthest = 1e6f, farthest_in_texture = 1e12f;
    const bool is_in_texture =
        std::abs(corner.Tu) <= farthest_in_texture && std::abs(corner.Tv) <= farthest_in_texture;
    if (values & (EdgeTexture | EdgePerspective) && !is_in_texture)
        return false;
    if (values & EdgePerspective && !(std::isfinite(corner.Rhw) && corner.Rhw > 0))
        return false;
    if (values & EdgeDepth && !std::isfinite(corner.Sz))
        return false;
    return std::abs(corner.Sx) <= farthest && std::abs(corner.Sy) <= farthest;
}

EdgePoint ToEdgePoint(const CompatibleVertex& corner, const EdgeRequest& request)
{
    EdgePoint point{.X = int64_t(corner.Sx)};
    if (request.Values & EdgeTexture) {
        point.U = int64_t(corner.Tu) + request.ScrollU;
        point.V = int64_t(corner.Tv) + request.ScrollV;
    }
    if (request.Values & EdgeDepth)
        point.Depth = std::lrint(std::clamp(corner.Sz, 0.f, 65535.f)) << DepthFractionBits;
    if (request.Values & EdgeShade)
        point.Shade = int64_t(corner.Intensity()) << ShadeFractionBits;
    if (request.Values & EdgePerspective) {
        point.Q = corner.Rhw;
        point.UQ = (double(corner.Tu) + request.ScrollU) * point.Q;
        point.VQ = (double(corner.Tv) + request.ScrollV) * point.Q;
    }
    return point;
}

// From one row of an edge to the next.
template <class Number>
Number Step(Number from, Number to, int64_t height)
{
    return from == to ? 0 : (to - from) / Number(height); // most values are not asked for
}

} // namespace

std::span<const EdgeRecord> EdgeGenerator::GenerateEdgeRecordsForPolygon(
    std::span<const CompatibleVertex> corners, const EdgeRequest& request)
{
    corners_.clear();
    for (const CompatibleVertex& corner : corners) {
        if (!IsWithinReach(corner, request.Values))
            return {};
        corners_.push_back({ToEdgePoint(corner, request), int64_t(corner.Sy)});
    }
    const int64_t area = TwiceTheArea();
    if (area == 0)
        return {};

    const auto highest = std::ranges::min_element(corners, {}, &CompatibleVertex::Sy);
    const auto lowest = std::ranges::max_element(corners, {}, &CompatibleVertex::Sy);
    top_ = std::max(int(highest->Sy), request.FirstRow);
    bottom_ = std::min(int(lowest->Sy), request.LastRow);
    if (bottom_ < top_)
        return {};
    const size_t height = bottom_ - top_ + 1;
    if (rows_.size() < height)
        rows_.resize(height);

    // Clockwise from the top: down the right side, up the left. Where edges meet, the later counts.
    const size_t count = corners_.size();
    size_t at = highest - corners.begin();
    for (size_t edge = 0; edge < count; ++edge) {
        const size_t next = area > 0 ? (at + 1 == count ? 0 : at + 1) : (at ? at : count) - 1;
        if (corners_[at].Y < corners_[next].Y)
            WalkEdge(corners_[at], corners_[next], &EdgeRecord::Right);
        else if (corners_[at].Y > corners_[next].Y)
            WalkEdge(corners_[next], corners_[at], &EdgeRecord::Left);
        at = next;
    }
    return {rows_.data(), height};
}

int64_t EdgeGenerator::TwiceTheArea() const
{
    int64_t area = 0;
    for (size_t i = 1; i + 1 < corners_.size(); ++i) {
        const Corner &a = corners_[0], &b = corners_[i], &c = corners_[i + 1];
        area += (b.X - a.X) * (c.Y - a.Y) - (c.X - a.X) * (b.Y - a.Y);
    }
    return area;
}

// Notes one side of the rows that the edge passes, its ends included.
void EdgeGenerator::WalkEdge(const Corner& from, const Corner& to, EdgePoint EdgeRecord::*side)
{
    const int64_t height = to.Y - from.Y;
    const int64_t x = from.X << column_fraction_bits;
    const EdgePoint step = {
        .X = Step(x, to.X << column_fraction_bits, height),
        .U = Step(from.U, to.U, height),
        .V = Step(from.V, to.V, height),
        .Depth = Step(from.Depth, to.Depth, height),
        .Shade = Step(from.Shade, to.Shade, height),
        .Q = Step(from.Q, to.Q, height),
        .UQ = Step(from.UQ, to.UQ, height),
        .VQ = Step(from.VQ, to.VQ, height),
    };
    const int last = std::min(int(to.Y), bottom_);
    for (int y = std::max(int(from.Y), top_); y <= last; ++y) {
        const int64_t n = y - from.Y;
        EdgeRecord& row = rows_[y - top_];
        row.Y = y;
        row.*side = {
            .X = (x + n * step.X) >> column_fraction_bits,
            .U = from.U + n * step.U,
            .V = from.V + n * step.V,
            .Depth = from.Depth + n * step.Depth,
            .Shade = from.Shade + n * step.Shade,
            .Q = from.Q + n * step.Q,
            .UQ = from.UQ + n * step.UQ,
            .VQ = from.VQ + n * step.VQ,
        };
    }
}
