#pragma once

#include <functional>

// Takes steps in a copy of this process, and gives its exit status: 0 when they return, -1 after a
// crash. This process must not have had a Player yet. A restart looks like this:
//
//     const TempFolder folder;
//     ASSERT_EQ(0, InChildProcess([&] {
//         Player player({.Folder = folder.Path()});
//         ...
//         player.CloseProgram();
//     }));
//     Player player({.Folder = folder.Path()});
//
// After a fatal error the status is 1, and game.log in the folder has the message. In a test, an
// expectation that fails in the child counts as a crash.
int InChildProcess(const std::function<void()>& steps);

// The same for one that goes on beside this process.
class ChildProcess {
public:
    explicit ChildProcess(const std::function<void()>& steps);
    int Wait(); // for its exit status

private:
    int id_;
};

// Ends the process as the client does: without destructors, but with the report of leaks.
[[noreturn]] void EndTestProcess(int status);
