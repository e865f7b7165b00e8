#include "base/archive.h"

#include "base/files.h"
#include "base/log.h"
#include "base/process.h"
#include "base/text_edit.h"

#include <algorithm>

namespace {

// The form in which names are compared.
std::string PlainName(std::string_view name)
{
    std::string plain = LowerCase(name);
    return StrReplC(plain, '\\', '/');
}

Bytes ReadSome(std::istream& file, size_t size)
{
    Bytes bytes(size);
    file.read(reinterpret_cast<char*>(bytes.data()), std::streamsize(size));
    bytes.resize(size_t(file.gcount()));
    return bytes;
}

} // namespace

Result<std::unique_ptr<FileArchive>> FileArchive::Open(const std::string& path)
{
    auto archive = std::make_unique<FileArchive>();
    archive->file_.open(path, std::ios::binary | std::ios::ate);
    if (!archive->file_)
        return Error{"cannot be opened"};
    archive->file_size_ = uint64_t(archive->file_.tellg());
    archive->file_.seekg(0);

    const Bytes start = ReadSome(archive->file_, 8);
    ByteReader sizes(start);
    const uint64_t count = sizes.U32(), names_size = sizes.U32();
    if (!sizes.Ok() || 8 + names_size + 4 * count > archive->file_size_)
        return Error{"is damaged"};
    const Bytes tables = ReadSome(archive->file_, names_size + 4 * count);
    ByteReader offsets(tables);
    offsets.At(names_size);

    std::string_view names(reinterpret_cast<const char*>(tables.data()), names_size);
    for (uint64_t i = 0; i < count && !names.empty(); ++i) {
        const std::string name = PlainName(names.substr(0, names.find('\0')));
        if (name.empty())
            break;
        archive->has_extensions_ |= name.find('.') != name.npos;
        archive->has_paths_ |= name.find('/') != name.npos;
        archive->offsets_.emplace(name, offsets.I32());
        names.remove_prefix(std::min(name.size() + 1, names.size()));
    }
    return archive;
}

std::optional<Bytes> FileArchive::Read(std::string_view name)
{
    if (!has_paths_)
        name = BaseName(name);
    if (!has_extensions_)
        name = name.substr(0, name.find('.'));
    const auto found = offsets_.find(PlainName(name));
    if (found == offsets_.end() || found->second < 0)
        return {};

    file_.clear();
    file_.seekg(found->second);
    const Bytes length = ReadSome(file_, 4);
    const uint64_t size = ByteReader(length).U32();
    if (length.size() < 4 || uint64_t(found->second) + 4 + size > file_size_)
        return {};
    return ReadSome(file_, size);
}

std::vector<std::string> FileArchive::Names() const
{
    std::vector<std::string> names;
    for (const auto& [name, offset] : offsets_)
        names.push_back(name);
    std::ranges::sort(names);
    return names;
}

ArchiveList LoadArchiveList(const std::string& name)
{
    std::vector<std::string> names = {name};
    if (LanguageTrack)
        names.insert(names.begin(), CreateLocalizedFileName(name));
    ArchiveList archives;
    for (const std::string& candidate : names) {
        const auto path = FindFile(candidate, false);
        if (!path)
            continue;
        auto archive = FileArchive::Open(*path);
        if (archive)
            archives.push_back(std::move(*archive));
        else
            Log("archive %s %s", path->c_str(), archive.Reason().c_str());
    }
    return archives;
}

std::optional<Bytes> FindFileInArchive(std::string_view name, const ArchiveList& archives)
{
    for (const auto& archive : archives)
        if (auto content = archive->Read(name))
            return content;
    return {};
}
