#include "platform/os_random.h"

#include <sys/random.h>

#include <mutex>

namespace platform {
namespace {

std::mutex lock;
std::string given; // guarded by lock
size_t next = 0;   // guarded by lock

} // namespace

void RandomBytes(std::span<unsigned char> bytes)
{
    {
        std::lock_guard locked(lock);
        if (!given.empty()) {
            for (unsigned char& byte : bytes)
                byte = static_cast<unsigned char>(given[next++ % given.size()]);
            return;
        }
    }
    while (!bytes.empty()) {
        const ssize_t got = getrandom(bytes.data(), bytes.size(), 0);
        if (got > 0)
            bytes = bytes.subspan(size_t(got));
    }
}

void SetRandomBytes(const std::string& bytes)
{
    std::lock_guard locked(lock);
    given = bytes;
    next = 0;
}

} // namespace platform
