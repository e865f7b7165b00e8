#include "preferences/preferences.h"

#include "base/bytes.h"
#include "base/fail.h"
#include "base/files.h"
#include "base/log.h"

#include <algorithm>
#include <charconv>
#include <optional>
#include <tuple>

GlobalPrefVar GlobalPrefs;
std::vector<AutoYieldNode> AutoYieldList;

namespace {

// What the file begins with, beside the preferences' own numbers.
struct FileHeader {
    int32_t Unused = 0;
    int32_t Flags = 0;
    int32_t Version = 2;
};

// Its numbers in their order.
template <class Prefs, class Header>
auto FileNumbers(Prefs& prefs, Header& header)
{
    return std::tie(
        prefs.Reserved1, prefs.Reserved2, prefs.HandCardSize, prefs.Reserved3,
        prefs.ShowEnglishCardText, header.Unused, prefs.UseAbbreviations, header.Flags,
        prefs.MyCardSize, prefs.MyLandArrangement, prefs.MyTappedCards, prefs.OthersCardSize,
        prefs.OthersLandArrangement, prefs.OthersTappedCards, prefs.CreaturesAboveLands,
        prefs.AutoResizeCards, prefs.EnchantedOnTop, prefs.GroupNoncreatures, prefs.MyTurnStops,
        prefs.OthersTurnStops, prefs.AutoYields, prefs.HelpDelay, prefs.GamePlaySounds,
        prefs.IgnoreVoiceChat, prefs.MicSensitivity, prefs.DeckEditorCardSize, prefs.ShadeKeywords,
        header.Version);
}

// Two texts follow, of which the first version had only one.
constexpr size_t background_field = 16, skin_field = 128;

// The preferences in the header's flags, from bit 0 on. Some bits are set for off.
constexpr int32_t RestorablePrefs::*flag_bits[] = {
    &RestorablePrefs::ShowFlavorText,    &RestorablePrefs::ShowOracleText,
    &RestorablePrefs::AllowTinyCardFont, &RestorablePrefs::SmallSpreadsheetFont,
    &RestorablePrefs::InterfaceSounds,   &RestorablePrefs::RoomSounds,
};
constexpr int32_t set_for_off = 0x30;

// Defaults of another size would make the player's own file look like one of another version.
Result<Bytes> CheckDefaults(ByteView file)
{
    constexpr size_t version_at = 108, size = version_at + 4 + background_field;
    const int32_t version = ByteReader(file).At(version_at).I32();
    const bool is_whole = file.size() == size ? version == 1 : file.size() == size + skin_field;
    if (!is_whole || version < 1)
        return Error{"damaged default.pref"};
    return Bytes(file.begin(), file.end());
}

// The player's file if it is of this version, otherwise the one that the program comes with.
Bytes ReadPrefsFile(const std::string& name)
{
    Bytes defaults = OrFail(ReadEitherCopy(CheckDefaults, "default.pref"));
    auto own = ReadFile(name);
    if (own && own->size() == defaults.size())
        return std::move(*own);
    if (own)
        Log("definfile length is %zu, infile length is %zu", defaults.size(), own->size());
    else
        Log("file: %s NOT Found!!!", name.c_str());
    return defaults;
}

// A line such as "12 1 Attack": the bit, the initial state and the name.
std::optional<AutoYieldNode> ReadAutoYield(const std::string& line)
{
    const char* at = line.data();
    const char* const end = at + line.size();
    unsigned bit = 0, state = 0;
    for (unsigned* number : {&bit, &state}) {
        const auto [next, error] = std::from_chars(at, end, *number);
        if (error != std::errc() || next == end)
            return {};
        at = next + 1;
    }
    if (bit < 1 || bit > 32) {
        Log("autoyld.dat has no bit %u", bit);
        return {};
    }
    Log("adding <%s> bit=%u init=%u", at, bit, state);
    return AutoYieldNode{std::string(at, end) + "\n", int(bit), state != 0};
}

void ReadAutoYields()
{
    AutoYieldList.clear();
    for (const std::string& line : SplitLines(ReadRequiredFile("autoyld.dat")))
        if (auto node = ReadAutoYield(line))
            AutoYieldList.push_back(std::move(*node));
}

} // namespace

void GlobalPrefVar::ReadPrefsFromDisk(const std::string& name)
{
    if (FindMatchingFileNames("playback/*.png").empty())
        Fail("no .pngs in directory /playback!");

    const Bytes content = ReadPrefsFile(name);
    ByteReader reader(content);
    FileHeader header;
    std::apply(
        [&](auto&... number) { ((number = reader.I32()), ...); }, FileNumbers(*this, header));
    BackgroundName = reader.Part(background_field).Text(background_field - 1);
    SkinName = header.Version > 1 ? reader.Text(skin_field - 1) : "";

    header.Flags ^= set_for_off;
    for (size_t bit = 0; bit < std::size(flag_bits); ++bit)
        this->*flag_bits[bit] = header.Flags >> bit & 1;
    for (int32_t* size : {&HandCardSize, &MyCardSize, &OthersCardSize})
        *size = std::clamp(*size, 0, 7);
    DeckEditorCardSize = std::clamp(DeckEditorCardSize, 0, 3);
    for (int32_t* arrangement : {&MyLandArrangement, &OthersLandArrangement})
        *arrangement = std::clamp(*arrangement, 0, 2);

    ReadAutoYields();
}

bool GlobalPrefVar::WritePrefsToDisk(const std::string& name) const
{
    FileHeader header;
    for (size_t bit = 0; bit < std::size(flag_bits); ++bit)
        header.Flags |= (this->*flag_bits[bit] != 0) << bit;
    header.Flags ^= set_for_off;

    ByteWriter file;
    std::apply(
        [&](const auto&... number) { (file.U32(uint32_t(number)), ...); },
        FileNumbers(*this, header));
    file.Text(BackgroundName, background_field).Text(SkinName, skin_field);
    if (SaveFile(name, file.Written()))
        return true;
    Log("file: %s NOT Found!!!", name.c_str());
    return false;
}
