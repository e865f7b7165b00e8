#include "client/decks/deck_figures.h"

#include "base/localised_text.h"
#include "base/random_numbers.h"
#include "base/text_edit.h"
#include "base/text_format.h"
#include "cards/card_database.h"
#include "cards/play_formats.h"
#include "session/game_types.h"

#include <algorithm>
#include <optional>

namespace {

// Kinds of cards

template <uint32_t attribute>
bool Has(const AttrList& card)
{
    return GetAttrValue(attribute, 0, card) != 0;
}

template <int first, int last>
bool HasSpellType(const AttrList& card)
{
    const int type = GetAttrValue(ATTR_SPELL_TYPE, 0, card);
    return type >= first && type <= last;
}

constexpr auto is_land = Has<ATTR_LAND>;
constexpr auto is_artifact = Has<ATTR_ARTIFACT>;
constexpr auto is_creature = Has<ATTR_HAS_CREATURE_TYPES>;
constexpr auto is_enchantment = HasSpellType<73, 85>;
constexpr auto is_instant = HasSpellType<86, 87>;
constexpr auto is_sorcery = HasSpellType<96, 96>;

std::vector<int> SortedCardIDs(const ValdrinCardList& list)
{
    ValdrinCardList sorted;
    for (const ValdrinCardEntry& entry : list.Entries)
        sorted.Entries.emplace_back(entry.CardID);
    sorted.SortState = ValdrinCardList::Unsorted;
    sorted.Sort(ValdrinCardList::ByCardID);

    std::vector<int> ids;
    for (const ValdrinCardEntry& entry : sorted.Entries)
        ids.push_back(entry.CardID);
    return ids;
}

// Counting

std::optional<DeckCounts::Type> TypeOf(const AttrList& face)
{
    if (is_land(face))
        return DeckCounts::Lands;
    if (is_creature(face))
        return is_artifact(face) ? DeckCounts::ArtifactCreatures : DeckCounts::Creatures;
    if (is_artifact(face))
        return DeckCounts::Artifacts;
    if (is_instant(face))
        return DeckCounts::Instants;
    if (is_enchantment(face))
        return DeckCounts::Enchantments;
    if (is_sorcery(face))
        return DeckCounts::Sorceries;
    return {};
}

int ColourlessCost(char letter)
{
    if (letter >= '0' && letter <= '9')
        return letter - '0';
    if (letter >= 'a' && letter <= 'g')
        return letter - 'a' + 10;
    return letter == 'X' ? 1 : 0;
}

void CountCost(const AttrList& face, DeckCounts& counts)
{
    if (face.empty() || (is_land(face) && !FindAttr(ATTR_MANA_COST, face)))
        return;
    constexpr std::string_view colour_letters = "BUGRW";
    size_t cost = 0, colour_class = DeckCounts::Colourless;
    for (const char letter : GetAttrValueString(ATTR_MANA_COST, face)) {
        const size_t colour = colour_letters.find(letter);
        if (colour == colour_letters.npos) {
            cost += ColourlessCost(letter);
            continue;
        }
        ++cost;
        ++counts.Symbols[colour];
        if (colour_class == DeckCounts::Colourless)
            colour_class = colour;
        else if (colour_class != colour)
            colour_class = DeckCounts::Multicoloured;
    }
    ++counts.Colours[colour_class];
    ++counts.Curve[std::min(cost, counts.Curve.size() - 1)];
}

// Judging

std::string IllegalCards(int code, std::span<const int> deck, std::span<const int> sideboard)
{
    const int theme_deck = FindThemeDeck(code, deck);
    std::vector<int> illegal;
    for (const std::span<const int> list : {deck, sideboard}) {
        int previous = 0;
        for (const int id : list)
            if (std::exchange(previous, id) != id &&
                !IsThisCardLegalInThisGameType(code, id, theme_deck))
                illegal.push_back(id);
    }
    if (illegal.empty())
        return {};

    constexpr size_t most_names = 10;
    std::string text = GetString("Illegal cards (");
    for (size_t i = 0; i < std::min(illegal.size(), most_names); ++i)
        StrAppend(text, SPrintF("%s%s", i > 0 ? ", " : "", CardnameFromId(illegal[i])));
    StrAppend(text, illegal.size() > most_names ? "...)" : ")");
    return text;
}

std::string WrongSideboard(const LegalityFormat& format, int cards)
{
    constexpr int all_or_nothing = 15;
    const int size = format.SIDEBOARD_SIZE;
    if (size == all_or_nothing && cards != 0 && cards != size)
        return SPrintF(GetFormat("Sideboard must contain 0 or [%i] cards"), size);
    if (cards > size)
        return SPrintF(GetFormat("Sideboard must contain no more then [%i] cards"), size);
    return {};
}

std::string SurplusCopies(const TooManyCopies& found)
{
    if (found.CardID == 0)
        return {};
    std::string text;
    if (found.Kind == TooManyCopies::OfRestrictedCard)
        text = GetString("More then 1 copy of ");
    else if (found.Kind == TooManyCopies::OfAnyCard)
        text = GetString("More then 4 copies of ");
    StrAppend(text, CardnameFromId(found.CardID));
    return text;
}

// Drawing hands

// A bit for each wanted card, in the order of the criteria.
using Wants = uint32_t;

// Those of each criterion. Or lines and what comes after the 32nd card have none.
std::vector<Wants> NumberWants(std::span<const Criterion> criteria)
{
    std::vector<Wants> wants;
    Wants bit = 1;
    for (const Criterion& criterion : criteria) {
        Wants& own = wants.emplace_back();
        for (int i = 0; criterion.Kind != Criterion::Or && i < criterion.Count && bit; ++i) {
            own |= bit;
            bit *= 2;
        }
    }
    return wants;
}

// An empty group is met by any hand, unless only empty ones follow. One that has lost all its wants
// is left out.
std::vector<Wants> GroupWants(std::span<const Criterion> criteria, std::span<const Wants> wants)
{
    struct Group {
        Wants All = 0;
        bool HasLines = false;
    };
    constexpr size_t most_groups = 126;
    std::vector<Group> groups(1);
    for (size_t i = 0; i < criteria.size() && groups.size() <= most_groups; ++i) {
        if (criteria[i].Kind == Criterion::Or)
            groups.emplace_back();
        else
            groups.back() = {groups.back().All | wants[i], true};
    }
    while (!groups.empty() && !groups.back().HasLines)
        groups.pop_back();

    std::vector<Wants> result;
    for (const Group& group : groups)
        if (group.All || !group.HasLines)
            result.push_back(group.All);
    return result;
}

bool Matches(const Criterion& criterion, const AttrList& card)
{
    if (criterion.Kind != Criterion::NamedCard)
        return CriterionKinds[criterion.Kind].Test(card);
    return LowerCase(GetAttrValueString(ATTR_CARD_NAME, card)) == LowerCase(criterion.Name);
}

// Each card in turn serves the first want that it can.
bool CardDrawingMatch(std::span<const Wants> hand, std::span<const Wants> groups)
{
    for (Wants open : groups) {
        for (const Wants card : hand) {
            const Wants served = card & open;
            open ^= served & -served;
            if (!open)
                return true;
        }
    }
    return false;
}

// Each place draws from the whole deck. Another way of shuffling would change every chart.
void Shuffle(std::span<Wants> deck)
{
    for (Wants& card : deck)
        std::swap(card, deck[RangeRand(int(deck.size()))]);
}

// Each hand begins a card further down the deck, which is shuffled when it runs out.
int CardDrawingProbabilities(std::span<Wants> deck, std::span<const Wants> groups, size_t hand)
{
    constexpr uint32_t seed = 1234567;
    Randomize(seed);
    int hits = 0;
    size_t first = 0;
    for (int trial = 0; trial < SampledHands; ++trial, ++first) {
        if (first + hand > deck.size()) {
            Shuffle(deck);
            first = 0;
        }
        hits += CardDrawingMatch(deck.subspan(first, std::min(hand, deck.size())), groups);
    }
    return hits;
}

} // namespace

const std::array<CriterionKind, Criterion::NamedCard> CriterionKinds = {{
    {0x40000099, "deckedit/landtab.tga", "Any Land", is_land},
    {0x4000009D, "deckedit/artatab.tga", "Any Artifact", is_artifact},
    {0x4000009A, "deckedit/monstab.tga", "Any Creature", is_creature},
    {0x4000009C, "deckedit/sorctab.tga", "Any Sorcery", is_sorcery},
    {0x4000009B, "deckedit/instab.tga", "Any Instant", is_instant},
    {0x4000009E, "deckedit/enchtab.tga", "Any Enchantment", is_enchantment},
    {0x40000098, nullptr, "   --- OR ---", [](const AttrList&) { return false; }},
}};

DeckCounts CountDeck(const ValdrinCardList& deck)
{
    DeckCounts counts;
    for (const ValdrinCardEntry& entry : deck.Entries) {
        const AttrList& card = *entry.Record;
        const int left = GetAttrValue(ATTR_SPLIT_LEFT, 0, card);
        const AttrList& first_face = left ? FindCardByTextureNumber(left) : card;
        if (const auto type = TypeOf(first_face))
            ++counts.Types[*type];
        CountCost(first_face, counts);
        if (left)
            CountCost(FindCardByTextureNumber(GetAttrValue(ATTR_SPLIT_RIGHT, 0, card)), counts);
    }
    return counts;
}

std::vector<const LegalityFormat*> ListedFormats()
{
    std::vector<const LegalityFormat*> listed;
    for (const LegalityFormat& format : legalformats)
        if (format.GAMETYPE == GameTypeConstructed &&
            !(format.LEGALITY_FLAGS & LegalityFormat::ThemeDecks))
            listed.push_back(&format);
    return listed;
}

FormatVerdict JudgeDeck(
    const LegalityFormat& format, const ValdrinCardList& deck, const ValdrinCardList& sideboard)
{
    const std::vector<int> main = SortedCardIDs(deck), side = SortedCardIDs(sideboard);
    const int code = format.ENUMERATION << 6 | format.GAMETYPE;

    FormatVerdict verdict;
    const auto add = [&](std::string_view reason) {
        if (!reason.empty())
            StrAppend(verdict.Reasons, SPrintF("%s%s", verdict.IsLegal() ? "" : ", ", reason));
    };
    add(IllegalCards(code, main, side));
    if (std::ssize(main) < format.MIN_CARDS)
        add(SPrintF(GetFormat("Less than [%i] cards"), format.MIN_CARDS));
    if (std::ssize(main) > format.MAX_CARDS)
        add(SPrintF(GetFormat("Deck is too big, Maximum Deck size is [%i]"), format.MAX_CARDS));
    add(WrongSideboard(format, int(side.size())));
    add(SurplusCopies(CheckThisDeckForMaxmiumAllowedCards(code, main, side)));
    return verdict;
}

TurnHits DrawChances(const ValdrinCardList& deck, std::span<const Criterion> criteria)
{
    const std::vector<Wants> wants = NumberWants(criteria);
    const std::vector<Wants> groups = GroupWants(criteria, wants);
    std::vector<Wants> cards; // what each can serve
    for (const int id : SortedCardIDs(deck)) {
        Wants& serves = cards.emplace_back();
        for (size_t i = 0; i < criteria.size(); ++i)
            if (wants[i] && Matches(criteria[i], FindCardByTextureNumber(id)))
                serves |= wants[i];
    }

    // Sampling must not make a later turn look worse.
    constexpr size_t first_hand = 7;
    TurnHits hits{};
    int best = 0;
    for (size_t turn = 0; turn < hits.size(); ++turn) {
        best = std::max(best, CardDrawingProbabilities(cards, groups, first_hand + turn));
        hits[turn] = best;
    }
    return hits;
}
