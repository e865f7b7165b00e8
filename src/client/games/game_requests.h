#pragma once

#include "base/bytes.h"
#include "client/games/deck_numbers.h"

#include <functional>
#include <optional>
#include <string>

// What the player asks of the login server about a game that has not begun. Nothing here waits for
// the answer. Main thread only.
//
// Where a deck is needed and its file's name is empty, the file requester asks for it, and the
// request goes out when the player has chosen.

// For all that has the top bit but this very number.
constexpr bool IsTournamentID(uint32_t id)
{
    return id > 0x80000000;
}

struct GameOptions {
    uint32_t Type = 0, PlayFormat = 0, MatchFormat = 0; // session/game_types.h
    bool NoWatchers = false, BuddyListOnly = false;
    uint32_t ChallengedUser = 0; // 0 for a game that is open to all
    std::string Comment;
};

struct PendingJoin {
    uint32_t GameID = 0, Type = 0;
    uint8_t Flag = 0; // JoinAnswersQuestion, or what the server has said to send back
};
constexpr uint8_t JoinAnswersQuestion = 1;

// Gets the file that is named or, if none is, the one that the player now chooses: an empty name
// when he cancels.
void WithDeckFile(const std::string& file, const std::function<void(const std::string& file)>& use);

// Nothing for an empty name, or when the player has been told that the file cannot be read.
std::optional<ValdrinDeck> ObtainDeck(const std::string& file);

// Hears whether the request has gone out. When not, the player has cancelled, or has been told why
// his deck won't do.
using RequestDone = std::function<void(bool sent)>;

void RequestNewGame(
    const GameOptions& options, const std::string& deck_file, const RequestDone& done);

// With OfferRetry the box about cards that he doesn't own leads to a deck that he does.
enum class UnownedCards { OfferRetry, OnlyWarn };
void JoinGame(
    const PendingJoin& join, const std::string& deck_file, const RequestDone& done,
    UnownedCards unowned = UnownedCards::OfferRetry);

// Leaves a table, or refuses to come to it.
void SendCancelGame(uint32_t game_id, const std::string& excuse = "");

// The packets, with the player's present preferences.
ByteWriter CancelGamePacket(uint32_t game_id, std::string_view reason = ""); // in both directions
ByteWriter CreateGamePacket(const GameOptions& options, const DeckNumbers& deck);
ByteWriter JoinGamePacket(const PendingJoin& join, const DeckNumbers& deck);

// What all requests with a deck have, each at a place of its own.
void WriteCountsAndPreferences(
    ByteWriter& packet, const DeckNumbers& deck, size_t background_size = 16);
void WriteDeckNumbers(ByteWriter& packet, const DeckNumbers& deck);
