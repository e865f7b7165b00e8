#include "gfx/texture_control.h"

#include "base/files.h"
#include "base/log.h"
#include "base/text_edit.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <functional>

namespace {

constexpr std::string_view art_folder = "GUNDAR\\";

std::vector<TextureControl> entries;

std::string UpperCase(std::string_view text)
{
    std::string upper(text);
    std::ranges::transform(upper, upper.begin(), [](unsigned char c) { return std::toupper(c); });
    return upper;
}

using Words = std::vector<std::string>;

int Number(const std::string& word)
{
    return std::atoi(word.c_str());
}

float Fraction(const std::string& word)
{
    return std::strtof(word.c_str(), nullptr);
}

// What a line does to the entry of the last TEXTURE line.
struct Command {
    const char* keyword;
    uint32_t flags;
    size_t arguments = 0; // that it needs
    void (*apply)(TextureControl& entry, const Words& arguments) = nullptr;
    const char* too_long = nullptr; // said of a name that is
};

constexpr size_t longest_name = 79;

constexpr Command commands[] = {
    {"TEXTURE", 0, 1}, // chooses the entry
    {"NOSWRAP", TextureClampsU},
    {"NOTWRAP", TextureClampsV},
    {"UNLIT", TextureUnlit},
    {"BLOCKY", 0x8},
    {"NODITHER", TextureKept},
    {"STOPANIM", TextureStopsAtLastFrame},
    {"NEEDSALPHA", TextureNeedsAlpha},
    {"HIGHCOLOR", TextureHighColor},
    {"PALETTED", TexturePaletted},
    {"ONEMIP", TextureOneMip},
    {"FULLMIP", TextureFullMip},
    {"COLORCYCLE", TextureColorCycles},
    {"CANBERGB", 0x1000, 3},
    {"FIFTYFIFTY", TextureFiftyFifty},
    {"SHINY", 0x40000},
    {"MODULATE", TextureModulated},
    {"MANUALSCROLL", 0x100000 | TextureMoves},
    {"ADDMODE", 0, 0, [](TextureControl& entry, const Words&) { entry.AddMode = true; }},
    {"ALTALPHA", 0, 0, [](TextureControl& entry, const Words&) { entry.AltAlpha = true; }},
    {"TEXUSMODE", 0, 1,
     [](TextureControl& entry, const Words& mode) {
         if (mode[0] == "P8")
             entry.Flags |= TextureColorCycles;
     }},
    {"CANBETEXTURE", 0x10000, 1, nullptr, "CANBETEXTURE name too long"},
    {"ALIAS", 0, 1, [](TextureControl& entry, const Words& name) { entry.AliasName = name[0]; },
     "alias name too long"},
    {"TINT", 0, 4,
     [](TextureControl& entry, const Words& argb) {
         for (int i = 0; i < 4; ++i)
             entry.Tint = (entry.Tint << 8) + Number(argb[i]);
     }},
    {"SCROLL", 0, 2,
     [](TextureControl& entry, const Words& speeds) {
         entry.ScrollU = int(Fraction(speeds[0]) * 256);
         entry.ScrollV = int(Fraction(speeds[1]) * 256);
     }},
    {"ROTATE", 0, 1,
     [](TextureControl& entry, const Words& speed) { entry.Rotate = Number(speed[0]); }},
    {"PULSE", 0, 1,
     [](TextureControl& entry, const Words& period_and_range) {
         entry.PulsePeriod = Number(period_and_range[0]);
         if (period_and_range.size() < 3)
             return;
         entry.PulseLow = Fraction(period_and_range[1]);
         entry.PulseHigh = Fraction(period_and_range[2]);
     }},
    {"FRAMETIME", 0, 1,
     [](TextureControl& entry, const Words& time) { entry.FrameTime = Number(time[0]); }},
    {"ANIMFRAME", 0, 1,
     [](TextureControl& entry, const Words& name_and_time) {
         const int time = name_and_time.size() > 1 ? Number(name_and_time[1]) : 1;
         entry.Frames.push_back({name_and_time[0], time});
     }},
    {"ANIMCLOCK", 0, 1,
     [](TextureControl& entry, const Words& clock) {
         entry.AnimClock = std::clamp(Number(clock[0]), 0, int(AnimTextureClocks.size()) - 1);
     }},
};

TextureControl& EntryFor(std::string_view texture_name)
{
    const std::string_view name = texture_name.substr(0, texture_name.find('.'));
    const auto found = std::ranges::find(entries, name, &TextureControl::Name);
    if (found != entries.end())
        return *found;
    entries.emplace_back().Name = name;
    return entries.back();
}

Result<Done> ReadEntries(const std::string& name, ByteView file)
{
    entries.clear();
    TextureControl* entry = nullptr;
    for (const std::string& line : SplitLines(file)) {
        const std::string text = UpperCase(line);
        std::string_view rest = std::string_view(text).substr(0, text.find(';'));
        Words words;
        for (std::string word; StrTok(rest, " \t", word);)
            words.push_back(word);
        if (words.empty())
            continue;
        const std::string keyword = words[0];
        words.erase(words.begin());

        const auto command = std::ranges::find(commands, keyword, &Command::keyword);
        if (command == std::end(commands))
            continue;
        const bool chooses = keyword == "TEXTURE";
        if (!entry && (keyword == "SCROLL" || keyword == "ALIAS"))
            return Error{LowerCase(keyword) + " cmd not associated with texture"};
        if (words.size() < command->arguments || (!entry && !chooses)) {
            Log("%s: line skipped: %s", name.c_str(), line.c_str());
            continue;
        }
        if (command->too_long && words[0].size() > longest_name)
            return Error{command->too_long};
        if (chooses)
            entry = &EntryFor(words[0]);
        entry->Flags |= command->flags;
        if (command->apply)
            command->apply(*entry, words);
    }
    return Done();
}

} // namespace

void ReadTextureControlFile(const std::string& name)
{
    OrFail(ReadEitherCopy(std::bind_front(ReadEntries, name), name));
}

const TextureControl* FindTControl(std::string_view texture_name)
{
    const std::string_view name = texture_name.substr(0, texture_name.find('.'));
    const auto own = std::ranges::find(entries, name, &TextureControl::Name);
    if (own != entries.end())
        return &*own;
    const auto with_star = std::ranges::find_if(entries, [&](const TextureControl& entry) {
        const size_t star = entry.Name.find('*');
        return star != entry.Name.npos && name.starts_with(entry.Name.substr(0, star));
    });
    return with_star == entries.end() ? nullptr : &*with_star;
}

std::string ProcessFilename(std::string_view path)
{
    std::string known = UpperCase(path);
    StrReplC(known, '/', '\\');
    if (const size_t at = known.find(art_folder); at != known.npos)
        known.erase(0, at + art_folder.size());
    return known;
}
