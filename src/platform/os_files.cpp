#include "platform/os_files.h"

#include <fcntl.h>
#include <fnmatch.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cctype>
#include <cerrno>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <unordered_map>

namespace platform {
namespace {

using std::chrono::system_clock;

std::string LowerCase(std::string text)
{
    std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::tolower(c); });
    return text;
}

// The names in a folder, by their lower-case form.
struct Listing {
    ino_t folder = 0;
    system_clock::time_point changed; // the folder's own time when it was read
    bool settled = false; // the folder had been left alone long enough for that time to tell
    std::unordered_map<std::string, std::string> names;
};
std::unordered_map<std::string, Listing> listings; // by folder

std::vector<std::string> NamesIn(const std::string& folder)
{
    std::vector<std::string> names;
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(folder, error))
        names.push_back(entry.path().filename());
    std::ranges::sort(names);
    return names;
}

const Listing* ListingOf(const std::string& folder)
{
    struct stat status;
    if (stat(folder.c_str(), &status) != 0)
        return nullptr;
    const system_clock::time_point changed(
        std::chrono::seconds(status.st_mtim.tv_sec) +
        std::chrono::nanoseconds(status.st_mtim.tv_nsec));
    Listing& listing = listings[folder];
    if (listing.settled && listing.changed == changed && listing.folder == status.st_ino)
        return &listing;

    // A file made within the same tick of the folder's clock would leave no trace.
    listing.settled = system_clock::now() - changed > std::chrono::milliseconds(100);
    listing.changed = changed;
    listing.folder = status.st_ino;
    listing.names.clear();
    for (std::string& name : NamesIn(folder))
        listing.names.emplace(LowerCase(name), name);
    return &listing;
}

bool Exists(const std::string& path)
{
    return access(path.c_str(), F_OK) == 0;
}

std::pair<std::string, std::string> SplitPath(const std::string& path)
{
    const size_t slash = path.rfind('/');
    if (slash == std::string::npos)
        return {"", path};
    return {path.substr(0, slash + 1), path.substr(slash + 1)};
}

// `path` has forward slashes only. An empty folder name is the running folder.
std::optional<std::string> Find(const std::string& path)
{
    if (path.empty() || Exists(path))
        return path;
    const auto [folder, name] = SplitPath(path);
    if (name.empty()) { // a folder, with its slash
        const auto found = Find(path.substr(0, path.size() - 1));
        return found ? std::optional(*found + "/") : std::nullopt;
    }
    const auto found_folder = Find(folder);
    if (!found_folder)
        return {};
    const Listing* listing = ListingOf(found_folder->empty() ? "." : *found_folder);
    if (!listing)
        return {};
    const auto found = listing->names.find(LowerCase(name));
    if (found == listing->names.end())
        return {};
    return *found_folder + found->second;
}

std::string ForwardSlashes(std::string path)
{
    std::ranges::replace(path, '\\', '/');
    return path;
}

} // namespace

std::optional<std::string> FindPath(const std::string& name)
{
    if (name.empty())
        return {};
    return Find(ForwardSlashes(name));
}

std::vector<std::string> ListFiles(const std::string& pattern)
{
    const auto [folder, name_pattern] = SplitPath(ForwardSlashes(pattern));
    const auto found_folder = Find(folder);
    if (!found_folder)
        return {};
    std::vector<std::string> names = NamesIn(found_folder->empty() ? "." : *found_folder);
    std::erase_if(names, [&](const std::string& name) {
        std::error_code error; // of a file that we may not look at
        return fnmatch(name_pattern.c_str(), name.c_str(), FNM_CASEFOLD | FNM_NOESCAPE) != 0 ||
               !std::filesystem::is_regular_file(*found_folder + name, error);
    });
    return names;
}

std::vector<std::string> ListFolders(const std::string& folder)
{
    std::vector<std::string> names = NamesIn(folder);
    std::erase_if(names, [&](const std::string& name) {
        std::error_code error;
        return name.starts_with('.') ||
               !std::filesystem::is_directory(std::filesystem::path(folder) / name, error);
    });
    return names;
}

bool ReplaceFile(const std::string& finished, const std::string& replaced, Permissions permissions)
{
    // The content must be on the disk before the name is, or a power cut leaves an empty file.
    const int file = open(finished.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0)
        return false;
    struct stat old;
    if (permissions == Permissions::OfReplacedFile && stat(replaced.c_str(), &old) == 0)
        fchmod(file, old.st_mode & ACCESSPERMS); // some file systems have none
    const bool written = fsync(file) == 0;
    close(file);
    return written && std::rename(finished.c_str(), replaced.c_str()) == 0;
}

bool RemoveFile(const std::string& name)
{
    const auto found = FindPath(name);
    return !found || unlink(found->c_str()) == 0;
}

bool KeepFileToOurselves(const std::string& name)
{
    const int file =
        open(FindPath(name).value_or(name).c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666);
    if (file < 0 || flock(file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK)
        return true; // it stays open
    close(file);
    return false;
}

bool MakeFolders(const std::string& folder)
{
    std::string made;
    for (const auto& level : std::filesystem::path(ForwardSlashes(folder))) {
        const std::string next = std::filesystem::path(made) / level;
        made = Find(next).value_or(next);
        mkdir(made.c_str(), 0777);
    }
    std::error_code error;
    return std::filesystem::is_directory(made, error);
}

} // namespace platform
