#include "client/purchase/payment_demand.h"

#include "card_views/card_collection.h"
#include "cards/card_database.h"
#include "net/packet_types.h"

#include <algorithm>
#include <optional>
#include <unordered_map>

namespace {

constexpr size_t pairs_on_side = 4, pair_size = 8, description_size = 512;

// Cards of one kind pay for each other.
struct Kind {
    int NameToken;
    int CardID; // only where there is no token

    bool operator==(const Kind&) const = default;
};

std::optional<Kind> KindOf(int card_id)
{
    const AttrList& card = FindCardByTextureNumber(card_id);
    if (card.empty())
        return std::nullopt;
    const int token = GetAttrValue(ATTR_NAME_TOKEN, 0, card);
    return Kind{token, token ? 0 : card_id};
}

// False when it has too many objects.
bool ReadSide(ByteReader pairs, PaymentSide& side)
{
    while (const uint32_t count = pairs.U32()) {
        if (count > MostObjectsOnSide - side.size())
            return false;
        side.insert(side.end(), count, {.CardID = pairs.I32()});
    }
    return true;
}

// The objects of one side and kind that have no serial yet, the first one last.
struct Wanted {
    Kind Of;
    std::vector<DemandedObject*> Objects;
};

void AddWanted(PaymentSide& side, std::vector<Wanted>& all)
{
    std::vector<Wanted> own;
    for (auto object = side.rbegin(); object != side.rend(); ++object) {
        object->Serial = 0;
        const std::optional<Kind> kind = KindOf(object->CardID);
        if (!kind)
            continue;
        const auto same = std::ranges::find(own, *kind, &Wanted::Of);
        (same == own.end() ? own.emplace_back(*kind) : *same).Objects.push_back(&*object);
    }
    all.insert(all.end(), own.begin(), own.end());
}

} // namespace

PaymentDemand ReadPaymentDemand(ByteReader packet)
{
    PaymentDemand demand = {.RequestId = packet.At(12).U32()};
    for (PaymentSide& side : demand.Sides)
        demand.IsTooLarge |= !ReadSide(packet.Part(pairs_on_side * pair_size), side);
    demand.RequestByte = packet.U8();
    demand.Description = packet.Text(description_size - 1);
    return demand;
}

void CheckPayment(PaymentDemand& demand, const CardCollection& collection)
{
    std::vector<Wanted> wanted;
    for (PaymentSide& side : demand.Sides)
        AddWanted(side, wanted);

    std::unordered_map<int, std::optional<Kind>> kinds; // there are many copies of few cards
    for (const CardCopy& copy : collection.Copies()) {
        const auto [kind, is_new] = kinds.try_emplace(copy.CardID);
        if (is_new)
            kind->second = KindOf(copy.CardID);
        for (auto& [of, objects] : wanted) {
            if (kind->second == of && !objects.empty()) {
                objects.back()->Serial = copy.Serial;
                objects.pop_back();
            }
        }
    }
}

bool PaysFor(int card_id, int demanded_id)
{
    const std::optional<Kind> kind = KindOf(demanded_id);
    return kind && kind == KindOf(card_id);
}

std::vector<int> MissingObjects(const PaymentSide& side)
{
    std::vector<int> card_ids;
    for (const DemandedObject& object : side)
        if (!object.Serial)
            card_ids.push_back(object.CardID);
    return card_ids;
}

ByteWriter PaymentPacket(const PaymentDemand& demand, const PaymentSide& side)
{
    const size_t count = MissingObjects(side).empty() ? side.size() : 0;
    ByteWriter packet = Packet(PacketPayment).U32(demand.RequestId);
    for (size_t i = 0; i < MostObjectsOnSide; ++i)
        packet.U32(i < count ? side[i].Serial : 0);
    return packet.U8(uint8_t(count)).U8(demand.RequestByte).At(148);
}
