#pragma once

#include <span>
#include <string>

// Random bytes that nobody can predict, for keys. Any thread may call.
namespace platform {

void RandomBytes(std::span<unsigned char> bytes);

// For tests: the next bytes are these, over and over; an empty text brings chance back.
void SetRandomBytes(const std::string& bytes);

} // namespace platform
