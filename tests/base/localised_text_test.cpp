#include "base/localised_text.h"
#include "base/text_format.h"
#include "temp_folder.h"

#include <gtest/gtest.h>

namespace {

constexpr char translations[] = "English\nGerman\nOdd\n\n"
                                "; a comment\n"
                                "Ready\nReady\nFertig\nodd\n\n"
                                "* weeks\n* weeks\n%1 Wochen\n%1 %3\n\n"
                                "Deck * of *\nDeck * of *\nvon %2 Stapeln der %1.\n%0\n\n"
                                "%d of %s\n%d of %s\n%/2s: %/1d\n%s: %d\n\n"
                                "only English\nonly English\n";

struct LocalisedTextTest : testing::Test {
    const TempFolder folder;

    LocalisedTextTest() { folder.Write("template.cat", translations); }
    ~LocalisedTextTest() override { OpenLanguageFile("", ""); }

    void Load(const char* language) { OpenLanguageFile(folder.Path("template.cat"), language); }
};

TEST_F(LocalisedTextTest, ValuesStandWhereTheLanguageNeedsThem)
{
    const struct {
        const char *language, *english, *shown;
    } cases[] = {
        {"", "Deck [3] of [5]", "Deck 3 of 5"},
        {"", "Ready", "Ready"},
        {"Klingon", "Ready", "Ready"},
        {"German", "Ready", "Fertig"},
        {"German", "[3] weeks", "3 Wochen"},
        {"German", "Deck [3] of [5]", "von 5 Stapeln der 3."},
        {"German", "Deck [3] of 5", "Deck 3 of 5"},
        {"German", "only English", "only English"},
        {"backwards", "[3] weeks", "3 skeew"},
        {"backwards", "Deck [Elves] of [5]", "kceD Elves fo 5"},
        {"backwards", "unknown [5]", "unknown 5"},
    };
    for (const auto& [language, english, shown] : cases) {
        Load(language);
        EXPECT_EQ(GetString(english), shown) << language;
    }
    Load("German");
    const std::string long_name(10'000, 'x');
    EXPECT_EQ(GetString("[" + long_name + "] weeks"), long_name + " Wochen");
}

TEST_F(LocalisedTextTest, AFormatIsOnlyTranslatedWhenItsConversionsFit)
{
    Load("German");
    EXPECT_EQ(SPrintF(GetFormat("%d of %s"), 3, "Elves"), "Elves: 3");
    EXPECT_EQ(SPrintF(GetFormat("[%d] weeks"), 3), "3 Wochen");
    Load("Odd");
    EXPECT_EQ(SPrintF(GetFormat("%d of %s"), 3, "Elves"), "3 of Elves");
}

TEST_F(LocalisedTextTest, ATranslationThatAsksForOtherValuesIsFatal)
{
    Load("Odd");
    EXPECT_EXIT(
        GetString("[3] weeks"), testing::ExitedWithCode(1),
        "Delimiter out of range in %1 %3 -> \\(%3\\)");
    EXPECT_EXIT(
        GetString("Deck [3] of [5]"), testing::ExitedWithCode(1),
        "Invalid delimiter in %0 -> \\(%0\\)");
}

} // namespace
