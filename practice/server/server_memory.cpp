#include "practice/server/server_memory.h"

#include "base/files.h"
#include "base/md5.h"
#include "platform/os_files.h"

#include <filesystem>

namespace practice {

namespace {

// Of the file's form. A part that is written in another way tells that itself.
constexpr uint32_t version = 1;

Bytes Encoded(const std::map<std::string, Bytes>& parts)
{
    ByteWriter content;
    content.U32(version);
    for (const auto& [name, part] : parts)
        if (!part.empty())
            content.Text(name).U32(uint32_t(part.size())).Raw(part);
    return content.Written();
}

} // namespace

Memory::Memory(std::string file) : file_(std::move(file))
{
    if (!platform::FindPath(file_))
        return;
    const std::optional<Bytes> stored = ReadFile(file_, false);
    ByteReader reader(stored ? ByteView(*stored) : ByteView());
    const MD5Digest digest = reader.Array<sizeof(MD5Digest)>();
    const ByteView content = reader.Raw(reader.Left());
    ByteReader parts(content);
    if (digest == DigestOf(content) && parts.U32() == version) {
        while (parts.Ok() && parts.Left() > 0) {
            const std::string name = parts.Text();
            const ByteView part = parts.Raw(parts.U32());
            Parts[name] = {part.begin(), part.end()};
        }
        return;
    }
    const std::string aside = file_ + ".damaged";
    std::error_code error;
    std::filesystem::rename(file_, aside, error);
    problem_ =
        file_ + (stored ? " is damaged" : " cannot be read") + ", so everything begins anew. ";
    problem_ += error ? "It could not be kept" : "It is now " + aside;
}

bool Memory::Save()
{
    Bytes content = Encoded(Parts);
    if (!IsKept() || content == saved_)
        return true;
    if (!SaveFile(file_, ByteWriter().Raw(DigestOf(content)).Raw(content).Written()))
        return false;
    saved_ = std::move(content);
    return true;
}

} // namespace practice
