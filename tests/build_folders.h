// Where this checkout and its build lie. Only build_folders.cpp is told, so that every other source
// compiles to the same bytes in every checkout and the compiler cache can serve it.
#pragma once

#include <string>

extern const std::string TestsFolder;    // the sources of the tests, with their stored pictures
extern const std::string WorldFolder;    // the practice world's data folder
extern const std::string ProgramsFolder; // the programs that the build makes
