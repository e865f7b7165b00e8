#include "practice/server/server_memory.h"

#include "base/files.h"
#include "base/md5.h"
#include "platform/os_files.h"

namespace practice {

namespace {

constexpr uint32_t version = 1; // rises when a part is written in another way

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
    const std::optional<Bytes> stored = IsKept() ? ReadFile(file_, false) : std::nullopt;
    if (!stored)
        return;
    ByteReader reader(*stored);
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
    problem_ = file_ + " is damaged, so everything begins anew. ";
    problem_ += platform::ReplaceFile(file_, aside) ? "It is now " + aside : "It could not be kept";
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
