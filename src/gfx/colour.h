#pragma once

#include <cstdint>

struct Colour {
    uint8_t Red, Green, Blue;
};
