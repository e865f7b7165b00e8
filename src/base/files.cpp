#include "base/files.h"

#include "base/fail.h"
#include "base/packed_file.h"
#include "base/process.h"
#include "base/text_edit.h"
#include "platform/os_files.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <fstream>

std::string UserInFileNames;

namespace {

constexpr char data_folder[] = "default/";
constexpr const char* data_folder_file = "fakecd.txt"; // says where that lies
constexpr std::string_view written_beside = ".tmp";    // follows the name until it is whole

bool ComesBefore(const std::string& a, const std::string& b)
{
    return LowerCase(a) < LowerCase(b);
}

bool AreSame(const std::string& a, const std::string& b)
{
    return LowerCase(a) == LowerCase(b);
}

// One that cannot be opened counts as missing.
std::optional<std::string> FindPlainFile(const std::string& name)
{
    const auto found = platform::FindPath(name);
    std::error_code error;
    if (found && std::filesystem::is_regular_file(*found, error) && std::ifstream(*found))
        return found;
    return {};
}

// Where a file that is to be written belongs: in the place of an older one, or in its folder.
std::string PlaceToWrite(const std::string& name)
{
    if (const auto found = FindPlainFile(name))
        return *found;
    const std::string folder = name.substr(0, name.size() - BaseName(name).size());
    return platform::FindPath(folder).value_or(folder) + std::string(BaseName(name));
}

// A file that exists must be readable.
Bytes ReadContent(const std::string& path)
{
    std::error_code error;
    const auto size = std::filesystem::file_size(path, error);
    if (error)
        FailToRead(path, error.value());
    Bytes content(size);
    std::ifstream file(path, std::ios::binary);
    file.read(reinterpret_cast<char*>(content.data()), std::streamsize(content.size()));
    if (!file)
        FailToRead(path, errno);
    return content;
}

// Unpacked if it is packed, or nothing when that shows damage.
std::optional<Bytes> ReadIfWhole(const std::string& path)
{
    Bytes content = ReadContent(path);
    if (!IsPackedFile(content))
        return content;
    Result<Bytes> unpacked = UnpackFile(content);
    if (unpacked)
        return std::move(*unpacked);
    Log("%s is damaged: %s", path.c_str(), unpacked.Reason().c_str());
    return {};
}

// Where a file is looked for, one place after the other.
std::vector<std::string> PlacesOf(const std::string& name, bool localise)
{
    std::vector<std::string> places;
    if (localise && LanguageTrack && !IsPlayersOwnFile(name))
        places = PlacesOf(CreateLocalizedFileName(name), false);
    places.push_back(name);
    places.push_back(GetCDPath() + name);
    return places;
}

} // namespace

std::optional<std::string> FindFile(const std::string& name, bool localise)
{
    for (const std::string& place : PlacesOf(name, localise))
        if (auto found = FindPlainFile(place))
            return found;
    return {};
}

std::optional<Bytes> ReadFile(const std::string& name, bool localise)
{
    for (const std::string& place : PlacesOf(name, localise))
        if (const auto found = FindPlainFile(place))
            if (auto content = ReadIfWhole(*found))
                return content;
    return {};
}

void FailToRead(const std::string& name, int error)
{
    Log("filereaderr file %s code=%d", name.c_str(), error);
    Log("Error opening file %s! Make sure the proper CD is in the drive.\n", name.c_str());
    Fail(
        "Cannot access file %s. Error=%d. Please make sure the %s CD-ROM is in the drive.",
        name.c_str(), error, ApplicationName);
}

Bytes ReadRequiredFile(const std::string& name)
{
    auto content = ReadFile(name);
    if (!content)
        FailToRead(GetCDPath() + name, ENOENT);
    return std::move(*content);
}

std::optional<Bytes> ReadFileIfWhole(const std::string& name)
{
    const auto path = FindFile(name, false);
    return path ? ReadIfWhole(*path) : std::nullopt;
}

std::vector<std::string> SplitLines(ByteView content)
{
    std::vector<std::string> lines;
    std::string line;
    for (const uint8_t byte : content) {
        if (byte == 0)
            break;
        if (byte == '\n')
            lines.push_back(std::exchange(line, {}));
        else if (byte != '\r')
            line += char(byte);
    }
    if (!line.empty())
        lines.push_back(line);
    return lines;
}

bool SaveFile(const std::string& name, ByteView content)
{
    const std::string folder = name.substr(0, name.size() - BaseName(name).size());
    if (!folder.empty() && !MakeFolders(folder))
        return false;
    const std::string place = PlaceToWrite(name);
    const std::string beside = place + std::string(written_beside);
    OutputFile file(beside);
    file.Write(content);
    if (file.Close() && platform::ReplaceFile(beside, place))
        return true;
    std::remove(beside.c_str());
    return false;
}

bool RemoveFile(const std::string& name)
{
    return platform::RemoveFile(PlaceToWrite(name));
}

bool MakeFolders(const std::string& folder)
{
    return platform::MakeFolders(folder);
}

OutputFile::OutputFile(const std::string& name, Mode mode)
    : file_(std::fopen(PlaceToWrite(name).c_str(), mode == Append ? "ab" : "wb"), std::fclose)
{
}

void OutputFile::Write(ByteView bytes)
{
    if (bytes.empty()) // then there may be no data to point to
        return;
    if (!file_ || std::fwrite(bytes.data(), 1, bytes.size(), file_.get()) != bytes.size())
        failed_ = true;
}

bool OutputFile::Close()
{
    return file_ && std::fclose(file_.release()) == 0 && !failed_;
}

std::vector<std::string> FindMatchingFileNames(const std::string& pattern)
{
    std::vector<std::string> names = platform::ListFiles(pattern);
    for (const std::string& name : platform::ListFiles(GetCDPath() + pattern))
        names.push_back(name);
    std::ranges::stable_sort(names, ComesBefore);
    names.erase(std::unique(names.begin(), names.end(), AreSame), names.end());
    return names;
}

const std::string& GetCDPath()
{
    static const std::string path = [] {
        std::string folder;
        if (const char* given = std::getenv("FAKECD"))
            folder = given;
        else
            std::getline(std::ifstream(data_folder_file), folder);
        folder.erase(std::min(folder.find('\r'), folder.size())); // as other systems end lines
        if (!folder.empty() && !folder.ends_with('/') && !folder.ends_with('\\'))
            folder += '/';
        return folder + data_folder;
    }();
    return path;
}

std::string CreateLocalizedFileName(const std::string& name)
{
    std::string localised = name;
    if (LanguageTrack)
        localised.insert(name.size() - BaseName(name).size(), LanguageString + "/");
    return localised;
}

std::string_view BaseName(std::string_view path)
{
    return path.substr(path.find_last_of("/\\") + 1);
}

std::string MakePathNameRelativeToCurrentWorkingDir(std::string path)
{
    StrReplC(path, '\\', '/');
    std::error_code error;
    const std::string folder = std::filesystem::current_path(error).string() + "/";
    return path.starts_with(folder) ? path.substr(folder.size()) : path;
}

bool IsSafeRelativePath(std::string_view path)
{
    if (std::ranges::any_of(path, [](uint8_t byte) { return byte < ' ' || byte == ':'; }))
        return false;
    for (;;) {
        const size_t slash = path.find_first_of("/\\");
        const std::string_view part = path.substr(0, slash);
        if (part.empty() || part == "." || part == "..")
            return false;
        if (slash == path.npos)
            return true;
        path.remove_prefix(slash + 1);
    }
}

bool IsPlayersOwnFile(std::string_view path)
{
    std::string name = LowerCase(path);
    StrReplC(name, '\\', '/');
    if (name.starts_with("decks/themedecks/"))
        return false;
    // Nothing may stand in the place of the player's files and folders, nor in that of the file
    // that is written beside one.
    name.resize(std::min(name.find('/'), name.size()));
    if (name.ends_with(written_beside))
        name.resize(name.size() - written_beside.size());
    const std::string of_user = LowerCase(UserInFileNames) + ".dat";
    constexpr std::array names = {"decks",   "autosave",      "trades",        "valdrin.pref",
                                  "win.cfg", "lastlogin.txt", data_folder_file};
    return name == of_user || name == "mygames." + of_user || std::ranges::count(names, name) > 0;
}
