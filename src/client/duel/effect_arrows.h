#pragma once

#include "client/duel/game_state.h"
#include "gfx/area.h"

#include <functional>

// The arrows that show who means whom: from a source to its ability, from a spell to its targets,
// from an attacker to its blocker. Plain data; places are on the screen.

struct vec2 {
    float X = 0, Y = 0;

    vec2 operator+(const vec2& other) const { return {X + other.X, Y + other.Y}; }
    vec2 operator-(const vec2& other) const { return {X - other.X, Y - other.Y}; }
    vec2 operator*(float factor) const { return {X * factor, Y * factor}; }
    bool operator==(const vec2&) const = default;
};

// Where a card or a player's face stands.
struct ArrowEnd {
    Area Place;
    const AttrList* Card = nullptr;  // null for a face
    std::optional<Area> Within = {}; // its zone, unless it is on its way
    bool Sideways = false;
    bool InPopUp = false;
};

// One arrow: a ribbon between two curves that bend towards the same point.
struct DrawArrow {
    static constexpr int Segments = 15;

    std::array<vec2, 2> Starts, Ends;
    vec2 Control;
    const char* Picture;
    std::array<int, 3> Tint;
    bool GreenAmount; // white would not show on it
    int Amount;       // 0 for none
    bool OverPopUps;

    vec2 Point(int edge, int segment) const; // from 0 to Segments
    Area Bounds() const;                     // without its number
    bool operator==(const DrawArrow&) const = default;
};

class EffectArrows {
public:
    // Replaces all links by those of a state.
    void Take(const std::vector<ValdrinThing>& things, int seats);

    // Nothing for a thing that cannot be seen.
    using WhereIs = std::function<std::optional<ArrowEnd>(int thing_or_seat)>;

    // Those into and out of a card, and on from whatever these point at.
    std::vector<DrawArrow> From(int thing_id, const WhereIs& where_is) const;

private:
    struct TargetArrow {
        int FromId, ToId;
    };
    struct Walk;

    std::vector<TargetArrow> links_; // the newest first
};
