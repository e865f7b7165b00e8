#include "build_folders.h"

const std::string TestsFolder = TESTS_FOLDER;
const std::string WorldFolder = WORLD_FOLDER;
const std::string ProgramsFolder = PROGRAMS_FOLDER;
