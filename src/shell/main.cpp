#include "devices/device_steps.h"
#include "icon.h"
#include "shell/startup.h"

#include <vector>

int main(int count, char** arguments)
{
    // The program holds the other drawing devices, though the client opens none of them.
    Program program = ClientProgram(icon);
    std::vector<LibrarySteps> libraries(program.Libraries.begin(), program.Libraries.end());
    libraries.push_back(DeviceSteps);
    program.Libraries = libraries;
    RunProgram(program, count, arguments);
}
