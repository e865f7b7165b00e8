#pragma once

#include "base/md5.h"
#include "base/result.h"

#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class ValdrinCardList;
struct ValdrinCardEntry;

// The cards that somebody owns, as plain data. The server knows the truth; this is a copy of it.
// Main thread only.

// Bits of CardCopy::Flags. Only CopyForTrade is saved.
enum CopyFlag : uint8_t {
    CopyInDeck = 1,   // it lies in the deck editor's deck
    CopyReserved = 2, // for a game
    CopyForTrade = 4,
};

struct CardCopy {
    uint32_t Serial = 0; // names this one copy
    int CardID = 0;      // which the database may lack
    uint8_t Flags = 0;

    bool IsForTrade() const { return Flags & CopyForTrade; }
    bool operator==(const CardCopy&) const = default;
};

class CardCollection {
public:
    std::string UserName;
    uint32_t UserID = 0;
    std::map<int, uint32_t> PaperCounts; // by card id: what the owner has on paper

    const std::vector<CardCopy>& Copies() const { return copies_; } // by ascending serial
    const CardCopy* Find(uint32_t serial) const;                    // or null

    // A copy with serial 0 is passed over, and one whose serial is there replaces that copy.
    void AddNewCardsToCollection(std::span<const CardCopy> copies);
    bool RemoveCardFromCollection(uint32_t serial); // false when there is none
    void ClearCollection();                         // the owner stays

    bool SetFlag(uint32_t serial, CopyFlag flag, bool on); // true when that has changed a copy
    void ClearFlag(CopyFlag flag);                         // of all copies

    // What a deck may use, in a game and in the deck editor: each entry with serial 0 gets that of
    // a copy of its card, or else, where any printing will do, of one with the same name. It takes
    // the lowest serial whose copy lacks the flag, and gives it the flag.
    void TieToCopies(ValdrinCardList& list, CopyFlag flag, bool any_printing = true);

    // The entry's copy no longer lies in the deck, and the entry has none.
    void ClearMySerialNumberFlag(ValdrinCardEntry& entry);
    void ClearMyCollectionFlags() { ClearFlag(CopyReserved); }

    // The copies as they stand in a file, and the digest of that.
    Bytes Encoded() const;
    MD5Digest Digest() const { return MD5().Update(Encoded()).Final(); }

private:
    void FindMeASerialNumber(ValdrinCardEntry& entry, CopyFlag flag);
    void SubOwnedCardsWithSameName(ValdrinCardList& list, CopyFlag flag);

    std::vector<CardCopy> copies_;
};

// The player's own, or before he has signed in that of the last player. It outlives the windows.
// Its copies and marks change through client/collection/my_collection.h.
extern CardCollection MyCollection;

// The content of a collection's file and of phys.dat.
Result<std::vector<CardCopy>> DecodeCopies(ByteView file);
Result<std::map<int, uint32_t>> DecodePaperCounts(ByteView file);

// What the server is told of a collection, to see whether it is the true one.
struct CollectionSums {
    int32_t LowestSerial = 0x7FFFFFFF, HighestSerial = -0x7FFFFFFF; // compared as signed numbers
    MD5Digest Digest{};
};
CollectionSums CalcLocalCollectionSums(const CardCollection& collection);
