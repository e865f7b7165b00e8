#pragma once

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <string>

// What is logged from its making on. A process opens its log only once, so the log of a test
// program that includes this is a nameless file that outlives the folders of its tests.
class WatchedLog {
public:
    std::string Text() const { return Whole().substr(start_); }

private:
    static inline const std::string path_ = [] {
        const std::string path = "/proc/self/fd/" + std::to_string(fileno(std::tmpfile()));
        setenv("LOGFILENAME", path.c_str(), true);
        return path;
    }();

    static std::string Whole()
    {
        std::ifstream file(path_, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }

    const size_t start_ = Whole().size();
};
