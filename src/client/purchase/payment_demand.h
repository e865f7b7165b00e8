#pragma once

#include "base/bytes.h"

#include <array>
#include <string>
#include <vector>

class CardCollection;

// What the server asks as the entry of an event, as plain data: objects of the player's collection,
// or else other ones. Main thread only.

struct DemandedObject {
    int CardID = 0;
    uint32_t Serial = 0; // of the copy that pays for it; 0 while it is missing

    bool operator==(const DemandedObject&) const = default;
};

// One way to pay.
using PaymentSide = std::vector<DemandedObject>;
constexpr size_t MostObjectsOnSide = 32; // that an answer can name

struct PaymentDemand {
    uint32_t RequestId = 0; // these two go back with the answer
    uint8_t RequestByte = 0;
    std::string Description;

    std::array<PaymentSide, 2> Sides; // the second one is the alternate; either may be empty
    bool IsTooLarge = false;          // a side has more objects than are listed here
};

// Of a PacketPaymentRequest that is whole up to its description.
PaymentDemand ReadPaymentDemand(ByteReader packet);

// Gives each object the lowest serial that pays for it and for no other object of its side.
void CheckPayment(PaymentDemand& demand, const CardCollection& collection);

// Any printing of a card pays for it. An object without a name token only pays for its like, and
// nothing for a card that the database lacks.
bool PaysFor(int card_id, int demanded_id);

std::vector<int> MissingObjects(const PaymentSide& side); // their card ids

// The answer that pays with a side. With an empty one, or one that misses something, it declines.
ByteWriter PaymentPacket(const PaymentDemand& demand, const PaymentSide& side = {});
