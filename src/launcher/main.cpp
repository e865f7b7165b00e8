#include "launcher/launcher.h"

int main(int count, char** arguments)
{
    RunLauncher(count, arguments);
}
