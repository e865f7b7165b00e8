#pragma once

#include "base/bytes.h"

#include <compare>
#include <optional>
#include <string>
#include <vector>

// The packets of deck building for a game, as plain values. A reader gives nothing for a packet
// whose counts don't fit its length or the limits, and logs that.

constexpr size_t MostDealtCards = 384, MostAddedLands = 128;

struct DealtCopy {
    uint32_t Serial; // 0 for a land that the player has added
    int CardID;
    auto operator<=>(const DealtCopy&) const = default;
};
using DealtCopies = std::vector<DealtCopy>;

// The cards that the server deals.
struct CardsForLimitedGamePacket {
    enum Flag : uint8_t { WithoutChat = 0x10 | 0x20 }; // either of them

    uint32_t GameID = 0;
    uint8_t Round = 1;
    int GameType = 0;      // the code
    uint32_t Deadline = 0; // in the server's time; 0 for none
    uint8_t Flags = 0;
    DealtCopies Deck, Sideboard;
};
std::optional<CardsForLimitedGamePacket> ReadLimitedCards(ByteView packet);

// The deck that the player submits. It is sent in ascending order.
ByteWriter SubmitDeckPacket(uint32_t game_id, DealtCopies deck);

// Who builds together.
struct TeamDeckEditorInformationPacket {
    static constexpr size_t NameSize = 30;

    uint32_t GameID = 0;
    uint32_t OwnSeat = 0;
    std::vector<std::string> Names; // by seat
};
std::optional<TeamDeckEditorInformationPacket> ReadTeamInformation(ByteView packet);

// A member's cards, without the lands that he has added.
struct TeamDeckEditorStatePacket {
    uint32_t GameID = 0, Seat = 0;
    DealtCopies Deck, Sideboard;
};
std::optional<TeamDeckEditorStatePacket> ReadTeamState(ByteView packet);
ByteWriter TeamStatePacket(const TeamDeckEditorStatePacket& state);

// And those lands.
struct TeamDeckEditorLandswapStatePacket {
    uint32_t GameID = 0, Seat = 0;
    std::vector<int> Lands; // card ids
};
std::optional<TeamDeckEditorLandswapStatePacket> ReadTeamLands(ByteView packet);
ByteWriter TeamLandsPacket(const TeamDeckEditorLandswapStatePacket& state);

// The copies in these packets.
DealtCopies ReadDealtCopies(ByteReader& packet, size_t count);
void WriteDealtCopies(ByteWriter& packet, const DealtCopies& copies);
