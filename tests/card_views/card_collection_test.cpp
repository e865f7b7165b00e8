#include "card_views/card_collection.h"
#include "card_views/card_lists.h"
#include "cards/card_database.h"
#include "client/player.h"
#include "hex.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::Pair;

namespace {

constexpr int warden = 1001, warden_reprint = 101001, island = 1026, unknown = 77777;

CardCollection CollectionOf(const std::vector<CardCopy>& copies)
{
    CardCollection collection;
    collection.AddNewCardsToCollection(copies);
    return collection;
}

std::vector<uint32_t> Serials(const CardCollection& collection)
{
    std::vector<uint32_t> serials;
    for (const CardCopy& copy : collection.Copies())
        serials.push_back(copy.Serial);
    return serials;
}

TEST(CardCollectionTest, HasTheKnownDigestsAndSums)
{
    const CollectionSums none = CalcLocalCollectionSums({});
    EXPECT_THAT(none.Digest, ElementsAreArray(FromHex("33cdeccccebe80329f1fdbee7f5874cb")));
    EXPECT_EQ(uint32_t(none.LowestSerial), 0x7FFFFFFFu);
    EXPECT_EQ(uint32_t(none.HighestSerial), 0x80000001u);

    // Only the mark for trade counts.
    CardCollection two =
        CollectionOf({{7, 1001, CopyInDeck | CopyReserved}, {5, 263147, CopyForTrade}});
    EXPECT_THAT(two.Digest(), ElementsAreArray(FromHex("19efc08b56e2a8d5802086b8167b4f2b")));

    two.AddNewCardsToCollection({{{0xFFFFFFFE, 1001}}});
    EXPECT_THAT(Serials(two), ElementsAre(5, 7, 0xFFFFFFFE));
    EXPECT_EQ(CalcLocalCollectionSums(two).LowestSerial, -2);
    EXPECT_EQ(CalcLocalCollectionSums(two).HighestSerial, 7);
}

TEST(CardCollectionTest, ASerialNamesOneCopy)
{
    CardCollection cards = CollectionOf({{9, 1, CopyForTrade}, {0, 2}, {3, 3}});
    cards.AddNewCardsToCollection({{{9, 4}, {6, 5}, {6, 6}}});
    EXPECT_THAT(cards.Copies(), ElementsAre(CardCopy{3, 3}, CardCopy{6, 6}, CardCopy{9, 4}));
    EXPECT_FALSE(cards.RemoveCardFromCollection(5));
    EXPECT_TRUE(cards.RemoveCardFromCollection(6));
    EXPECT_THAT(Serials(cards), ElementsAre(3, 9));
}

TEST(CardCollectionTest, TakesOnlyWholeFiles)
{
    const CardCollection cards = CollectionOf({{5, unknown, CopyForTrade}, {7, warden}});
    const Bytes file = cards.Encoded();
    EXPECT_EQ(*DecodeCopies(file), cards.Copies());
    for (size_t size = 0; size < file.size(); ++size)
        EXPECT_FALSE(DecodeCopies(ByteView(file).first(size))) << size;

    const struct {
        size_t At;
        uint32_t Number;
    } damages[] = {{0, 2}, {4, 1}, {4, 0x40000002}, {8, 0}, {20, 5}, {20, 4}, {32, 0}};
    for (const auto [at, number] : damages)
        EXPECT_FALSE(DecodeCopies(ByteWriter().Raw(file).At(at).U32(number).Written())) << at;

    ByteWriter paper = ByteWriter().U32(1).U32(2).U32(island).U32(30).U32(warden).U32(2);
    EXPECT_THAT(
        *DecodePaperCounts(paper.Written()), ElementsAre(Pair(warden, 2), Pair(island, 30)));
    EXPECT_FALSE(DecodePaperCounts(paper.U32(0).Written()));
}

TEST(CardCollectionTest, TiesDecksToTheLowestSerialsThatFit)
{
    Player player;
    CardCollection cards =
        CollectionOf({{1, unknown}, {2, warden_reprint}, {3, warden}, {4, warden}, {5, island}});
    ValdrinCardList deck;
    for (const int card_id : {warden, warden, warden, warden, unknown + 1})
        deck.Entries.emplace_back(card_id);
    cards.TieToCopies(deck, CopyInDeck);

    std::vector<std::pair<int, uint32_t>> tied;
    for (const ValdrinCardEntry& entry : deck.Entries)
        tied.push_back({entry.CardID, entry.SerialID});
    EXPECT_THAT(
        tied, ElementsAre(
                  Pair(warden, 3), Pair(warden, 4), Pair(warden, 2), Pair(warden, 0),
                  Pair(unknown + 1, 0)));

    // The two flags know nothing of each other.
    ValdrinCardList other_deck;
    ValdrinCardEntry& entry = other_deck.Entries.emplace_back(warden);
    cards.TieToCopies(other_deck, CopyReserved);
    EXPECT_EQ(entry.SerialID, 3u);
    cards.ClearMyCollectionFlags();
    EXPECT_EQ(cards.Find(3)->Flags, CopyInDeck);
    cards.ClearMySerialNumberFlag(entry);
    EXPECT_EQ(entry.SerialID, 0u);
    EXPECT_EQ(cards.Find(3)->Flags, 0);
}

} // namespace
