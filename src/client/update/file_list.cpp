#include "client/update/file_list.h"

#include "base/files.h"
#include "base/log.h"
#include "base/plain_text.h"
#include "base/text_edit.h"

#include <algorithm>
#include <unordered_map>

namespace {

constexpr size_t largest_patched_file = 100'000'000; // a larger one is fetched whole

// Takes the fields behind a line's letter, one after the other. Ask Ok at the end.
class LineReader {
public:
    explicit LineReader(std::string_view line) : rest_(line.substr(1)) {}

    bool Ok() const { return ok_; }

    MD5Digest Digest()
    {
        const std::string_view digits = Word();
        MD5Digest digest{};
        ok_ &= digits.size() == 2 * digest.size();
        for (size_t i = 0; ok_ && i < digest.size(); ++i)
            digest[i] = uint8_t(Number(digits.substr(2 * i, 2), 16));
        return digest;
    }

    size_t Size()
    {
        const size_t size = Number(Word(), 10);
        ok_ &= size <= largest_patched_file;
        return size;
    }

    std::string FileName() { return SafeName(Word()); }

    // All that is left, blanks within it too.
    std::string Path()
    {
        SkipBlanks();
        std::string path = SafeName(rest_);
        return StrReplC(path, '/', '\\');
    }

private:
    void SkipBlanks() { rest_.remove_prefix(std::min(rest_.find_first_not_of(' '), rest_.size())); }

    std::string_view Word()
    {
        SkipBlanks();
        const std::string_view word = rest_.substr(0, rest_.find(' '));
        rest_.remove_prefix(word.size());
        return word;
    }

    size_t Number(std::string_view digits, int base)
    {
        const std::optional<size_t> number = ParseNumber<size_t>(digits, base);
        ok_ &= number.has_value();
        return number.value_or(0);
    }

    std::string SafeName(std::string_view name)
    {
        ok_ &= IsSafeRelativePath(name) && !IsPlayersOwnFile(name);
        return std::string(name);
    }

    std::string_view rest_;
    bool ok_ = true;
};

// Lines of other kinds mean nothing to the client.
void AddLine(const std::string& line, FileList& list)
{
    LineReader fields(line);
    if (line[0] == 'C' || line[0] == 'D') {
        const KickerFileListEntry file = {line[0] == 'C', fields.Digest(), fields.Path()};
        if (fields.Ok())
            list.Files.push_back(file);
    } else if (line[0] == 'p') {
        const KickerPatchEntry patch = {
            fields.Digest(), fields.Digest(), fields.Size(), fields.FileName(), fields.Path()};
        if (fields.Ok())
            list.Patches.push_back(patch);
    }
    if (!fields.Ok())
        Log("bad line in a file list: %s", line.c_str());
}

} // namespace

std::optional<FileList> ReadFileList(ByteView content)
{
    FileList list;
    MD5 digest; // of each line backwards
    for (const std::string& line : SplitLines(content)) {
        if (line.starts_with('V')) {
            LineReader fields(line);
            if (fields.Digest() != digest.Final() || !fields.Ok())
                return {};
            std::ranges::reverse(list.Files);
            std::ranges::reverse(list.Patches);
            return list;
        }
        digest.Update(Bytes(line.rbegin(), line.rend()));
        if (!line.empty())
            AddLine(line, list);
    }
    return {};
}

FileList MergeFileLists(FileList master, const FileList& updated)
{
    // New files are added at the end of the list turned round, so that no index changes.
    std::vector<KickerFileListEntry>& files = master.Files;
    std::ranges::reverse(files);
    std::unordered_map<std::string, size_t> indexes;
    for (size_t i = 0; i < files.size(); ++i)
        indexes[files[i].Path] = i;
    for (const KickerFileListEntry& file : updated.Files) {
        const auto [found, is_new] = indexes.emplace(file.Path, files.size());
        if (is_new)
            files.push_back(file);
        else
            files[found->second] = file;
    }
    std::ranges::reverse(files);
    master.Patches.insert(master.Patches.begin(), updated.Patches.begin(), updated.Patches.end());
    return master;
}
