// write_lists NEWS FILE...
// Runs beside the data folder and names files in it. Writes their two lists there, puts them and
// the news into `download`, and leaves the old version of a file with a patch in `old`.
#include "base/fail.h"
#include "base/files.h"
#include "base/log.h"
#include "base/text_edit.h"
#include "practice/world/updates/list_writer.h"

#include <cstdlib>
#include <filesystem>

namespace {

constexpr char patched_file[] = "defstrings.txt", patch_name[] = "patches/defstrings.dif";
constexpr int new_lines = 2; // at its end

std::string Read(const std::string& path)
{
    const Bytes content = ReadRequiredFile(path);
    return {content.begin(), content.end()};
}

void Write(const std::string& path, ByteView content)
{
    if (!SaveFile(path, content))
        Fail("cannot write %s", path.c_str());
}

std::string OldVersionOf(std::string text)
{
    for (int i = 0; i < new_lines; ++i)
        text.resize(text.rfind('\n', text.size() - 2) + 1);
    return text;
}

// One long copy of all that is old, and the rest as one long literal.
Bytes PatchThatAppends(size_t old_size, std::string_view more)
{
    ByteWriter script;
    script.U8(0).U16(uint16_t(old_size)).U16(0);
    script.U8(0x80).U8(0).U16(uint16_t(more.size())).U8(0).Raw(AsBytes(more));
    return script.Written();
}

} // namespace

int main(int count, char** arguments)
{
    LogEnabled = false;
    setenv("VALDRIN_MESSAGES", "stderr", 1);
    if (count < 2)
        Fail("write_lists NEWS FILE...");
    std::filesystem::remove_all("download");
    Write("download/brklinks.txt", ReadRequiredFile(arguments[1]));

    std::vector<std::string> master, updated;
    for (std::string name : std::span(arguments, count).subspan(2)) {
        const std::string content = Read("default/" + name);
        Write("download/" + LowerCase(name), AsBytes(content));
        const char* const kind = name.starts_with("cardpics/") ? "D" : "C";
        StrReplC(name, '/', '\\');
        if (name != patched_file) {
            master.push_back(FileLine(kind, name, content));
            continue;
        }
        const std::string old = OldVersionOf(content);
        master.push_back(FileLine(kind, name, old));
        updated = {FileLine(kind, name, content), PatchLine(patch_name, name, old, content)};
        Write("old/" + name, AsBytes(old));
        Write(
            std::string("download/") + patch_name,
            PatchThatAppends(old.size(), content.substr(old.size())));
    }
    Write("default/updated.lst", AsBytes(WriteFileList(updated)));
    Write("default/master.lst", AsBytes(WriteFileList(master)));
}
