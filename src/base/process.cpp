#include "base/process.h"

#include "base/log.h"

#include <cstdarg>
#include <cstdio>
#include <cstdlib>

void Fail(const char* format, ...)
{
    char message[1024];
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(message, sizeof message, format, arguments);
    va_end(arguments);
    Log("%s", message);
    std::fprintf(stderr, "%s\n", message);
    std::exit(1);
}
