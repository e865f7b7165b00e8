#pragma once

#include <string>
#include <vector>

// All art of the practice world on one page.

// The names of the pictures in the data folder and in the archives.
std::vector<std::string> WorldPictures();

void DrawContactSheet();
