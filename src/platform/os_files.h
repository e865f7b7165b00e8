#pragma once

#include <optional>
#include <string>
#include <vector>

// Files by names in any letter case and with either slash. Main thread only.
namespace platform {

// The name under which a file or folder really stands, or nothing. Cheap also for names that are
// missing: listings of folders are kept while they are true.
std::optional<std::string> FindPath(const std::string& name);

// The names, in order, of the files that match a pattern such as "art/*.png"; the folder is not
// part of them. Only the last part of the pattern may hold "*" and "?".
std::vector<std::string> ListFiles(const std::string& pattern);

// The names, in order, of the folders in a folder. Hidden ones are left out.
std::vector<std::string> ListFolders(const std::string& folder);

enum class Permissions { OfNewFile, OfReplacedFile };

// Puts a finished file in another's place, so that at any time one of them is there whole.
[[nodiscard]] bool ReplaceFile(
    const std::string& finished, const std::string& replaced,
    Permissions permissions = Permissions::OfNewFile);

// False when the file is still there.
bool RemoveFile(const std::string& name);

// Keeps a file, which is made when it is missing, for this process until it ends. False when
// another one has it. Nobody is kept out where files cannot be made or locked.
[[nodiscard]] bool KeepFileToOurselves(const std::string& name);

// Makes what is missing of a path, level by level. False when the folder isn't there afterwards.
[[nodiscard]] bool MakeFolders(const std::string& folder);

} // namespace platform
