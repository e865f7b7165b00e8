#pragma once

#include <atomic>
#include <cstdint>
#include <string>
#include <vector>

// The player's preferences, kept in valdrin.pref from one run to the next. Main thread only, except
// for the two that other threads read.

constexpr const char* PreferencesFile = "valdrin.pref";

// What the preferences window brings back when the player cancels. Numbers are 0 for off or for the
// first choice.
struct RestorablePrefs {
    std::string BackgroundName = "scale01.tga"; // of the duel table: a picture in playback

    int32_t Reserved1 = 1, Reserved2 = 4, Reserved3 = 1; // only the file has them

    // Cards in a duel: their size, how lands lie and how tapped cards look.
    int32_t HandCardSize = 1;
    int32_t MyCardSize = 1, MyLandArrangement = 1, MyTappedCards = 0;
    int32_t OthersCardSize = 0, OthersLandArrangement = 0, OthersTappedCards = 0;
    int32_t CreaturesAboveLands = 1; // only the player's own
    int32_t AutoResizeCards = 1;
    int32_t EnchantedOnTop = 1;
    int32_t GroupNoncreatures = 1;

    // Steps of a turn at which a duel stops, and questions that it answers by itself: a bit each.
    uint32_t MyTurnStops = 0x764, OthersTurnStops = 0x260;
    uint32_t AutoYields = 0xFFFFFFFF;

    // What stands on cards.
    int32_t ShowEnglishCardText = 1;
    int32_t UseAbbreviations = 0;
    int32_t ShadeKeywords = 0;
    int32_t ShowFlavorText = 1;
    int32_t ShowOracleText = 0;
    int32_t AllowTinyCardFont = 0;

    int32_t DeckEditorCardSize = 1;
    int32_t SmallSpreadsheetFont = 0;
    int32_t HelpDelay = 0; // of a card's text, up to 8

    int32_t GamePlaySounds = 1, InterfaceSounds = 1, RoomSounds = 1;
};

class GlobalPrefVar : public RestorablePrefs {
public:
    std::string SkinName;           // empty for none
    uint8_t LargeCardSizeIndex = 0; // of the card preview; not kept

    // Other threads read these. No window changes them.
    std::atomic<int32_t> IgnoreVoiceChat = 0; // speech that comes in is dropped
    std::atomic<int32_t> MicSensitivity = 5;  // only what is louder is sent, up to 24,576

    // Reads the file, or default.pref when there is none of this version, and the AutoYieldList.
    void ReadPrefsFromDisk(const std::string& name);

    // False when the player should be told that nothing was saved.
    [[nodiscard]] bool WritePrefsToDisk(const std::string& name) const;

    void SaveSettings() { saved_ = *this; }
    void RestoreSettings() { static_cast<RestorablePrefs&>(*this) = saved_; }

private:
    RestorablePrefs saved_;
};

extern GlobalPrefVar GlobalPrefs;

// A question that a duel can answer by itself, from autoyld.dat.
struct AutoYieldNode {
    std::string Name; // ends in a line break, which keeps a distance to the next
    int Bit;          // of AutoYields, from 1
    bool InitialState;
};

extern std::vector<AutoYieldNode> AutoYieldList;
