#include "card_views/card_collection.h"

#include "card_views/card_lists.h"
#include "cards/card_database.h"

#include <algorithm>
#include <deque>
#include <unordered_map>

CardCollection MyCollection;

namespace {

constexpr uint32_t file_version = 1;
constexpr size_t copy_size = 12, paper_count_size = 8;

// Looks each card up once: a collection has many copies of few cards.
class NameTokens {
public:
    // 0 for a card that the database lacks
    int Of(int card_id)
    {
        const auto [known, is_new] = tokens_.try_emplace(card_id);
        if (is_new)
            known->second = GetAttrValue(ATTR_NAME_TOKEN, 0, FindCardByTextureNumber(card_id));
        return known->second;
    }

private:
    std::unordered_map<int, int> tokens_;
};

// Reads the head of a file, after which exactly its entries must be left.
Result<Done> ReadHead(ByteReader& file, size_t entry_size)
{
    const uint32_t version = file.U32(), count = file.U32();
    if (file.Ok() && version != file_version)
        return Error{"it has another version"};
    if (!file.Ok() || file.Left() != count * entry_size)
        return Error{"its length is wrong"};
    return Done{};
}

} // namespace

const CardCopy* CardCollection::Find(uint32_t serial) const
{
    const auto copy = std::ranges::lower_bound(copies_, serial, {}, &CardCopy::Serial);
    return copy != copies_.end() && copy->Serial == serial ? &*copy : nullptr;
}

void CardCollection::AddNewCardsToCollection(std::span<const CardCopy> copies)
{
    // The newest come first, so they are what stays of copies with the same serial.
    std::vector<CardCopy> added(copies.rbegin(), copies.rend());
    std::erase_if(added, [](const CardCopy& copy) { return copy.Serial == 0; });
    std::ranges::stable_sort(added, {}, &CardCopy::Serial);

    std::vector<CardCopy> all(added.size() + copies_.size());
    std::ranges::merge(added, copies_, all.begin(), {}, &CardCopy::Serial, &CardCopy::Serial);
    all.erase(std::ranges::unique(all, {}, &CardCopy::Serial).begin(), all.end());
    copies_ = std::move(all);
}

bool CardCollection::RemoveCardFromCollection(uint32_t serial)
{
    const CardCopy* const copy = Find(serial);
    if (copy)
        copies_.erase(copies_.begin() + (copy - copies_.data()));
    return copy != nullptr;
}

void CardCollection::ClearCollection()
{
    copies_.clear();
    PaperCounts.clear();
}

bool CardCollection::SetFlag(uint32_t serial, CopyFlag flag, bool on)
{
    const CardCopy* const copy = Find(serial);
    if (!copy || bool(copy->Flags & flag) == on)
        return false;
    copies_[copy - copies_.data()].Flags ^= flag;
    return true;
}

void CardCollection::ClearFlag(CopyFlag flag)
{
    for (CardCopy& copy : copies_)
        copy.Flags &= ~flag;
}

void CardCollection::TieToCopies(ValdrinCardList& list, CopyFlag flag, bool any_printing)
{
    for (ValdrinCardEntry& entry : list.Entries)
        if (entry.SerialID == 0)
            FindMeASerialNumber(entry, flag);
    if (any_printing)
        SubOwnedCardsWithSameName(list, flag);
}

void CardCollection::FindMeASerialNumber(ValdrinCardEntry& entry, CopyFlag flag)
{
    const auto free_copy = std::ranges::find_if(copies_, [&](const CardCopy& copy) {
        return copy.CardID == entry.CardID && !(copy.Flags & flag);
    });
    if (free_copy == copies_.end())
        return;
    free_copy->Flags |= flag;
    entry.SerialID = free_copy->Serial;
}

void CardCollection::SubOwnedCardsWithSameName(ValdrinCardList& list, CopyFlag flag)
{
    NameTokens tokens;
    std::map<int, std::deque<ValdrinCardEntry*>> waiting; // by name token
    for (ValdrinCardEntry& entry : list.Entries)
        if (entry.SerialID == 0 && tokens.Of(entry.CardID))
            waiting[tokens.Of(entry.CardID)].push_back(&entry);

    for (auto copy = copies_.begin(); copy != copies_.end() && !waiting.empty(); ++copy) {
        const auto same_name = waiting.find(tokens.Of(copy->CardID));
        if (copy->Flags & flag || same_name == waiting.end())
            continue;
        copy->Flags |= flag;
        same_name->second.front()->SerialID = copy->Serial;
        same_name->second.pop_front();
        if (same_name->second.empty())
            waiting.erase(same_name);
    }
}

void CardCollection::ClearMySerialNumberFlag(ValdrinCardEntry& entry)
{
    SetFlag(entry.SerialID, CopyInDeck, false);
    entry.SerialID = 0;
}

Bytes CardCollection::Encoded() const
{
    ByteWriter file;
    file.U32(file_version).U32(uint32_t(copies_.size()));
    for (const CardCopy& copy : copies_)
        file.U32(copy.Serial).U32(copy.CardID).U32(copy.IsForTrade());
    return file.Written();
}

Result<std::vector<CardCopy>> DecodeCopies(ByteView bytes)
{
    ByteReader file(bytes);
    if (const Result<Done> head = ReadHead(file, copy_size); !head)
        return Error{head.Reason()};
    std::vector<CardCopy> copies;
    for (uint32_t last_serial = 0; file.Left() > 0; last_serial = copies.back().Serial) {
        copies.push_back({file.U32(), file.I32(), uint8_t(file.U32() ? CopyForTrade : 0)});
        if (copies.back().Serial <= last_serial)
            return Error{"its serial numbers are out of order"};
    }
    return copies;
}

Result<std::map<int, uint32_t>> DecodePaperCounts(ByteView bytes)
{
    ByteReader file(bytes);
    if (const Result<Done> head = ReadHead(file, paper_count_size); !head)
        return Error{head.Reason()};
    std::map<int, uint32_t> counts;
    while (file.Left() > 0) {
        const int card_id = file.I32();
        if (const uint32_t count = file.U32())
            counts[card_id] += count;
    }
    return counts;
}

CollectionSums CalcLocalCollectionSums(const CardCollection& collection)
{
    CollectionSums sums = {.Digest = collection.Digest()};
    for (const CardCopy& copy : collection.Copies()) {
        sums.LowestSerial = std::min(sums.LowestSerial, int32_t(copy.Serial));
        sums.HighestSerial = std::max(sums.HighestSerial, int32_t(copy.Serial));
    }
    return sums;
}
