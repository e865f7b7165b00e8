#include "cards/play_formats.h"

#include "base/fail.h"
#include "base/files.h"
#include "base/log.h"
#include "base/settings_file.h"
#include "base/text_edit.h"
#include "cards/card_database.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <optional>
#include <unordered_map>
#include <unordered_set>
#include <utility>

std::vector<LegalityFormat> legalformats;

namespace {

// One block of the file, as far as it has been read.
class FormatBlock {
public:
    Result<Done> ReadEntry(const std::string& name, std::string_view entry)
    {
        return ParseConfig(name, Bytes(entry.begin(), entry.end()), keywords_);
    }

    LegalityFormat Format() const
    {
        const auto& [name, type, number, flags, least, most, sideboard, packs, prizes, rules] =
            keywords_;
        return {
            .NAME = name.Data,
            .GAMETYPE = type.Value,
            .ENUMERATION = number.Value,
            .LEGALITY_FLAGS = flags.Value,
            .MIN_CARDS = least.Value,
            .MAX_CARDS = most.Value,
            .SIDEBOARD_SIZE = sideboard.Value,
            .LIMITED_DESC = packs.Tree,
            .PRIZELIST = prizes.Tree,
            .TOKENLIST = rules.Tree,
        };
    }

private:
    ConfigRecord keywords_[10] = {
        {.Keyword = "NAME=", .Type = ConfigRecord::ByteString},
        {.Keyword = "GAMETYPE="},
        {.Keyword = "ENUMERATION="},
        {.Keyword = "LEGALITY_FLAGS="},
        {.Keyword = "MIN_CARDS=", .Value = 60},
        {.Keyword = "MAX_CARDS=", .Value = 1500},
        {.Keyword = "SIDEBOARD_SIZE=", .Value = 15},
        {.Keyword = "LIMITED_DESC=", .Type = ConfigRecord::Expression},
        {.Keyword = "PRIZELIST=", .Type = ConfigRecord::Expression},
        {.Keyword = "TOKENLIST=", .Type = ConfigRecord::Expression},
    };
};

Result<std::vector<LegalityFormat>> ReadBlocks(const std::string& name, ByteView file)
{
    std::vector<LegalityFormat> formats;
    std::optional<FormatBlock> block;
    std::string entry; // goes on until its parentheses balance
    ParenCounter parens;
    for (std::string& line : SplitLines(file)) {
        TrimString(line, ';');
        if (!block) {
            if (line.starts_with('{'))
                block.emplace();
            continue;
        }
        if (line.starts_with('}')) {
            if (parens.Open() != 0)
                return Error{"parens mismatch in " + name + ": " + entry};
            formats.push_back(block->Format());
            block.reset();
            continue;
        }
        entry += (entry.empty() ? "" : " ") + line;
        parens.Add(line);
        if (parens.Open() != 0)
            continue;
        if (auto done = block->ReadEntry(name, std::exchange(entry, {})); !done)
            return Error{done.Reason()};
        parens = {};
    }
    if (parens.Open() != 0)
        return Error{"unexpected eof in " + name};
    if (block)
        formats.push_back(block->Format());
    return formats;
}

// A card as the rules see it: names and codes in lower case.
struct NamedCard {
    std::string Name, SetCode;
    int Token, ID;
};

// In the order of their names, so that the printings of a name stand together.
std::vector<NamedCard> CardsByName()
{
    std::vector<NamedCard> cards;
    for (const auto& card : CardData)
        cards.push_back({
            LowerCase(GetAttrValueString(ATTR_CARD_NAME, *card)),
            LowerCase(GetAttrValueString(ATTR_SET_CODE, *card)),
            GetAttrValue(ATTR_NAME_TOKEN, 0, *card),
            GetAttrValue(ATTR_CARD_ID, 0, *card),
        });
    std::ranges::stable_sort(cards, {}, &NamedCard::Name);
    return cards;
}

void ApplyRules(LegalityFormat& format, const std::vector<NamedCard>& cards)
{
    enum { Allowed = 1, Restricted = 2, Banned = 4 };
    int everything = 0;
    std::unordered_set<std::string> sets;
    std::unordered_map<std::string, int> names;
    for (const SExpr& item : format.TOKENLIST.Children) {
        const std::string rule = LowerCase(item.Text);
        if (rule == "**")
            everything = Allowed;
        else if (rule.starts_with('*'))
            sets.insert(rule.substr(1));
        else if (rule.starts_with('~'))
            names[rule.substr(1)] |= Restricted;
        else if (rule.starts_with('-'))
            names[rule.substr(1)] |= Banned;
        else
            names[rule.substr(rule.starts_with('+'))] |= Allowed;
    }
    const auto judge = [&](const NamedCard& card) {
        const auto named = names.find(card.Name);
        const int verdict = everything | (named == names.end() ? 0 : named->second);
        return verdict == 0 && sets.contains(card.SetCode) ? Allowed : verdict;
    };

    // A name is legal when one of its printings is, and then all of them are.
    for (auto card = cards.begin(); card != cards.end();) {
        const auto first = card;
        int verdict = 0;
        for (; card != cards.end() && card->Token == first->Token; ++card)
            verdict |= judge(*card);
        if (verdict & Restricted)
            format.RestrictedTokens.push_back(first->Token);
        if (verdict == Banned)
            format.BannedTokens.push_back(first->Token);
        if (verdict & (Allowed | Restricted))
            for (auto printing = first; printing != card; ++printing)
                format.CardLists[0].push_back(printing->ID);
    }
}

void ReadThemeDecks(LegalityFormat& format)
{
    for (size_t i = 0; i < format.TOKENLIST.Children.size(); ++i) {
        if (i == format.CardLists.size()) {
            Log("%s has too many theme decks", format.NAME.c_str());
            return;
        }
        for (const SExpr& card : format.TOKENLIST.Children[i].Children)
            format.CardLists[i].push_back(std::atoi(card.Text.c_str()));
    }
}

bool HasCode(const LegalityFormat& format, int code)
{
    return format.GAMETYPE == (code & 0x27) && format.ENUMERATION == (code >> 6 & 0x1F);
}

// The name token by which copies of a card are counted, or 0 when any number is allowed.
int CountedToken(int card_id)
{
    const AttrList& card = FindCardByTextureNumber(card_id);
    return FindAttr(ATTR_NO_NAME_TOKEN, card) ? 0 : GetAttrValue(ATTR_NAME_TOKEN, 0, card);
}

} // namespace

void LoadPlayFormats()
{
    constexpr char name[] = "legality.cfg";
    // A list without formats serves only where the other is no better.
    const auto read_some = [&](ByteView file) -> Result<std::vector<LegalityFormat>> {
        auto formats = ReadPlayFormats(name, file);
        if (formats && formats->empty())
            return Error{"no formats"};
        return formats;
    };
    auto formats = ReadEitherCopy(read_some, name);
    if (!formats)
        formats = ReadEitherCopy(std::bind_front(ReadPlayFormats, name), name);
    legalformats = OrFail(std::move(formats));
}

const LegalityFormat* FindLegalityFmt(int code)
{
    for (const LegalityFormat& format : legalformats)
        if (HasCode(format, code))
            return &format;
    return nullptr;
}

std::string FormatNameFromType(int code)
{
    const LegalityFormat* const format = FindLegalityFmt(code);
    return format ? format->NAME : "Unknown";
}

std::vector<const LegalityFormat*> FormatsMatchingType(int game_type)
{
    std::vector<const LegalityFormat*> matching;
    for (const LegalityFormat& format : legalformats)
        if (format.GAMETYPE == game_type)
            matching.push_back(&format);
    return matching;
}

bool ValidDeckSize(int code, int size)
{
    const LegalityFormat* const format = FindLegalityFmt(code);
    return format && size >= format->MIN_CARDS && size <= format->MAX_CARDS;
}

bool ValidSideboardSize(int code, int size)
{
    const LegalityFormat* const format = FindLegalityFmt(code);
    if (!format)
        return false;
    return size == 0 || size == format->SIDEBOARD_SIZE ||
           (format->SIDEBOARD_SIZE != 15 && size < format->SIDEBOARD_SIZE);
}

int TotalNumberOfCardsInThisFormat(int code)
{
    constexpr int pack = 15, tournament_pack = 75;
    enum { Limited = 1, Draft = 2 }; // bits of the game type
    int cards = 0;
    for (const LegalityFormat& format : legalformats) {
        const int packs = int(format.LIMITED_DESC.Children.size());
        if (!HasCode(format, code) || packs == 0)
            continue;
        if (format.GAMETYPE & Draft)
            cards = pack * packs;
        else if (format.GAMETYPE & Limited)
            cards = tournament_pack + pack * (packs - 1);
    }
    if (cards == 0)
        Fail("No cards for format %d", code);
    return cards;
}

bool IsThisCardLegalInThisGameType(int code, int card_id, int list)
{
    return std::ranges::any_of(legalformats, [&](const LegalityFormat& format) {
        return HasCode(format, code) && std::ranges::binary_search(format.CardLists[list], card_id);
    });
}

int FindThemeDeck(int code, std::span<const int> deck)
{
    const auto format = std::ranges::find_if(legalformats, [&](const LegalityFormat& candidate) {
        return HasCode(candidate, code) && candidate.LEGALITY_FLAGS & LegalityFormat::ThemeDecks;
    });
    if (format == legalformats.end())
        return 0;
    // The first card that only one of the decks holds tells them apart.
    for (const int card_id : deck) {
        const auto holds = [&](const std::vector<int>& cards) {
            return std::ranges::binary_search(cards, card_id);
        };
        if (std::ranges::count_if(format->CardLists, holds) == 1)
            return int(std::ranges::find_if(format->CardLists, holds) - format->CardLists.begin());
    }
    return 0;
}

TooManyCopies CheckThisDeckForMaxmiumAllowedCards(
    int code, std::span<const int> deck, std::span<const int> sideboard)
{
    struct Tally {
        int CardID, Token, Count;
    };
    std::vector<Tally> tallies;
    for (const auto pile : {deck, sideboard}) {
        for (const int card_id : pile) {
            const int token = CountedToken(card_id);
            const auto tally = std::ranges::find(tallies, token, &Tally::Token);
            if (tally != tallies.end())
                ++tally->Count;
            else if (token != 0)
                tallies.push_back({card_id, token, 1});
        }
    }

    const LegalityFormat* const format = FindLegalityFmt(code);
    if (!format)
        Fail("format %d not found in CheckThisDeckForMaxmiumAllowedCards", code);
    for (const auto& [card_id, token, count] : tallies) {
        if (count > 1 && std::ranges::binary_search(format->RestrictedTokens, token))
            return {TooManyCopies::OfRestrictedCard, card_id};
        if (count > 1 && std::ranges::binary_search(format->BannedTokens, token))
            return {TooManyCopies::OfBannedCard, card_id};
        if (count > 4)
            return {TooManyCopies::OfAnyCard, card_id};
    }
    return {};
}

int GetPackIDByName(std::string_view set_code, uint32_t kind)
{
    for (const auto& card : CardData) {
        if (GetAttrValue(ATTR_DIGITAL_OBJECT, 0, *card) != 0 && GetAttrValue(kind, 0, *card) != 0 &&
            LowerCase(GetAttrValueString(ATTR_SET_CODE, *card)) == LowerCase(set_code))
            return GetAttrValue(ATTR_CARD_ID, 0, *card);
    }
    return 0;
}

Result<std::vector<LegalityFormat>> ReadPlayFormats(const std::string& name, ByteView file)
{
    auto formats = ReadBlocks(name, file);
    if (!formats)
        return formats;
    const std::vector<NamedCard> cards = CardsByName();
    for (LegalityFormat& format : *formats) {
        const std::vector<SExpr>& items = format.TOKENLIST.Children;
        if (!items.empty() && items[0].Type == SExpr::List)
            ReadThemeDecks(format);
        else if (!items.empty())
            ApplyRules(format, cards);
        for (auto& ids : format.CardLists)
            std::ranges::sort(ids);
        std::ranges::sort(format.BannedTokens);
        std::ranges::sort(format.RestrictedTokens);
    }
    return formats;
}
