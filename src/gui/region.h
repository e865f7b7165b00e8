#pragma once

#include <vector>

// A rectangle of the screen; both corners are part of it.
struct ScreenRectangle {
    int x1, y1, x2, y2;
};

// An area from which rectangles are taken away.
class RegionRectangleList {
public:
    explicit RegionRectangleList(const ScreenRectangle& whole) : rectangles_{whole} {}

    const std::vector<ScreenRectangle>& Rectangles() const { return rectangles_; }

    void SubtractRectangle(const ScreenRectangle& taken);

private:
    std::vector<ScreenRectangle> rectangles_;
};
