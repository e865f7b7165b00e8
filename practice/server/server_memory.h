#pragma once

#include "base/bytes.h"

#include <map>
#include <string>

namespace practice {

// What the service keeps from one run to the next: a part for each subject that has something to
// keep, together in one file with its digest. Without a file it forgets everything.
class Memory {
public:
    // A file that is damaged or can't be read is set aside, and nothing is remembered.
    explicit Memory(std::string file);

    bool IsKept() const { return !file_.empty(); }
    const std::string& Problem() const { return problem_; } // with the file, for the log

    std::map<std::string, Bytes> Parts; // by their subjects' names

    // Writes the file if anything has changed. False when it could not be written.
    [[nodiscard]] bool Save();

private:
    const std::string file_;
    std::string problem_;
    Bytes saved_;
};

} // namespace practice
