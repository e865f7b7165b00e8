#include "platform/os_sockets.h"

#include <gtest/gtest.h>

#include <cerrno>

namespace {

TEST(SocketsTest, ALostNetworkIsNoFaultOfTheProgram)
{
    const struct {
        int system_error, number;
        bool program_fault;
    } cases[] = {
        {0, 0, false},
        {EAGAIN, platform::SocketWouldWait, false},
        {EHOSTUNREACH, 10065, false},
        {ENETUNREACH, 10051, false},
        {EPIPE, 10054, false},
        {ENOMEM, ENOMEM, false},
        {EBADF, 10009, true},
    };
    for (const auto& [system_error, number, program_fault] : cases) {
        EXPECT_EQ(platform::SocketErrorNumber(system_error), number);
        EXPECT_EQ(platform::IsProgramFault(number), program_fault) << number;
    }
}

} // namespace
