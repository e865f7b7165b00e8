#include "card_views/card_filter.h"
#include "cards/card_database.h"
#include "client/player.h"
#include "preferences/preferences.h"

#include <gtest/gtest.h>

namespace {

constexpr int warden = 1001, island = 1026, split_card = 2016, pier = 3015, booster = 9001;

TEST(CardFilterTest, PassesWhatThePlayerAsksFor)
{
    Player player;
    const struct {
        CardFilter Filter;
        int CardID;
        bool Passes;
    } cases[] = {
        {{}, booster, true},
        {{.Search = "qUEUE w"}, warden, true},
        {{.Search = "human clerk"}, warden, true},
        {{.Search = "{T}: tap"}, warden, true},
        {{.Search = "1 (when"}, warden, true}, // across a code for italics
        {{.Search = "wen ostrander"}, island, false},
        {{.Search = "gain 3 life"}, split_card, true},
        {{.Colours = COLOR_WHITE | COLOR_RED}, warden, true},
        {{.Colours = COLOR_RED | CardFilter::Colourless}, warden, false},
        {{.Colours = CardFilter::Colourless}, island, true},
        {{.Colours = COLOR_BLUE}, split_card, true},
        {{.Colours = CardFilter::Colourless}, split_card, false},
        {{.Type = CardFilter::Creature}, warden, true},
        {{.Type = CardFilter::Creature}, island, false},
        {{.Type = CardFilter::Land}, island, true},
        {{.Type = CardFilter::Artifact}, pier, true},
        {{.Type = CardFilter::Instant}, split_card, true},
        {{.Type = CardFilter::Enchantment}, split_card, false},
        {{.Type = CardFilter::DigitalObject}, booster, true},
        {{.Rarity = RARITY_COMMON}, warden, true},
        {{.Rarity = RARITY_COMMON}, pier, false},
        {{.SetLine = "Block.mm.gt.3"}, warden, true},
        {{.SetLine = "GT Masters.GTM.3"}, warden, false},
        {{.SetLine = "GT.MM.3"}, warden, false},
        {{.Search = "queue", .Colours = COLOR_WHITE, .Rarity = RARITY_RARE}, warden, false},
    };
    for (const auto& one : cases)
        EXPECT_EQ(one.Filter.Passes(FindCardByTextureNumber(one.CardID)), one.Passes)
            << &one - cases;
    EXPECT_FALSE(CardFilter{.SetLine = "Odd..3"}.Passes(MKALIST({{ATTR_CARD_ID, 5}})));

    // The wording and the language are those that he reads.
    const auto finds = [](const char* words, int card_id) {
        return CardFilter{.Search = words}.Passes(FindCardByTextureNumber(card_id));
    };
    for (const int today : {0, 1}) {
        GlobalPrefs.ShowOracleText = today;
        EXPECT_EQ(finds("is a draw", pier), today);
        EXPECT_EQ(finds("summon", warden), !today);
    }
    AttrList german = MKALIST({{ATTR_CARD_ID, island}});
    SetAttrValue(
        ATTR_CARD_NAME,
        "\xD6"
        "de Insel",
        german);
    LocalizedCardData.push_back(std::make_unique<const AttrList>(std::move(german)));
    EXPECT_TRUE(finds(
        "\xF6"
        "de",
        island));
}

} // namespace
