#include "client/child_process.h"

#include <gtest/gtest.h>
#include <pthread.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <string>
#include <vector>

namespace {

// There is one client in a process. So when several tests are asked for, each gets a process of its
// own, as under ctest.
class OneProcessEach : public testing::EmptyTestEventListener {
    void OnTestProgramStart(const testing::UnitTest& tests) override
    {
        if (tests.test_to_run_count() < 2)
            return;
        std::string failures;
        for (int i = 0; i < tests.total_test_suite_count(); ++i) {
            const testing::TestSuite& suite = *tests.GetTestSuite(i);
            for (int j = 0; j < suite.total_test_count(); ++j) {
                const testing::TestInfo& test = *suite.GetTestInfo(j);
                const std::string name = std::string(suite.name()) + "." + test.name();
                if (test.should_run() && !Passes(name))
                    failures += "FAILED: " + name + "\n";
            }
        }
        std::printf("%d tests have run.\n%s", tests.test_to_run_count(), failures.c_str());
        std::exit(failures.empty() ? 0 : 1);
    }

    static bool Passes(const std::string& name)
    {
        std::printf("%s\n", name.c_str());
        const std::string filter = "--gtest_filter=" + name;
        return 0 == InChildProcess([&] {
                   const char* const self = "/proc/self/exe";
                   execl(self, self, filter.c_str(), "--gtest_brief=1", nullptr);
                   std::abort();
               });
    }
};

} // namespace

int main(int count, char** arguments)
{
    testing::InitGoogleTest(&count, arguments);
    testing::UnitTest::GetInstance()->listeners().Append(new OneProcessEach);

    // Nobody would hear of an expectation that fails in a child process.
    pthread_atfork(nullptr, nullptr, [] { GTEST_FLAG_SET(break_on_failure, true); });
    return RUN_ALL_TESTS();
}
