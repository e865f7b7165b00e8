#include "client/child_process.h"

#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>
#endif

int InChildProcess(const std::function<void()>& steps)
{
    std::fflush(nullptr);
    const pid_t child = fork();
    if (child == 0) {
        steps();
        EndTestProcess(0);
    }
    int status = 0;
    const bool has_ended = child > 0 && waitpid(child, &status, 0) == child;
    return has_ended && WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

void EndTestProcess(int status)
{
    std::fflush(nullptr);
#ifdef __SANITIZE_ADDRESS__
    __lsan_do_leak_check();
#endif
    std::_Exit(status);
}
