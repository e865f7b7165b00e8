#pragma once

// A rectangle of pixels: on the page, in a window or in a picture.
struct Area {
    int X = 0, Y = 0, Width = 0, Height = 0;

    int Right() const { return X + Width; } // the first column beside it
    int Bottom() const { return Y + Height; }
    bool operator==(const Area&) const = default;
};

// Without its fraction. What lies far beyond any page is cut off, and so is what is no number.
int WholePixels(double place);

// Both corners belong to it. What lies far beyond any page is cut off.
Area AreaBetween(int x1, int y1, int x2, int y2);

// What two areas have in common; no columns and no rows when that is nothing.
Area Intersection(const Area& a, const Area& b);
