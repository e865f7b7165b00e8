#include "client/update/patcher.h"

#include "base/diff_script.h"
#include "base/files.h"
#include "base/log.h"
#include "base/text_edit.h"
#include "client/update/download_window.h"
#include "client/update/file_list.h"
#include "gui/event_routing.h"
#include "gui/redraw.h"

#include <algorithm>
#include <cerrno>

namespace {

// Of the last log-in.
std::vector<KickerFileListEntry> KickList;
std::vector<KickerPatchEntry> PatchList;

// Until one fails. Then whole files are fetched for as long as the program runs.
bool PatchesEnabled = true;

std::optional<FileList> ReadListFile(const std::string& name)
{
    if (!FindFile(name, false))
        FailToRead(GetCDPath() + name, ENOENT);
    for (const std::string& copy : {name, GetCDPath() + name}) {
        const std::optional<Bytes> content = ReadFile(copy, false);
        if (auto list = ReadFileList(content.value_or(Bytes())))
            return list;
        Log("the list %s is not valid", copy.c_str());
    }
    return {};
}

void FetchWhole(DownloadQueue& queue, const std::string& path, std::optional<MD5Digest> digest)
{
    if (digest)
        queue.AddNewDownload({.Name = path, .Flags = DownloadAlways, .Digest = digest});
}

// The old version stays unless the new one is right.
bool WritePatched(const KickerPatchEntry& patch, ByteView old)
{
    const std::optional<Bytes> script = ReadFileIfWhole(patch.PatchName);
    const auto result = script ? ApplyDiffs2(old, *script, patch.Size) : std::nullopt;
    return result && result->size() == patch.Size && DigestOf(*result) == patch.ResultDigest &&
           WriteInPlace(patch.Path, *result, platform::Permissions::OfReplacedFile);
}

// Gives the path that is still to be fetched, if any. Several lines may name one patch file: it
// serves the first whose file has the version that it starts from.
std::optional<std::string> ApplyPatch(const KickerPatchEntry& queued)
{
    for (const KickerPatchEntry& patch : PatchList) {
        if (patch.PatchName != queued.PatchName)
            continue;
        const std::optional<Bytes> old = ReadFileIfWhole(patch.Path);
        if (!old || DigestOf(*old) != patch.SourceDigest)
            continue;
        if (WritePatched(patch, *old))
            return {};
        Log("the patch %s has failed", patch.PatchName.c_str());
        const std::string path = patch.Path;
        PatchesEnabled = false;
        PatchList.clear();
        return path;
    }
    return queued.Path;
}

void FetchPatch(DownloadQueue& queue, const KickerPatchEntry& patch)
{
    const auto has_come = [&queue, patch] {
        const std::optional<std::string> unpatched = ApplyPatch(patch);
        platform::RemoveFile(patch.PatchName);
        if (unpatched)
            FetchWhole(queue, *unpatched, ListedDigest(*unpatched));
    };
    queue.AddNewDownload({.Name = patch.PatchName, .Callback = has_come, .Flags = DownloadAlways});
}

void CheckFile(DownloadQueue& queue, const KickerFileListEntry& file)
{
    const std::optional<Bytes> content = ReadFileIfWhole(file.Path);
    if (!content)
        return FetchWhole(queue, file.Path, file.Digest);
    const MD5Digest digest = DigestOf(*content);
    if (digest == file.Digest)
        return;
    const auto patch = std::ranges::find(PatchList, digest, &KickerPatchEntry::SourceDigest);
    if (patch != PatchList.end() && patch->Path == file.Path)
        FetchPatch(queue, *patch);
    else
        FetchWhole(queue, file.Path, file.Digest);
}

} // namespace

bool ParseFileListAndDownload(DownloadWindow* download_window)
{
    KickList.clear();
    PatchList.clear();
    std::optional<FileList> master = ReadListFile("master.lst");
    const std::optional<FileList> updated = ReadListFile("updated.lst");
    if (!master || !updated)
        return false;
    FileList merged = MergeFileLists(std::move(*master), *updated);
    KickList = std::move(merged.Files);
    if (PatchesEnabled)
        PatchList = std::move(merged.Patches);

    const GUIRef<DownloadWindow> window = download_window;
    for (const KickerFileListEntry& file : KickList) {
        if (!file.IsCritical)
            continue;
        CheckFile(window->Queue, file);
        GUIDoEvents(true);
        if (!window)
            return true;
        GUIRedrawWindows();
    }
    if (window->Queue.Head())
        window->Show(true);
    return true;
}

std::optional<MD5Digest> ListedDigest(std::string_view path)
{
    const std::string wanted = LowerCase(path);
    for (const KickerFileListEntry& file : KickList)
        if (file.Path.size() == wanted.size() && LowerCase(file.Path) == wanted)
            return file.Digest;
    return {};
}
