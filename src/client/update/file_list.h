#pragma once

#include "base/md5.h"

#include <optional>
#include <string>
#include <vector>

// The lists that say which files an installation should have. A line is one of:
//     C DIGEST PATH                        a file that is checked at each log-in
//     D DIGEST PATH                        a file that is fetched when it is needed
//     p RESULT SOURCE SIZE PATCH PATH      a patch from one version of a file to another
//     V DIGEST                             of the lines before it; ends the list
// Paths are kept with backslashes. None leaves the player's folder or names a file of his own.

struct KickerFileListEntry {
    bool IsCritical;
    MD5Digest Digest;
    std::string Path;
};

struct KickerPatchEntry {
    MD5Digest ResultDigest, SourceDigest;
    size_t Size; // of the result
    std::string PatchName, Path;
};

// Later lines come first.
struct FileList {
    std::vector<KickerFileListEntry> Files;
    std::vector<KickerPatchEntry> Patches;
};

// Nothing when the list is not valid. Faulty lines in a valid one are logged and skipped.
[[nodiscard]] std::optional<FileList> ReadFileList(ByteView content);

// What `updated` says of a file holds over what `master` says.
FileList MergeFileLists(FileList master, const FileList& updated);
