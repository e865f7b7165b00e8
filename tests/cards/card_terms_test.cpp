#include "cards/card_terms.h"
#include "practice/world/cards/card_packer.h"
#include "temp_folder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;
using testing::FieldsAre;

namespace {

struct CardTermsTest : testing::Test {
    const TempFolder folder;

    CardTermsTest()
    {
        unsetenv("FAKECD");
        std::filesystem::current_path(folder.Path());
    }
    ~CardTermsTest() override { std::filesystem::current_path("/"); }
};

TEST_F(CardTermsTest, Sets)
{
    const std::string name(70, 'n');
    folder.Write(
        "cardsets.txt",
        "Gilded Tide.GT.12\r\nAll.3\nno set\nSt. Osric.OS.4\n" + name + ".ABCDEFGHIJKL.0");
    LoadCardSetInfo();
    EXPECT_THAT(
        CSetInfo, ElementsAre(
                      FieldsAre("Gilded Tide.GT.12", 12), FieldsAre("All.3", 3),
                      FieldsAre("St. Osric.OS.4", 4), FieldsAre(name + ".ABCDEFGHIJKL.0", 0)));
    EXPECT_THAT(
        SetNameArray,
        ElementsAre(FieldsAre("GT", "Gilded Tide"), FieldsAre("ABCDEFGHI", name.substr(0, 63))));
}

TEST_F(CardTermsTest, TheSetListTellsTheBorders)
{
    folder.Write("cardsets.txt", "Gilded Tide.GT.0\nMoss.MM.0");
    LoadCardSetInfo();
    EXPECT_FALSE(HasWhiteBorder("GT")) << "there is no list";
    EXPECT_EQ(ConvertSetInitialsToFullName("MM"), "Moss");
    EXPECT_EQ(ConvertSetInitialsToFullName("mm"), "mm");

    folder.Write("setlist.txt", "GT 0\r\nMM 1\nbare\n\nXY  0");
    LoadCardSetInfo();
    EXPECT_THAT(
        CardSetNameList, ElementsAre(
                             FieldsAre(0, "Gilded Tide", "GT"), FieldsAre(1, "Moss", "MM"),
                             FieldsAre(0, "XY", "XY")));
    EXPECT_TRUE(HasWhiteBorder("gt"));
    EXPECT_FALSE(HasWhiteBorder("MM"));
    EXPECT_FALSE(HasWhiteBorder(""));
}

TEST_F(CardTermsTest, CreatureTypes)
{
    const Bytes file = PackCTypes({"Goat", "Clerk", "Wall"});
    folder.Write("ctypes.dat", std::string(file.begin(), file.end()));
    LoadCTypes();
    AttrList card;
    EXPECT_EQ(GetCreatureTypeString(card), "");
    for (const int type : {2, 9, 0}) // 9 is unknown
        SetAttrValue(ATTR_CREATURE_TYPE + std::distance(card.begin(), card.end()), type, card);
    SetAttrValue(ATTR_CREATURE_TYPE + 4, 1, card); // behind a gap
    EXPECT_EQ(GetCreatureTypeString(card), "Wall Goat ");
}

// An empty name would be found everywhere in a card's text.
TEST_F(CardTermsTest, Abilities)
{
    const std::string text(600, 't');
    folder.Write(
        "defstrings.txt", "Flying$Over heads.$ never mind\n;Fear$No.$\n$Nothing.$\nHaste$Fast.\n"
                          "Trample$" +
                              text + "$");
    LoadAbilityDefs();
    EXPECT_THAT(
        AbilityDefArray,
        ElementsAre(FieldsAre("Flying", "Over heads."), FieldsAre("Trample", text)));
}

} // namespace
