#pragma once

#include <algorithm>
#include <limits>
#include <vector>

// Random points that lie well apart: each is the one among some candidates that is farthest from
// all points before it. `make` gives a random point. `distance` of two may as well be its square.
template <class Make, class Distance>
auto DartThrow(int count, int candidates, Make make, Distance distance)
{
    std::vector<decltype(make())> points;
    const auto room_around = [&](const auto& candidate) {
        double room = std::numeric_limits<double>::infinity();
        for (const auto& point : points)
            room = std::min(room, double(distance(candidate, point)));
        return room;
    };
    while (int(points.size()) < count) {
        auto chosen = make();
        double room = room_around(chosen);
        for (int i = 1; i < candidates && !points.empty(); ++i) {
            const auto candidate = make();
            if (const double its_room = room_around(candidate); its_room > room) {
                room = its_room;
                chosen = candidate;
            }
        }
        points.push_back(chosen);
    }
    return points;
}
