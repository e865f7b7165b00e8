#include "base/files.h"
#include "base/log.h"
#include "base/text_edit.h"
#include "cards/card_database.h"
#include "platform/code_page.h"
#include "practice/world/cards/card_packer.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <string>
#include <vector>

// Writes the client's card files from cards.txt, which explains itself, and legality.cfg:
//     write_cards FOLDER_TO_READ FOLDER_TO_WRITE

namespace {

// What the words of cards.txt stand for.
using Numbers = std::map<std::string, uint32_t>;

const Numbers texts = {
    {"cost", ATTR_MANA_COST},     {"text", ATTR_RULES_TEXT}, {"today", ATTR_ORACLE_TEXT},
    {"flavor", ATTR_FLAVOR_TEXT}, {"artist", ATTR_ARTIST},   {"printed", ATTR_PT_TEXT},
};
const Numbers german_texts = {
    {"german", ATTR_CARD_NAME},
    {"german-text", ATTR_RULES_TEXT},
    {"german-flavor", ATTR_FLAVOR_TEXT},
};
const Numbers marks = {
    {"half", ATTR_SPLIT_CARD},         {"token", ATTR_TOKEN},
    {"unlimited", ATTR_NO_NAME_TOKEN}, {"pack", ATTR_DIGITAL_OBJECT},
    {"booster", ATTR_BOOSTER_PACK},    {"tournament", ATTR_TOURNAMENT_PACK},
};
const Numbers abilities = {
    {"flying", ATTR_FLYING},   {"first strike", ATTR_FIRST_STRIKE},
    {"trample", ATTR_TRAMPLE}, {"haste", ATTR_HASTE},
    {"fear", ATTR_FEAR},
};
const Numbers rarities = {
    {"common", RARITY_COMMON},
    {"uncommon", RARITY_UNCOMMON},
    {"rare", RARITY_RARE},
};
const Numbers basic_lands = {
    {"Swamp", TOKEN_SWAMP},       {"Island", TOKEN_ISLAND}, {"Forest", TOKEN_FOREST},
    {"Mountain", TOKEN_MOUNTAIN}, {"Plains", TOKEN_PLAINS},
};
constexpr std::string_view color_letters = "BUGRW"; // in the order of the bits COLOR_*

[[noreturn]] void Complain(const std::string& problem)
{
    std::fprintf(stderr, "%s\n", problem.c_str());
    std::exit(1);
}

uint32_t Find(const std::string& word, const Numbers& numbers)
{
    const auto found = numbers.find(word);
    if (found == numbers.end())
        Complain("Nobody knows what \"" + word + "\" is.");
    return found->second;
}

std::vector<std::string> Split(std::string_view text, std::string_view delimiters = " ")
{
    std::vector<std::string> parts;
    for (std::string part; StrTok(text, delimiters, part);)
        parts.push_back(part);
    return parts;
}

std::string ReadText(const std::string& name)
{
    const Bytes content = ReadRequiredFile(name);
    return platform::FromUtf8({reinterpret_cast<const char*>(content.data()), content.size()});
}

// A card as cards.txt has it. Fields are taken out when they are understood.
struct Card {
    std::string Name;
    std::map<std::string, std::string> Fields; // with a newline between paragraphs

    std::string Take(const std::string& field)
    {
        auto node = Fields.extract(field);
        return node ? node.mapped() : "";
    }

    void TakeTexts(const Numbers& fields, AttrList& record)
    {
        for (const auto& [field, attribute] : fields)
            if (const std::string text = Take(field); !text.empty())
                SetAttrValue(attribute, text, record);
    }
};

class World {
public:
    explicit World(const std::string& text)
    {
        std::map<int, Card> cards;
        Card* card = nullptr;
        for (const std::string& line : Split(text, "\n")) {
            std::string_view rest = line;
            std::string word;
            if (line.starts_with(';') || !StrTok(rest, " ", word))
                continue;
            const std::string value(rest.substr(std::min<size_t>(1, rest.size())));
            if (word == "type" && !card) {
                spell_types_[value.substr(value.find(' ') + 1)] = std::atoi(value.c_str());
            } else if (!line.starts_with(' ')) {
                card = &cards[std::atoi(word.c_str())];
                card->Name = value;
            } else {
                const auto [field, is_new] = card->Fields.try_emplace(word, value);
                if (!is_new)
                    field->second += "\n" + value;
            }
        }
        for (auto& [id, each] : cards)
            Add(id, each);
    }

    // Puts ids in the place of names such as <Queue Warden>.
    std::string WithCardIDs(std::string text) const
    {
        size_t start, end;
        while ((start = text.find('<')) != text.npos &&
               (end = text.find('>', start)) != text.npos) {
            const std::string name = text.substr(start + 1, end - start - 1);
            text.replace(start, end - start + 1, std::to_string(Find(name, card_ids_)));
        }
        return text;
    }

    std::vector<AttrList> Cards, Supplement, German;
    std::vector<std::string> CreatureTypes; // by their numbers

private:
    void Add(int id, Card& card)
    {
        AttrList record;
        SetAttrValue(ATTR_CARD_NAME, card.Name, record);
        card_ids_.try_emplace(card.Name, id);
        for (const auto& [field, attribute] : marks)
            if (card.Fields.erase(field))
                SetAttrValue(attribute, 1, record);
        if (!FindAttr(ATTR_DIGITAL_OBJECT, record)) {
            const Numbers& tokens = basic_lands.contains(card.Name) ? basic_lands : card_ids_;
            SetAttrValue(ATTR_NAME_TOKEN, int(tokens.at(card.Name)), record);
        }
        if (!card.Fields.erase("retired") && !FindAttr(ATTR_TOKEN, record) &&
            !FindAttr(ATTR_SPLIT_CARD, record))
            SetAttrValue(ATTR_AVAILABLE, 1, record);
        if (FindAttr(ATTR_SPLIT_CARD, record)) // it has no border of its own, nor a red name
            SetAttrValue(ATTR_SHOWN_UNDER, 1, record);
        card.TakeTexts(texts, record);
        SetAbilities(record);
        SetColor(card, record);
        SetType(card, record);
        SetCreature(card, record);
        uint32_t short_id = ATTR_SHORT_TEXT;
        for (const std::string& text : Split(card.Take("short"), "\n"))
            SetAttrValue(short_id++, text, record);
        if (const std::vector<std::string> halves = Split(card.Take("halves")); !halves.empty()) {
            SetAttrValue(ATTR_SPLIT_LEFT, std::atoi(halves.at(0).c_str()), record);
            SetAttrValue(ATTR_SPLIT_RIGHT, std::atoi(halves.at(1).c_str()), record);
        }

        AttrList german;
        card.TakeTexts(german_texts, german);
        for (AttrList* const list : {&record, &german})
            if (const AttributeElement* flavor = FindAttr(ATTR_FLAVOR_TEXT, *list))
                SetAttrValue(ATTR_FLAVOR_TEXT, "@i" + *flavor->StrValue + "@i", *list);
        if (!german.empty()) {
            SetAttrValue(ATTR_CARD_ID, id, german);
            German.push_back(std::move(german));
        }

        std::vector<AttrList>& records = card.Fields.erase("supplement") ? Supplement : Cards;
        const std::string printing = card.Take("set");
        if (card.Fields.erase("foil"))
            records.push_back(Printing(id | FOIL_CARD, printing, record));
        if (const std::string other = card.Take("reprint"); !other.empty())
            records.push_back(
                Printing(std::atoi(other.c_str()), other.substr(other.find(' ')), record));
        records.push_back(Printing(id, printing, record));
        if (!card.Fields.empty())
            Complain(card.Name + ": nobody knows the field " + card.Fields.begin()->first);
    }

    static AttrList Printing(int id, const std::string& set_and_rarity, const AttrList& card)
    {
        AttrList record = CloneAttributeList(card);
        const std::vector<std::string> words = Split(set_and_rarity);
        SetAttrValue(ATTR_CARD_ID, id, record);
        SetAttrValue(ATTR_SET_CODE, words.at(0), record);
        if (words.size() > 1)
            SetAttrValue(ATTR_RARITY, int(Find(words[1], rarities)), record);
        return record;
    }

    static void SetAbilities(AttrList& record)
    {
        const std::string text = LowerCase(GetAttrValueString(ATTR_RULES_TEXT, record));
        for (const std::string& paragraph : Split(text, "\n"))
            if (const auto ability = abilities.find(paragraph); ability != abilities.end())
                SetAttrValue(ability->second, 1, record);
    }

    static void SetColor(Card& card, AttrList& record)
    {
        int color = 0;
        const std::string cost(GetAttrValueString(ATTR_MANA_COST, record));
        for (const char letter : cost + card.Take("color"))
            if (const size_t bit = color_letters.find(letter); bit != color_letters.npos)
                color |= 1 << bit;
        SetAttrValue(ATTR_COLOR, color, record);
    }

    void SetType(Card& card, AttrList& record)
    {
        const std::string type = card.Take("type");
        if (!type.empty())
            SetAttrValue(ATTR_SPELL_TYPE, int(Find(type, spell_types_)), record);
        if (!type.starts_with("Enchant") && type.ends_with("Land"))
            SetAttrValue(ATTR_LAND, 1, record);
        if (!type.starts_with("Enchant") && type.find("Artifact") != type.npos)
            SetAttrValue(ATTR_ARTIFACT, 1, record);
    }

    void SetCreature(Card& card, AttrList& record)
    {
        if (const std::string size = card.Take("size"); !size.empty()) {
            SetAttrValue(ATTR_HAS_CREATURE_TYPES, 1, record);
            SetAttrValue(ATTR_POWER, std::atoi(size.c_str()), record);
            SetAttrValue(ATTR_TOUGHNESS, std::atoi(size.c_str() + size.find('/') + 1), record);
        }
        uint32_t kind_id = ATTR_CREATURE_TYPE;
        for (const std::string& kind : Split(card.Take("kinds"))) {
            const auto known = std::ranges::find(CreatureTypes, kind);
            SetAttrValue(kind_id++, int(known - CreatureTypes.begin()), record);
            if (known == CreatureTypes.end())
                CreatureTypes.push_back(kind);
        }
    }

    Numbers spell_types_;
    Numbers card_ids_; // of the first card with each name
};

void Write(const std::string& name, const Bytes& content)
{
    if (!SaveFile(name, content))
        Complain("cannot write " + name);
}

} // namespace

int main(int count, char** arguments)
{
    LogEnabled = false;
    if (count != 3)
        Complain("write_cards FOLDER_TO_READ FOLDER_TO_WRITE");
    const std::string from = std::string(arguments[1]) + "/", to = std::string(arguments[2]) + "/";

    World world(ReadText(from + "cards.txt"));
    ShareTexts(world.Cards);
    ShareTexts(world.Supplement);
    const std::string formats = world.WithCardIDs(ReadText(from + "legality.cfg"));

    Write(to + "strconst.dat", PackStringConstants());
    Write(to + "cards.dat", PackCards(world.Cards));
    Write(to + "newcards.dat", PackExtraCards(world.Supplement));
    Write(to + "local/German/cards.dat", PackCards(world.German));
    Write(to + "ctypes.dat", PackCTypes(world.CreatureTypes));
    Write(to + "legality.cfg", Bytes(formats.begin(), formats.end()));
    return 0;
}
