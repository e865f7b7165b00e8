#pragma once

#include "base/bytes.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// The three numbers that describe a game, and their names: its game-type code (what is played, with
// which cards), its play format (how many play) and its match format. Main thread only.

// A game-type code is a type id, flags and, from bit 6 on, the ENUMERATION of a format in
// legality.cfg.
enum GameTypeBits {
    GameTypeLimited = 0x01, // the deck is built during the event
    GameTypeDrafted = 0x02,
    GameTypeBringsDeck = 0x04,
    GameTypeJoinsWithoutDeck = 0x10,
    GameTypeIDMask = 0x27,
};

enum GameTypeID {
    GameTypeConstructed = 4,
    GameTypeSealed = 1,
    GameTypeBoosterDraft = 3,
    GameTypeRochesterDraft = 0x23,
};

constexpr int GameTypeCode(int type_id, int enumeration)
{
    return type_id | enumeration << 6;
}

// A play format holds the least and the most players, and a level that a room must offer.
constexpr int PlayFormatTwoPlayers = 9;
constexpr int LeastPlayers(int play_format)
{
    return (play_format & 7) + 1;
}
constexpr int MostPlayers(int play_format)
{
    return (play_format >> 3 & 7) + 1;
}

enum MatchFormatID { MatchFormatAny, MatchFormatDuel, MatchFormatMatch };

struct StringPlusInt {
    std::string Name;
    int Value = 0;

    bool operator==(const StringPlusInt&) const = default;
};

extern const std::vector<StringPlusInt> GameTypes; // Constructed, Sealed and the two drafts
extern const std::vector<StringPlusInt> MatchFormats;
extern std::vector<StringPlusInt> PlayFormats;

// Fills PlayFormats from playfmts.txt, at the program's start.
void ReadTypesFromDisk();

// The lines "9 Two players" of such a file, up to the first that doesn't begin with a digit.
std::vector<StringPlusInt> ReadPlayFormatNames(ByteView file);

// The names are English. What has none is "Unknown".
std::string WhichGameType(int code);
std::string GameTypeDescription(int code); // the name of its format in legality.cfg
std::string WhichPlayFormat(int play_format);
std::optional<std::string> WhichMatchFormat(int match_format);

// Whether a room with this capability mask offers the play format.
bool PlayFormatSupported(uint8_t play_format, uint32_t capabilities);

// Whether the code has a format, and one that is open to this player.
bool AllowedGameType(int code);
