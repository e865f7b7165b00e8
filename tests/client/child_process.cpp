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
    return ChildProcess(steps).Wait();
}

ChildProcess::ChildProcess(const std::function<void()>& steps)
{
    std::fflush(nullptr);
    id_ = fork();
    if (id_ != 0)
        return;
    steps();
    EndTestProcess(0);
}

int ChildProcess::Wait()
{
    int status = 0;
    const bool has_ended = id_ > 0 && waitpid(id_, &status, 0) == id_;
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
