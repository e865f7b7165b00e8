#pragma once

#include "base/bytes.h"
#include "base/result.h"

#include <fstream>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// Archives (.pig): many small files in one, found by their names. Main thread only.
class FileArchive {
public:
    // Nothing in the archive is believed: its tables must fit the file.
    static Result<std::unique_ptr<FileArchive>> Open(const std::string& path);

    // A member's content, or nothing when this archive lacks it. Names match in any letter case and
    // with either slash; an archive of bare names also answers to a path, and one of names without
    // extensions to a name with one.
    std::optional<Bytes> Read(std::string_view name);

    // The members' names in lower case, in order.
    std::vector<std::string> Names() const;

private:
    std::ifstream file_;
    uint64_t file_size_ = 0;
    bool has_extensions_ = false, has_paths_ = false;
    std::unordered_map<std::string, int32_t> offsets_; // by plain name
};

// Archives in the order in which they are searched.
using ArchiveList = std::vector<std::unique_ptr<FileArchive>>;

// The archive of this name, behind the one in the player's language. Empty when there is none.
ArchiveList LoadArchiveList(const std::string& name);

std::optional<Bytes> FindFileInArchive(std::string_view name, const ArchiveList& archives);
