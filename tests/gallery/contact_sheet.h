#pragma once

#include <string>
#include <vector>

// All art of the practice world on one page.

// The names of the pictures that the data folder held when this was first called.
const std::vector<std::string>& WorldPictures();

void DrawContactSheet();
