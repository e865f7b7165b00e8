#include "client/shell/startup.h"
#include "icon.h"

int main(int count, char** arguments)
{
    RunProgram(ClientProgram(icon), count, arguments);
}
