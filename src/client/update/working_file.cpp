#include "client/update/working_file.h"

#include "base/files.h"
#include "base/ticks.h"

#include <cerrno>
#include <chrono>
#include <filesystem>
#include <set>
#include <utility>

namespace {

std::set<std::string> standing; // the paths of all working files

std::string FolderOf(const std::string& name)
{
    return name.substr(0, name.size() - BaseName(name).size());
}

// The name as the player's folder spells it, as far as that has it.
std::string PlaceOf(const std::string& name)
{
    if (const auto found = platform::FindPath(name))
        return *found;
    const std::string folder = FolderOf(name);
    if (folder.empty())
        return name;
    return PlaceOf(folder.substr(0, folder.size() - 1)) + "/" + std::string(BaseName(name));
}

// Those for this place that a killed program has left.
void RemoveForgotten(const std::string& place)
{
    const auto long_ago = std::filesystem::file_time_type::clock::now() - std::chrono::hours(1);
    for (const std::string& name : platform::ListFiles(place + ".tmp*")) {
        const std::string path = FolderOf(place) + name;
        const size_t number = BaseName(place).size() + std::string_view(".tmp").size();
        std::error_code error;
        if (name.find_first_not_of("0123456789", number) == name.npos &&
            std::filesystem::last_write_time(path, error) < long_ago)
            platform::RemoveFile(path);
    }
}

void RemoveWorkingFiles()
{
    for (const std::string& path : standing)
        platform::RemoveFile(path);
}

constexpr ProgramStep exit_steps[] = {{"RemoveWorkingFiles", RemoveWorkingFiles}};

} // namespace

const LibrarySteps UpdateSteps = {{}, exit_steps};

WorkingFile::WorkingFile(std::string destination)
    : Destination(std::move(destination)),
      Name(Destination + ".tmp" + std::to_string(GetTimerCount()))
{
}

WorkingFile::~WorkingFile()
{
    Remove();
}

WorkingFile::Opening WorkingFile::Open()
{
    const std::string folder = FolderOf(Name);
    if (!folder.empty() && !platform::MakeFolders(folder))
        return Opening::Failed;
    RemoveForgotten(PlaceOf(Destination));
    const std::string path = PlaceOf(Name);
    file_ = std::fopen(path.c_str(), "wbx");
    if (!file_)
        return errno == EEXIST ? Opening::Exists : Opening::Failed;
    path_ = path;
    standing.insert(path_);
    return Opening::Opened;
}

bool WorkingFile::Write(ByteView bytes)
{
    return bytes.empty() || std::fwrite(bytes.data(), 1, bytes.size(), file_) == bytes.size();
}

bool WorkingFile::Close()
{
    return std::fclose(std::exchange(file_, nullptr)) == 0;
}

bool WorkingFile::PutInPlace(platform::Permissions permissions)
{
    if (!platform::ReplaceFile(path_, PlaceOf(Destination), permissions))
        return false;
    standing.erase(std::exchange(path_, {}));
    return true;
}

void WorkingFile::Remove()
{
    if (file_)
        (void)Close();
    if (path_.empty())
        return;
    platform::RemoveFile(path_);
    standing.erase(std::exchange(path_, {}));
}

bool MayBeWritten(const std::string& name)
{
    if (!IsSafeRelativePath(name) || IsPlayersOwnFile(name))
        return false;
    // In an installation the data folder lies within the player's.
    const auto data_folder = platform::FindPath(GetCDPath());
    if (!data_folder)
        return true;
    std::error_code error;
    for (std::filesystem::path at = PlaceOf(name); !at.empty(); at = at.parent_path())
        if (std::filesystem::equivalent(at, *data_folder, error))
            return false;
    return true;
}

bool WriteInPlace(const std::string& name, ByteView content, platform::Permissions permissions)
{
    WorkingFile file(name);
    return MayBeWritten(name) && file.Open() == WorkingFile::Opening::Opened &&
           file.Write(content) && file.Close() && file.PutInPlace(permissions);
}
