#include "sound/samples.h"

#include "base/archive.h"
#include "base/files.h"
#include "base/log.h"
#include "base/text_edit.h"
#include "platform/os_sound.h"

#include <unordered_map>

namespace {

using Samples = std::unordered_map<std::string, Bytes>; // by SampleKey

std::string SampleKey(std::string_view name)
{
    name = BaseName(name);
    return LowerCase(name.substr(0, name.rfind('.')));
}

// Reads the whole archive at the first sound, so that no later one waits for the disk.
Samples ReadArchive()
{
    Samples samples;
    const ArchiveList archives = LoadArchiveList("waves.pig");
    if (archives.empty())
        Log("NO WAVES.PIG - sounds not preloaded");
    for (const auto& archive : archives)
        for (const std::string& name : archive->Names())
            if (auto content = archive->Read(name))
                samples.emplace(SampleKey(name), std::move(*content));
    return samples;
}

} // namespace

const Bytes* FindSample(const std::string& name)
{
    if (!platform::SoundIsOn)
        return nullptr;
    static Samples& samples = *new Samples(ReadArchive());
    const std::string key = SampleKey(name);
    if (const auto found = samples.find(key); found != samples.end())
        return &found->second;
    // Servers name sounds, too.
    auto content = IsSafeRelativePath(name) ? ReadFile(name) : std::nullopt;
    if (!content) {
        Log("No sound %s", name.c_str());
        return nullptr;
    }
    return &samples.emplace(key, std::move(*content)).first->second;
}
