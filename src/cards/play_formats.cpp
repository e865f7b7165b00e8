#include "cards/play_formats.h"

#include "base/files.h"
#include "base/log.h"
#include "base/settings_file.h"
#include "base/text_edit.h"
#include "cards/card_database.h"

#include <algorithm>
#include <cstdlib>
#include <unordered_map>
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
        return {
            .NAME = keywords_[0].Data,
            .GAMETYPE = keywords_[1].Value,
            .ENUMERATION = keywords_[2].Value,
            .LEGALITY_FLAGS = keywords_[3].Value,
            .MIN_CARDS = keywords_[4].Value,
            .MAX_CARDS = keywords_[5].Value,
            .SIDEBOARD_SIZE = keywords_[6].Value,
            .LIMITED_DESC = keywords_[7].Tree,
            .PRIZELIST = keywords_[8].Tree,
            .TOKENLIST = keywords_[9].Tree,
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

// The cards in the order of their names, so that the printings of a name stand together, and which
// of them a rule means.
class CardsByName {
public:
    CardsByName()
    {
        for (const auto& card : CardData)
            cards_.push_back({LowerCase(GetAttrValueString(ATTR_CARD_NAME, *card)), card.get()});
        std::ranges::stable_sort(cards_, {}, &Entry::Name);
        for (size_t i = 0; i < cards_.size(); ++i) {
            const std::string_view set = GetAttrValueString(ATTR_SET_CODE, *cards_[i].Card);
            sets_[LowerCase(set)].push_back(i);
        }
    }

    // Sorts the cards into those that the format allows, bans and restricts.
    void Judge(LegalityFormat& format) const
    {
        enum { InSet = 1, Allowed = 2, Banned = 4, Single = 8 };
        std::vector<uint8_t> marks(cards_.size());
        for (const SExpr& item : format.TOKENLIST.Children) {
            const std::string rule = LowerCase(item.Text);
            if (rule == "**")
                std::ranges::for_each(marks, [](uint8_t& mark) { mark |= Allowed; });
            else if (rule.starts_with('*'))
                MarkSet(rule.substr(1), InSet, marks);
            else if (rule.starts_with('~'))
                MarkName(rule.substr(1), Single, marks);
            else if (rule.starts_with('-'))
                MarkName(rule.substr(1), Banned, marks);
            else
                MarkName(rule.substr(rule.starts_with('+')), Allowed, marks);
        }

        // One printing that is legal makes them all legal.
        for (size_t start = 0, end; start < cards_.size(); start = end) {
            const int token = Token(start);
            uint8_t verdict = 0;
            for (end = start; end < cards_.size() && Token(end) == token; ++end) {
                const bool legal =
                    marks[end] & (Allowed | Single) || (marks[end] & (InSet | Banned)) == InSet;
                if (legal && !verdict)
                    verdict = marks[end];
            }
            if (verdict & Single)
                format.RestrictedTokens.push_back(token);
            if (!verdict && marks[end - 1] & Banned)
                format.BannedTokens.push_back(token);
            for (size_t i = start; i < end && verdict; ++i)
                format.CardLists[0].push_back(GetAttrValue(ATTR_CARD_ID, 0, *cards_[i].Card));
        }
    }

private:
    struct Entry {
        std::string Name; // in lower case, as all names and codes here
        const AttrList* Card;
    };

    int Token(size_t index) const { return GetAttrValue(ATTR_NAME_TOKEN, 0, *cards_[index].Card); }

    void MarkName(const std::string& name, uint8_t mark, std::vector<uint8_t>& marks) const
    {
        for (const Entry& entry : std::ranges::equal_range(cards_, name, {}, &Entry::Name))
            marks[&entry - cards_.data()] |= mark;
    }

    void MarkSet(const std::string& code, uint8_t mark, std::vector<uint8_t>& marks) const
    {
        if (const auto set = sets_.find(code); set != sets_.end())
            for (const size_t index : set->second)
                marks[index] |= mark;
    }

    std::vector<Entry> cards_;
    std::unordered_map<std::string, std::vector<size_t>> sets_;
};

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
    legalformats = OrFail(ReadPlayFormats("legality.cfg", ReadRequiredFile("legality.cfg")));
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
    const CardsByName cards;
    for (LegalityFormat& format : *formats) {
        const std::vector<SExpr>& items = format.TOKENLIST.Children;
        if (!items.empty() && items[0].Type == SExpr::List)
            ReadThemeDecks(format);
        else if (!items.empty())
            cards.Judge(format);
        for (auto& ids : format.CardLists)
            std::ranges::sort(ids);
        std::ranges::sort(format.BannedTokens);
        std::ranges::sort(format.RestrictedTokens);
    }
    return formats;
}
