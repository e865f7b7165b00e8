#include "client/collection/collection_files.h"
#include "client/collection/collection_packets.h"
#include "client/collection/partner_collection.h"
#include "client/player.h"
#include "hex.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::Field;
using testing::IsEmpty;

namespace {

constexpr int warden = 1001, island = 1026;

TEST(CollectionDataTest, ManyMarksNeedSeveralPackets)
{
    TradeMarks marks = {.UserID = 9};
    for (uint32_t serial = 1; serial <= 256; ++serial)
        marks.Copies.push_back({serial, warden, uint8_t(serial % 2 ? 0 : CopyForTrade)});
    const std::vector<ByteWriter> packets = TradeMarksPackets(marks);
    ASSERT_EQ(packets.size(), 2u);
    EXPECT_EQ(packets[0].Written().size(), 20u + 12 * 255);
    EXPECT_EQ(
        packets[1].Written(), FromHex("000000000000000000008700"
                                      "0100000009000000"
                                      "00010000e903000001000000"));
}

TEST(CollectionDataTest, APartnersFileWaitsForHisNameAndYieldsToPackets)
{
    Player player;
    CardCollection offered;
    offered.AddNewCardsToCollection({{{1, warden}, {2, warden}, {3, island}}});
    WriteCollection(TradeCollectionFile("ann"), offered);
    PartnerCollection partner(7);
    partner.UseLocalTradeCollection();
    EXPECT_THAT(partner.Cards().Copies(), IsEmpty());
    partner.Remove(2);
    partner.Add({{{3, island}, {4, island}}});
    partner.SetUserName("ann");
    const auto has_serial = [](uint32_t serial) { return Field(&CardCopy::Serial, serial); };
    EXPECT_THAT(partner.Cards().Copies(), ElementsAre(has_serial(1), has_serial(3), has_serial(4)));

    partner.ClearLocalTradeCollection();
    partner.SetUserName("ann");
    partner.Save();
    EXPECT_THAT(
        ReadCollection("trades/ann.dat"),
        ElementsAre(CardCopy{3, island, CopyForTrade}, CardCopy{4, island, CopyForTrade}));
}

} // namespace
