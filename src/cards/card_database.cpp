#include "cards/card_database.h"

#include "base/files.h"
#include "base/log.h"
#include "cards/packed_attributes.h"
#include "cards/string_constants.h"

#include <algorithm>
#include <iterator>
#include <utility>

CardRecords CardData;
CardRecords LocalizedCardData;

namespace {

constexpr size_t longest_record = 65'536;

int CardID(const std::unique_ptr<const AttrList>& record)
{
    return GetAttrValue(ATTR_CARD_ID, 0, *record);
}

int FindIndex(const CardRecords& records, int card_id)
{
    const auto found = std::ranges::lower_bound(records, card_id, {}, CardID);
    return found != records.end() && CardID(*found) == card_id ? int(found - records.begin()) : -1;
}

// Translated names have letters with accents, too.
unsigned SmallLetter(unsigned char letter)
{
    const bool accented_capital = letter >= 0xC0 && letter <= 0xDE && letter != 0xD7;
    return (letter >= 'A' && letter <= 'Z') || accented_capital ? letter + ('a' - 'A') : letter;
}

// A count, then each record behind its length.
Result<CardRecords> ReadRecords(const std::string& name, ByteReader file, uint32_t length_mask = 0)
{
    const Error damaged{"damaged " + name};
    const uint32_t count = file.U32();
    const bool is_blank = count == 0 && file.Left() > 0;
    if (!file.Ok() || is_blank || uint32_t(file.Count(count, 8)) != count)
        return damaged;
    CardRecords records;
    records.reserve(count);
    for (uint32_t i = 0; i < count; ++i) {
        const uint32_t length = file.U32() ^ length_mask;
        ByteReader packed = file.Part(length);
        if (!file.Ok() || length > longest_record)
            return damaged;
        auto record = UnpackAttrList(packed, name);
        if (!record)
            return Error{record.Reason()};
        records.push_back(std::make_unique<const AttrList>(std::move(*record)));
    }
    std::ranges::stable_sort(records, {}, CardID);
    return records;
}

// Cards give many texts by their numbers in the table of string constants.
Result<CardRecords> ReadWithStringConstants(const std::string& name, decltype(ReadCards)* read)
{
    const auto read_both = [&](ByteView constants, ByteView cards) -> Result<CardRecords> {
        if (auto done = ReadStringConstants(constants); !done)
            return Error{done.Reason()};
        return read(name, cards);
    };
    return ReadEitherCopy(read_both, "strconst.dat", name);
}

} // namespace

CardRecords LoadCardData()
{
    return std::exchange(CardData, OrFail(ReadWithStringConstants("cards.dat", ReadCards)));
}

void AddExtraCardData()
{
    CardRecords cards = OrFail(ReadWithStringConstants("newcards.dat", ReadExtraCards));
    std::ranges::move(cards, std::back_inserter(CardData));
    std::ranges::stable_sort(CardData, {}, CardID);
}

void LoadLocalizationInformation()
{
    const auto file = ReadFile("language.txt");
    const std::string language = file ? ByteReader(*file).Text(31) : "";
    if (language.empty())
        return;
    if (BaseName(language) != language || !IsSafeRelativePath(language)) {
        Log("language.txt names no language: %s", language.c_str());
        return;
    }
    const std::string path = "local\\" + language + "\\cards.dat";
    if (!ReadFile(path)) {
        Log("Could not find file at %s", path.c_str());
        return;
    }
    Log("Success! found language file");
    auto cards = ReadWithStringConstants(path, ReadCards);
    if (cards)
        LocalizedCardData = std::move(*cards);
    else
        Log("the cards stay untranslated: %s", cards.Reason().c_str());
}

int BaseCardNumber(int card_id)
{
    const int number = card_id & (FOIL_CARD - 1);
    return number < 100'000 ? number : number - 100'000;
}

int FindAttributeFromCardID(int card_id)
{
    return FindIndex(CardData, card_id);
}

int FindLocalizedDBIndexByCardID(int card_id)
{
    return FindIndex(LocalizedCardData, BaseCardNumber(card_id));
}

const AttrList& FindCardByTextureNumber(int card_id)
{
    const int index = FindAttributeFromCardID(card_id);
    return index < 0 ? NoAttributes : *CardData[index];
}

const AttrList& FindLocalizedCard(int card_id)
{
    const int index = FindLocalizedDBIndexByCardID(card_id);
    return index < 0 ? NoAttributes : *LocalizedCardData[index];
}

std::string CardnameFromId(int card_id)
{
    const AttrList& card = FindCardByTextureNumber(card_id);
    return std::string(card.empty() ? "Token" : GetAttrValueString(ATTR_CARD_NAME, card));
}

int FindCardByName(std::string_view name)
{
    const auto has_the_name = [&](const AttrList& record) {
        const std::string_view its_name = GetAttrValueString(ATTR_CARD_NAME, record);
        return !name.empty() && std::ranges::equal(its_name, name, {}, SmallLetter, SmallLetter);
    };
    for (const auto& card : CardData)
        if (has_the_name(*card) || has_the_name(FindLocalizedCard(CardID(card))))
            return CardID(card);
    return 0;
}

Result<CardRecords> ReadCards(const std::string& name, ByteView file)
{
    return ReadRecords(name, ByteReader(file));
}

Result<CardRecords> ReadExtraCards(const std::string& name, ByteView file)
{
    ByteReader reader(file);
    reader.Skip(4); // unused
    return ReadRecords(name, reader, 0x2C9E47B3);
}
