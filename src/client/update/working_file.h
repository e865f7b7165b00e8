#pragma once

#include "base/bytes.h"
#include "base/process.h"
#include "platform/os_files.h"

#include <cstdio>
#include <string>

// A file that grows beside the one in the player's folder whose place it is to take. Unless it gets
// there, it goes with its owner or at the program's end. Languages' folders play no part. Main
// thread only.
class WorkingFile {
public:
    enum class Opening { Opened, Exists, Failed };

    explicit WorkingFile(std::string destination); // touches nothing yet
    ~WorkingFile();
    WorkingFile(const WorkingFile&) = delete;
    WorkingFile& operator=(const WorkingFile&) = delete;

    const std::string Destination;
    const std::string Name; // its own

    // Also makes the folders that are missing.
    [[nodiscard]] Opening Open();

    // False when any of it is not written. After Close the file can be read by its name.
    [[nodiscard]] bool Write(ByteView bytes);
    [[nodiscard]] bool Close();

    [[nodiscard]] bool PutInPlace(platform::Permissions permissions);

    void Remove();

private:
    std::string path_; // where it stands; empty while it doesn't
    std::FILE* file_ = nullptr;
};

// Whether a name from outside leads to a place in the player's folder and outside the data folder,
// and to none of the files that he makes himself.
bool MayBeWritten(const std::string& name);

// Makes or replaces a file by way of a working file.
[[nodiscard]] bool
WriteInPlace(const std::string& name, ByteView content, platform::Permissions permissions);

// Removes the working files at the program's end.
extern const LibrarySteps UpdateSteps;
