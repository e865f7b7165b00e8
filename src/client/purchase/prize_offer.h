#pragma once

#include "base/bytes.h"

#include <vector>

// What the player's prize points can buy and what he has chosen of it, as plain data. Main thread
// only.

struct Prize {
    int CardID = 0;
    uint32_t Price = 0; // of a lot, in points
    int LotSize = 1;    // cards
    int Lots = 0;       // that are chosen

    bool operator==(const Prize&) const = default;
};

struct PrizeOffer {
    uint32_t Points = 0;
    std::vector<Prize> Prizes; // the lots that are chosen never cost more than the points

    uint32_t PointsSpent() const;
    uint32_t PointsLeft() const { return Points - PointsSpent(); }

    // Takes what is chosen: its points go, and nothing is chosen. The result tells the server.
    [[nodiscard]] std::vector<ByteWriter> Redeem();
};

// Of a PacketPrizeOffer, without the prizes that the points cannot buy and those that are unknown.
PrizeOffer ReadPrizeOffer(ByteReader packet);
