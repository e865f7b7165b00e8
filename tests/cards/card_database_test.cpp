#include "base/files.h"
#include "cards/card_database.h"
#include "cards/card_terms.h"
#include "cards/play_formats.h"
#include "cards/string_constants.h"
#include "damaged.h"
#include "practice/world/cards/card_packer.h"
#include "temp_folder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;

namespace {

std::string ToText(const Bytes& bytes)
{
    return {bytes.begin(), bytes.end()};
}

AttrList Card(int id, const std::string& name)
{
    AttrList card = MKALIST({{ATTR_CARD_ID, id}});
    SetAttrValue(ATTR_CARD_NAME, name, card);
    return card;
}

std::vector<AttrList> Cards(std::initializer_list<std::pair<int, const char*>> ids_and_names)
{
    std::vector<AttrList> cards;
    for (const auto& [id, name] : ids_and_names)
        cards.push_back(Card(id, name));
    return cards;
}

// A player's folder with the card files.
struct CardDatabaseTest : testing::Test {
    const TempFolder folder;

    CardDatabaseTest()
    {
        unsetenv("FAKECD");
        std::filesystem::current_path(folder.Path());
        std::vector<AttrList> cards = Cards({{30, "Goat"}, {10, "Gull"}, {10 | FOIL_CARD, "Gull"}});
        std::vector<AttrList> extra = Cards({{20, "Kraken"}});
        std::vector<AttrList> german = Cards({{30, "Ziege"}, {10, "M\xF6we"}});
        ShareTexts(cards);
        ShareTexts(german);
        ShareTexts(extra);
        folder.Write("strconst.dat", ToText(PackStringConstants()));
        folder.Write("cards.dat", ToText(PackCards(cards)));
        folder.Write("newcards.dat", ToText(PackExtraCards(extra)));
        folder.Write("local/German/cards.dat", ToText(PackCards(german)));
        ConstantStringTable.Kill();
        LocalizedCardData.clear();
    }
    ~CardDatabaseTest() override { std::filesystem::current_path("/"); }

    static std::vector<int> IDs()
    {
        std::vector<int> ids;
        for (const auto& card : CardData)
            ids.push_back(GetAttrValue(ATTR_CARD_ID, 0, *card));
        return ids;
    }
};

TEST_F(CardDatabaseTest, CardsAreFoundByTheirIDs)
{
    EXPECT_TRUE(LoadCardData().empty());
    EXPECT_THAT(IDs(), ElementsAre(10, 30, 10 | FOIL_CARD));
    const AttrList& goat = FindCardByTextureNumber(30);
    EXPECT_EQ(GetAttrValueString(ATTR_CARD_NAME, goat), "Goat");
    EXPECT_EQ(FindAttributeFromCardID(10 | FOIL_CARD), 2);
    for (const int missing : {-1, 0, 20, 0x7FFFFFFF})
        EXPECT_EQ(FindAttributeFromCardID(missing), -1);
    EXPECT_TRUE(FindCardByTextureNumber(20).empty());

    AddExtraCardData();
    EXPECT_THAT(IDs(), ElementsAre(10, 20, 30, 10 | FOIL_CARD));
    EXPECT_EQ(GetAttrValueString(ATTR_CARD_NAME, FindCardByTextureNumber(20)), "Kraken");
    EXPECT_EQ(&FindCardByTextureNumber(30), &goat) << "a record has moved";

    const CardRecords old = LoadCardData();
    EXPECT_THAT(IDs(), ElementsAre(10, 30, 10 | FOIL_CARD));
    EXPECT_EQ(GetAttrValueString(ATTR_CARD_NAME, goat), "Goat");
}

TEST_F(CardDatabaseTest, PrintingsShareATranslation)
{
    folder.Write("language.txt", "German");
    LoadLocalizationInformation();
    for (const int id : {10, 100'010, 10 | FOIL_CARD, 100'010 | FOIL_CARD})
        EXPECT_EQ(FindLocalizedDBIndexByCardID(id), 0) << id;
    EXPECT_EQ(FindLocalizedDBIndexByCardID(30), 1);
    EXPECT_EQ(FindLocalizedDBIndexByCardID(20), -1);
}

TEST_F(CardDatabaseTest, NamesAndIDsLeadToEachOther)
{
    folder.Write("language.txt", "German");
    LoadLocalizationInformation();
    (void)LoadCardData();
    const std::pair<const char*, int> names[] = {{"gULL", 10},    {"ziege", 30}, {"M\xF6we", 10},
                                                 {"M\xD6WE", 10}, {"Gul", 0},    {"", 0}};
    for (const auto& [name, id] : names)
        EXPECT_EQ(FindCardByName(name), id) << name;
    EXPECT_EQ(CardnameFromId(30), "Goat");
    EXPECT_EQ(CardnameFromId(20), "Token");
}

TEST_F(CardDatabaseTest, OtherLanguagesHaveNoTranslation)
{
    for (const char* language :
         {"", "Latin", ".", "..", "..\\German", "x/../German", "C:German",
          "a name of more than thirty-one characters"}) {
        folder.Write("language.txt", language);
        LoadLocalizationInformation();
        EXPECT_EQ(FindLocalizedDBIndexByCardID(10), -1) << language;
    }
}

// Texts are numbered by buckets, in each in the order of the file: the sums of "b" and "ac" are 98
// and 196, and "ca" shares its bucket with "ac".
TEST_F(CardDatabaseTest, StringConstantsAreNumberedByBuckets)
{
    const Bytes file = {
        4, 0, 0, 0,                   //
        3, 0, 0, 0, 0x9C, 0x8A, 0,    // "ca"
        2, 0, 0, 0, 0xA4, 0,          // "b"
        1, 0, 0, 0, 0,                // ""
        3, 0, 0, 0, 0xEE, 0x7F, 0xFF, // "ac", whose end is damaged
    };
    ASSERT_TRUE(bool(ReadStringConstants(file)));
    std::vector<std::string> texts;
    for (int i = 0; i < ConstantStringTable.N(); ++i)
        texts.push_back(**ConstantStringTable.Find(i));
    EXPECT_THAT(texts, ElementsAre("", "b", "ca", "ac"));
}

template <class Read>
void ExpectReasons(const std::string& name, Read read)
{
    const Bytes good = ReadRequiredFile(name);
    ASSERT_TRUE(bool(read(good))) << name;
    ForEachDamaged(good, 3000, [&](const Bytes& damaged) {
        auto result = read(damaged);
        if (damaged.size() < good.size()) {
            EXPECT_EQ(result.Reason(), "damaged " + name);
        } else if (!result) {
            EXPECT_THAT(
                result.Reason(),
                testing::AnyOf(
                    "damaged " + name, testing::StartsWith("out of range string number ")));
        }
    });
}

TEST_F(CardDatabaseTest, DamagedFilesHaveAReason)
{
    folder.Write("ctypes.dat", ToText(PackCTypes({"Goat", "Clerk"})));
    ASSERT_TRUE(bool(ReadStringConstants(ReadRequiredFile("strconst.dat"))));
    ExpectReasons("cards.dat", [](ByteView file) { return ReadCards("cards.dat", file); });
    ExpectReasons(
        "newcards.dat", [](ByteView file) { return ReadExtraCards("newcards.dat", file); });
    ExpectReasons("ctypes.dat", ReadCTypes);
    ExpectReasons("strconst.dat", ReadStringConstants);
}

TEST_F(CardDatabaseTest, RecordsHaveAGreatestLength)
{
    for (const int size : {65'000, 66'000}) {
        std::vector<AttrList> cards = Cards({{1, ""}});
        for (int i = 0; i < 10; ++i)
            SetAttrValue(ATTR_SHORT_TEXT + i, std::string(size / 10, 'x'), cards[0]);
        EXPECT_EQ(bool(ReadCards("cards.dat", PackCards(cards))), size == 65'000);
    }
}

// The player has newer files, whose texts have other numbers than those of the data folder.
TEST_F(CardDatabaseTest, TheDataFolderServesWhereThePlayersFilesAreBad)
{
    const std::string constants = "strconst.dat", cards = "cards.dat", extra = "newcards.dat",
                      german = "local/German/cards.dat", types = "ctypes.dat",
                      formats = "legality.cfg";
    folder.Write("language.txt", "German");
    folder.Write(types, ToText(PackCTypes({"Goat"})));
    folder.Write(formats, "{\nNAME=\"Open\"\n}\n");
    for (const std::string& name : {constants, cards, extra, german, types, formats})
        folder.Write("default/" + name, folder.Read(name));

    std::vector<AttrList> newer = Cards({{30, "Ram"}}), newer_extra = Cards({{20, "Squid"}}),
                          newer_german = Cards({{30, "Widder"}});
    for (std::vector<AttrList>* records : {&newer, &newer_extra, &newer_german})
        ShareTexts(*records);
    const std::pair<std::string, Bytes> own[] = {
        {constants, PackStringConstants()},   {cards, PackCards(newer)},
        {extra, PackExtraCards(newer_extra)}, {german, PackCards(newer_german)},
        {types, PackCTypes({"Ram"})},
    };
    const std::string damage[] = {"", std::string(2000, '\0'), "{\n" + std::string(50, '(')};
    for (const std::string& bad : {constants, cards, extra, german, types, formats}) {
        for (const std::string& content : damage) {
            for (const auto& [name, good] : own)
                folder.Write(name, ToText(good));
            folder.Write(bad, content);
            LoadLocalizationInformation();
            (void)LoadCardData();
            const auto is_old = [&](const std::string& name) {
                return bad == constants || bad == name;
            };
            EXPECT_EQ(CardnameFromId(30), is_old(cards) ? "Goat" : "Ram") << bad;
            EXPECT_EQ(FindCardByName(is_old(german) ? "Ziege" : "Widder"), 30) << bad;
            AddExtraCardData();
            EXPECT_EQ(CardnameFromId(20), is_old(extra) ? "Kraken" : "Squid") << bad;
            EXPECT_EQ(ConstantStringTable.N(), bad == constants ? 5 : 3) << bad;
            LoadCTypes();
            EXPECT_EQ(CreatureTypesArray.at(0).Name, bad == types ? "Goat" : "Ram");
            LoadPlayFormats();
            EXPECT_EQ(FormatNameFromType(0), "Open") << bad;
        }
    }
}

TEST_F(CardDatabaseTest, TheProgramRunsWithoutPlayFormats)
{
    for (const char* own : {"", "{\nTOKENLIST=("}) {
        folder.Write("legality.cfg", own);
        folder.Write("default/legality.cfg", "");
        LoadPlayFormats();
        EXPECT_EQ(FormatNameFromType(0), "Unknown") << own;
    }
}

TEST_F(CardDatabaseTest, ADamagedFileEndsTheProgram)
{
    folder.Write("cards.dat", "abc");
    EXPECT_EXIT((void)LoadCardData(), testing::ExitedWithCode(1), "damaged cards.dat");
}

} // namespace
