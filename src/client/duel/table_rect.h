#pragma once

// A place on a duel's table, in pixels.
struct TableRect {
    int X = 0, Y = 0, Width = 0, Height = 0;

    int Right() const { return X + Width; } // the first column beside it
    int Bottom() const { return Y + Height; }
    bool operator==(const TableRect&) const = default;
};
