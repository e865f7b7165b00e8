#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

// Choosing among the pictures of a folder, to which a player may add his own.

// The names of its .png files, in order. Those that are too long for a texture are logged instead.
std::vector<std::string> ListPictures(const std::string& folder);

// The place of a name, whatever its case; behind the last one if it is not there.
size_t FindPicture(const std::vector<std::string>& names, std::string_view name);

// The place after or before another one, round at the ends. `count` is not 0.
enum class Direction { Previous, Next };
constexpr size_t StepRound(size_t place, Direction direction, size_t count)
{
    return (place + (direction == Direction::Next ? 1 : count - 1)) % count;
}

// The first place, from this one on, whose file is a picture that can be shown. If none is, it
// stays at this one. Files are tried when they are first wanted, since a large photo takes a
// second.
size_t FindShowable(
    const std::string& folder, const std::vector<std::string>& names, size_t place,
    Direction direction = Direction::Next);
