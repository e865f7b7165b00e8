#include "client/duel/card_grid.h"

#include "card_views/card_sizes.h"

#include <algorithm>
#include <bitset>
#include <climits>
#include <map>

namespace {

// Cells are counted as slots, along the rows.
constexpr int columns = 128, rows = 128, last_slot = columns * rows - 1;

constexpr int margin = 4;   // around all cards
constexpr int cell_gap = 6; // between neighbours
constexpr int usual_pile = 3, highest_pile = 5, unlimited_pile = 256;
constexpr int closest_step = 3; // at which a card of a pile can still be pointed at

// What the layout asks of a thing, looked up once.
struct Card {
    explicit Card(const ValdrinThing& thing)
        : Thing(&thing), Name(GetAttrValueString(ATTR_CARD_NAME, *thing.Attributes)),
          IsLand(thing.Value(ATTR_LAND)), IsCreature(thing.Value(ATTR_HAS_CREATURE_TYPES)),
          HasCounters(FindAttr(ATTR_COUNTERS, *thing.Attributes))
    {
    }

    bool IsAttached() const { return Thing->HostId != ValdrinThing::NoHost; }
    bool IsPlainLand() const { return IsLand && !IsCreature && !HasCounters; }
    bool IsNamedAs(const Card* other) const { return !Name.empty() && Name == other->Name; }

    const ValdrinThing* Thing;
    std::string_view Name;
    bool IsLand, IsCreature, HasCounters;
    bool Placed = false; // false while it waits for its host
};

using Pile = std::vector<Card*>;
using Cells = std::map<int, Pile>; // by slot; none is empty

// One past the lowest cell of the last column in use.
int LastUsedGrid(const Cells& cells)
{
    int last = -1;
    for (const auto& [slot, pile] : cells)
        if (last < 0 || slot % columns >= last % columns)
            last = slot;
    return std::min(last + 1, last_slot);
}

// The measures of the grid for one size of cards.
struct Measures {
    Measures(const GridRequest& request, int size, bool overflow);

    int RowTop(int row) const { return row * (CellHeight + RowGap); }
    int DiagonalStep() const { return 7 * StackStep / 10; }

    int CardWidth, CardHeight, StackStep;
    int MaxStack;
    int CellWidth = 0, CellHeight = 0, RowGap = 0;
};

Measures::Measures(const GridRequest& request, int size, bool overflow)
    : CardWidth(CardWidths[size]), CardHeight(CardHeights[size]),
      StackStep(request.StackSteps[size]), MaxStack(overflow ? highest_pile : usual_pile)
{
    if (request.ZoneFlags & ZoneStacked) {
        MaxStack = request.ZoneFlags & ZoneUnlimited
                       ? unlimited_pile
                       : std::max((request.Height - CardHeight) / StackStep, 1);
        CellWidth = CardWidth + cell_gap;
        CellHeight = request.Height;
        return;
    }

    // Piles grow as long as every row has room for one more card.
    const bool turns = request.Prefs.TappedCards == 0;
    const int room = request.Height - 2 * margin;
    for (;; ++MaxStack) {
        const int steps = request.Prefs.LandArrangement == PrefVars::NoPiles ? 0 : MaxStack - 1;
        CellHeight = CardHeight + steps * StackStep;
        CellWidth = (turns ? CardHeight : CardWidth) + cell_gap;
        if (request.Prefs.LandArrangement == PrefVars::Diagonal)
            CellWidth += steps * (turns ? DiagonalStep() : StackStep);
        const int row_count = std::max(room / CellHeight, 2);
        const int rest = room - row_count * CellHeight;
        RowGap = std::max(rest / row_count, cell_gap);
        if (rest <= StackStep * row_count || MaxStack == highest_pile)
            return;
    }
}

// The first half of the work: which cards lie on each other.
class Filing {
public:
    Filing(const GridRequest& request, int max_stack, bool overflow)
        : Overflow(overflow), request_(request), max_stack_(size_t(max_stack))
    {
    }

    void File(std::vector<Card>& cards);

    Cells Piles;
    bool Overflow;

private:
    void AddCardToSimpleZone(Card& card);
    void AddCardToZone(Card& card);
    int SlotForLand(const Card& land, int end) const;
    int SlotToShare(const Card& card, int end) const;
    void PlaceAttachedThing(Card& card, int end);
    bool PlaceUnplacedThings();
    void PutFirst(Card& card, int slot) { Piles[slot].insert(Piles[slot].begin(), &card); }

    const GridRequest& request_;
    const size_t max_stack_;
};

void Filing::File(std::vector<Card>& cards)
{
    for (Card& card : cards) {
        card.Placed = !card.IsAttached();
        if (request_.ZoneFlags & ZoneSimple)
            AddCardToSimpleZone(card);
        else
            AddCardToZone(card);
    }
    // Cards that keep unsettling each other are left as they lie in the end.
    for (size_t passes = cards.size(); passes > 0 && PlaceUnplacedThings();)
        --passes;
}

// The piles stand below each other for now.
void Filing::AddCardToSimpleZone(Card& card)
{
    size_t limit = request_.Prefs.LandArrangement == PrefVars::NoPiles ? 1 : SIZE_MAX;
    if (request_.ZoneFlags & ZoneStacked)
        limit = max_stack_;
    int row = Piles.empty() ? 0 : Piles.rbegin()->first / columns;
    if (Piles[row * columns].size() >= limit && row < rows - 1)
        ++row;
    Piles[row * columns].push_back(&card);
}

void Filing::AddCardToZone(Card& card)
{
    const int end = LastUsedGrid(Piles);
    if (card.IsAttached()) {
        PlaceAttachedThing(card, end);
    } else if (card.HasCounters && end > 0) {
        PutFirst(card, end);
    } else if (!card.IsPlainLand()) {
        Overflow = Piles.contains(end);
        PutFirst(card, Overflow ? SlotToShare(card, end) : end);
    } else if (const int slot = SlotForLand(card, end); slot <= end) {
        Piles[slot].push_back(&card);
    } else {
        PutFirst(card, end);
    }
}

// The first that is empty or has room among the land's like; above `end` when there is none.
int Filing::SlotForLand(const Card& land, int end) const
{
    const size_t limit = request_.Prefs.LandArrangement == PrefVars::NoPiles ? 1 : max_stack_;
    int slot = 0;
    for (const auto& [used, pile] : Piles) {
        if (used > slot || slot > end)
            break;
        if (pile.size() < limit && land.IsNamedAs(pile[0]) &&
            std::ranges::all_of(pile, &Card::IsPlainLand))
            break;
        ++slot;
    }
    return slot;
}

// The lowest pile of the card's name, else the lowest that is not of lands.
int Filing::SlotToShare(const Card& card, int end) const
{
    int best = end;
    std::pair<bool, size_t> best_rank = {true, SIZE_MAX};
    for (const auto& [slot, pile] : Piles) {
        const std::pair rank = {!card.IsNamedAs(pile[0]), pile.size()};
        if (slot < end && !pile[0]->IsLand && rank < best_rank) {
            best = slot;
            best_rank = rank;
        }
    }
    return best;
}

void Filing::PlaceAttachedThing(Card& card, int end)
{
    const auto is_host = [&](const Card* other) {
        return other->Thing->Serial == card.Thing->HostSerial;
    };
    const auto is_piled_land = [](const Card* other) {
        return other->IsLand && !other->Thing->Value(ATTR_IS_BLOCKING);
    };
    for (auto& [slot, pile] : Piles) {
        const auto host = std::ranges::find_if(pile, is_host);
        if (slot > end || host == pile.end())
            continue;
        if (std::ranges::count_if(pile, is_piled_land) > 1) {
            Card* const singled_out = *host;
            pile.erase(host);
            Piles[end].insert(Piles[end].end(), {singled_out, &card});
        } else {
            pile.insert(card.Thing->Value(ATTR_TARGET) ? host + 1 : pile.end(), &card);
        }
        card.Placed = true;
        return;
    }
    PutFirst(card, end);
}

// One pass over the cards that were filed before their hosts. False when there were none.
bool Filing::PlaceUnplacedThings()
{
    bool moved = false;
    int end = LastUsedGrid(Piles);
    for (auto cell = Piles.begin(); cell != Piles.end() && cell->first < end;) {
        Pile& pile = cell->second;
        const auto unplaced = std::ranges::find(pile, false, &Card::Placed);
        if (unplaced == pile.end()) {
            ++cell;
            continue;
        }
        Card& card = **unplaced;
        pile.erase(unplaced);
        PlaceAttachedThing(card, end);
        if (card.Placed && !(request_.ZoneFlags & ZoneSimple))
            for (Card* left_behind : pile) // they follow in a later pass
                left_behind->Placed &= left_behind->IsLand;
        card.Placed = moved = true;
        cell = pile.empty() ? Piles.erase(cell) : std::next(cell);
        end = LastUsedGrid(Piles);
    }
    return moved;
}

// Lands of one name come to stand side by side: first the plain piles, then those with more.
std::vector<Pile> GroupedByName(std::vector<Pile> lands)
{
    for (auto group = lands.begin(); group != lands.end();) {
        const Card* const first = group->front();
        const auto is_alike = [&](const Card* card) {
            return card->IsLand && card->IsNamedAs(first);
        };
        group = std::stable_partition(group + 1, lands.end(), [&](const Pile& pile) {
            return is_alike(pile[0]) && std::ranges::all_of(pile, &Card::IsLand);
        });
        group = std::stable_partition(group, lands.end(), [&](const Pile& pile) {
            return std::ranges::any_of(pile, is_alike);
        });
    }
    return lands;
}

// The second half: the cell of each pile.
class Placing {
public:
    Placing(const GridRequest& request, const Measures& measures, int size)
        : request_(request), measures_(measures), size_(size)
    {
    }

    // False when the cards should be smaller; then not all of them have a cell.
    bool LayoutCards(Cells filed);

    Cells Piles;

private:
    bool PlaceACard(const Pile& pile, int row);
    bool PlaceInRow(const Pile& pile, int row, bool force);
    int NextSlot(int slot) const;
    bool RowFits(int row) const
    {
        return measures_.RowTop(row) + measures_.CardHeight <= request_.Height - 2 * margin;
    }

    const GridRequest& request_;
    const Measures& measures_;
    const int size_;
    std::bitset<last_slot + 1> taken_; // by a pile, or by the high one above
};

bool Placing::LayoutCards(Cells filed)
{
    std::vector<Pile> lands, creatures, others;
    const int end = LastUsedGrid(filed);
    for (auto& [slot, pile] : filed) {
        if (slot >= end) { // what overflowed stays where it was filed
            taken_[slot] = true;
            Piles[slot] = std::move(pile);
        } else if (
            request_.ZoneFlags & ZoneSimple || std::ranges::any_of(pile, &Card::IsCreature)) {
            creatures.push_back(std::move(pile));
        } else {
            (pile[0]->IsLand ? lands : others).push_back(std::move(pile));
        }
    }
    lands = GroupedByName(std::move(lands));
    std::vector<Pile>& with_others = request_.GroupNoncreatures ? lands : creatures;
    with_others.insert(with_others.end(), others.begin(), others.end());

    std::array by_rows = {&lands, &creatures};
    if (request_.Prefs.CreaturesAboveLands)
        std::ranges::reverse(by_rows);
    for (int row = 0; row < std::ssize(by_rows); ++row)
        for (const Pile& pile : *by_rows[row])
            if (!PlaceACard(pile, row) && size_ > 0)
                return false;
    return true;
}

// In its own row, else in any, else below what is seen. False when that calls for smaller cards.
bool Placing::PlaceACard(const Pile& pile, int own_row)
{
    if (PlaceInRow(pile, own_row, false))
        return true;
    for (int row = 0; row < rows; ++row) {
        if (!RowFits(row)) {
            PlaceInRow(pile, row, true);
            return !request_.Prefs.AutoResize;
        }
        if (PlaceInRow(pile, row, false))
            return true;
    }
    return false;
}

// In the first free cell from the row's start on.
bool Placing::PlaceInRow(const Pile& pile, int row, bool force)
{
    int slot = row * columns;
    while (taken_[slot] && slot < last_slot)
        slot = NextSlot(slot);

    const bool can_never_fit = !request_.Prefs.AutoResize && request_.Width < measures_.CardWidth;
    const bool too_narrow = request_.Width - 2 * margin < measures_.CellWidth && size_ > 0;
    if (!force && !can_never_fit && (too_narrow || !RowFits(slot / columns)))
        return false;

    Piles[slot].insert(Piles[slot].end(), pile.begin(), pile.end());
    taken_[slot] = true;
    const int height = (int(pile.size()) - 1) * measures_.StackStep + measures_.CardHeight;
    if (height > measures_.RowTop(1) && slot + columns <= last_slot)
        taken_[slot + columns] = true;
    return true;
}

int Placing::NextSlot(int slot) const
{
    int room = request_.Width - 2 * margin - request_.PanelWidth;
    if (request_.Prefs.LandArrangement == PrefVars::Diagonal)
        room -= measures_.StackStep * measures_.MaxStack;
    const int right = (slot + 1) % columns * measures_.CellWidth + measures_.CardWidth + 2;
    const bool wraps = right > room && !(request_.ZoneFlags & ZoneNeverWraps);
    return std::min(wraps ? (slot / columns + 1) * columns : slot + 1, last_slot);
}

// What stands beside a card of its pile sticks out to the right of that.
void IndentAttached(std::vector<GridCard>& pile, int step, bool diagonal)
{
    int leftmost = INT_MAX;
    for (GridCard& card : pile) {
        const auto host = std::ranges::find(
            pile, card.Thing->HostId, [](const GridCard& other) { return other.Thing->ThingId; });
        if (card.Thing->HostId == ValdrinThing::NoHost || host == pile.end())
            continue;
        leftmost = std::min(leftmost, card.Place.X);
        card.Place.X = host->Place.X + step;
    }
    if (leftmost != INT_MAX && !diagonal)
        for (GridCard& card : pile)
            card.Place.X = std::max(card.Place.X - step, leftmost);
}

// A pile in play closes up where the zone's lower edge would cut its front card.
int StepDown(const Pile& pile, int top, const GridRequest& request, const Measures& measures)
{
    const int room = request.Height - top - measures.CardHeight - 1;
    if (request.ZoneFlags & ZoneSimple || pile.size() < 2 || room < 0)
        return measures.StackStep;
    return std::min(std::max(room / (int(pile.size()) - 1), closest_step), measures.StackStep);
}

// From the back to the front.
std::vector<GridCard>
CalcCardPositions(int slot, const Pile& pile, const GridRequest& request, const Measures& measures)
{
    const bool diagonal = request.Prefs.LandArrangement == PrefVars::Diagonal;
    const bool descending = request.ZoneFlags & ZoneDescending;
    const int column = slot % columns, row = slot / columns;
    const int left = request.PanelWidth + margin + column * measures.CellWidth;
    const int step_x = diagonal && !descending ? measures.DiagonalStep() : 0;

    std::vector<GridCard> cards;
    for (const Card* card : pile) {
        const int depth = int(cards.size());
        Area place = {left + depth * step_x, 0, measures.CardWidth, measures.CardHeight};
        if (!request.Prefs.TappedCards && card->Thing->Value(ATTR_TAPPED))
            std::swap(place.Width, place.Height);
        cards.push_back({card->Thing, column, row, depth, place});
    }
    IndentAttached(cards, measures.StackStep, diagonal);
    if (descending || (request.EnchantedOnTop && std::ranges::any_of(pile, &Card::IsAttached)))
        std::ranges::reverse(cards);
    const int top = margin + measures.RowTop(row);
    const int step_y = StepDown(pile, top, request, measures);
    for (int y = top; GridCard & card : cards) {
        card.Place.Y = y;
        y += step_y;
    }
    return cards;
}

} // namespace

CardGrid LayOutCards(const ThingList& things, const GridRequest& request)
{
    std::vector<Card> cards;
    for (const ValdrinThing& thing : things)
        if (thing.Value(ATTR_ATTACHED_TO) == 0)
            cards.emplace_back(thing);

    CardGrid grid = {
        .CardSize = request.Overflow ? 0 : request.Prefs.CardSize, .Overflow = request.Overflow};
    for (;; --grid.CardSize) {
        const Measures measures(request, grid.CardSize, grid.Overflow);
        Filing filing(request, measures.MaxStack, grid.Overflow);
        filing.File(cards);
        grid.Overflow = filing.Overflow;
        Placing placing(request, measures, grid.CardSize);
        if (!placing.LayoutCards(std::move(filing.Piles)))
            continue;
        for (const auto& [slot, pile] : placing.Piles)
            for (const GridCard& card : CalcCardPositions(slot, pile, request, measures))
                grid.Cards.push_back(card);
        std::ranges::stable_sort(grid.Cards, {}, &GridCard::Column);
        return grid;
    }
}
