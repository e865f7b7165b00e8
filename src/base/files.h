#pragma once

#include "base/bytes.h"
#include "base/log.h"
#include "base/result.h"

#include <cstdio>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The program's files. Names may come in any letter case and with either slash. A file is looked
// for in the running folder, which is the player's own, and then in the data folder; translations,
// which lie in a folder named after the player's language, come first. Main thread only.

// The data folder, with a slash at its end.
const std::string& GetCDPath();

// Where the file stands, or nothing.
std::optional<std::string> FindFile(const std::string& name, bool localise = true);

// The whole content, unpacked if the file is packed, or nothing when the file is missing. A packed
// file that is damaged is logged and passed over.
std::optional<Bytes> ReadFile(const std::string& name, bool localise = true);

// The same for a file without which the program cannot run.
Bytes ReadRequiredFile(const std::string& name);

// What `read` makes of such a file. If it refuses the player's copy, it gets that of the data
// folder. Files that belong together are read together: those there may be of another version.
template <class Read, class... Names>
auto ReadEitherCopy(Read read, const Names&... names)
{
    auto value = read(ReadRequiredFile(names)...);
    const auto given = [](const std::string& name) {
        return ReadFile(GetCDPath() + name) ? GetCDPath() + name : name;
    };
    if (!value && ((given(names) != names) || ...)) {
        (Log("%s is passed over: %s", std::string(names).c_str(), value.Reason().c_str()), ...);
        value = read(ReadRequiredFile(given(names))...);
    }
    return value;
}

// Ends the program for such a file, with a code of errno.
[[noreturn]] void FailToRead(const std::string& name, int error);

// For files that can be fetched again: never a translation, and nothing when the first copy is a
// packed file that is damaged.
std::optional<Bytes> ReadFileIfWhole(const std::string& name);

// The lines of a text file, without their ends.
std::vector<std::string> SplitLines(ByteView content);

// Makes or replaces one of the player's files: decks, preferences, collections. Its folder is made
// too. The old file stays whole until the new one is. False when it could not be written.
[[nodiscard]] bool SaveFile(const std::string& name, ByteView content);

// Removes a file from the player's folder; the data folder is never changed. False when the file is
// still there.
bool RemoveFile(const std::string& name);

// Makes a folder in the player's, and those on the way to it. False when it isn't there afterwards.
[[nodiscard]] bool MakeFolders(const std::string& folder);

// A file that is written piece by piece.
class OutputFile {
public:
    enum Mode { Anew, Append };
    explicit OutputFile(const std::string& name, Mode mode = Anew);

    void Write(ByteView bytes);

    // False when any of it is not on the disk, also because the file never opened.
    [[nodiscard]] bool Close();

private:
    std::unique_ptr<std::FILE, int (*)(std::FILE*)> file_;
    bool failed_ = false;
};

// The names, without their folder, of the files that match a pattern such as "art/*.png", in the
// running folder and the data folder, in order and whatever their case each once.
std::vector<std::string> FindMatchingFileNames(const std::string& pattern);

// The name as it stands in the folder of the player's language.
std::string CreateLocalizedFileName(const std::string& name);

// What follows the last slash.
std::string_view BaseName(std::string_view path);

// The path with forward slashes, and from the running folder on if it lies in there.
std::string MakePathNameRelativeToCurrentWorkingDir(std::string path);

// Whether a name from outside stays within the folder that it is put behind.
bool IsSafeRelativePath(std::string_view path);

// The signed-in user's name as it stands in the names of his .dat files, which the session tells.
// Empty before anybody has signed in.
extern std::string UserInFileNames;

// Whether a path in the running folder is that of a file that the player makes, such as a deck, a
// collection or preferences. The service neither replaces nor translates these.
bool IsPlayersOwnFile(std::string_view path);
