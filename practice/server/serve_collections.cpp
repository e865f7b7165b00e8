#include "practice/server/serve_collections.h"

#include "base/text_format.h"
#include "practice/server/practice_server.h"
#include "practice/server/residents.h"

#include <algorithm>

namespace practice {

namespace {

constexpr uint32_t serials_for_each_user = 1'000'000;

uint8_t MarksOfNewCopies(uint32_t owner_id)
{
    return FindResident(owner_id) ? CopyForTrade : 0;
}

} // namespace

std::vector<CardCopy> OfferOf(const CardCollection& collection)
{
    std::vector<CardCopy> offer;
    std::ranges::copy_if(collection.Copies(), std::back_inserter(offer), &CardCopy::IsForTrade);
    return offer;
}

Collections::Collections(Server& server) : Subject(server)
{
    On(PacketCollectionSums, &Collections::CheckSums);
    On(PacketOpenObject, &Collections::Open);
    On(PacketTradeMarks, &Collections::SetMarks);
}

// The residents' too: made anew, they would deal out copies that players have had from them.
void Collections::Remember(ByteWriter& memory) const
{
    for (const auto& [user_id, owner] : owners_) {
        const Bytes cards = owner.Cards.Encoded();
        memory.U32(user_id).U32(owner.LastSerial).U32(uint32_t(cards.size())).Raw(cards);
    }
}

void Collections::Recall(ByteReader memory)
{
    while (memory.Ok() && memory.Left() > 0) {
        const uint32_t user_id = memory.U32();
        Owner& owner = owners_[user_id];
        owner.LastSerial = memory.U32();
        if (auto copies = DecodeCopies(memory.Raw(memory.U32()))) {
            for (CardCopy& copy : *copies)
                copy.Flags |= MarksOfNewCopies(user_id);
            owner.Cards.AddNewCardsToCollection(*copies);
        }
    }
}

std::vector<CardCopy> Collections::Owner::NewCopies(std::span<const int> card_ids, uint8_t flags)
{
    std::vector<CardCopy> copies;
    for (const int card_id : card_ids)
        copies.push_back({++LastSerial, card_id, flags});
    return copies;
}

Collections::Owner& Collections::OwnerOf(uint32_t user_id)
{
    const auto [place, is_new] = owners_.try_emplace(user_id);
    Owner& owner = place->second;
    if (is_new)
        owner.LastSerial = user_id * serials_for_each_user;
    const bool is_resident = FindResident(user_id);
    if (is_resident ? owner.Cards.Copies().empty() : is_new) {
        const std::vector<CardCopy> copies = owner.NewCopies(
            is_resident ? Stock.CollectorsCards() : Stock.StartingCards(),
            MarksOfNewCopies(user_id));
        owner.Cards.AddNewCardsToCollection(copies);
        if (is_resident)
            OfferHasChanged({user_id, copies});
    }
    return owner;
}

std::vector<CardCopy>
Collections::Give(uint32_t user_id, std::span<const int> card_ids, uint32_t game_id)
{
    const std::vector<CardCopy> copies = OwnerOf(user_id).NewCopies(card_ids);
    HandOver(user_id, copies, game_id);
    return copies;
}

void Collections::HandOver(uint32_t user_id, std::vector<CardCopy> copies, uint32_t game_id)
{
    for (CardCopy& copy : copies)
        copy.Flags = MarksOfNewCopies(user_id);
    OwnerOf(user_id).Cards.AddNewCardsToCollection(copies);
    if (const User* const user = server_.FindUser(user_id))
        SendCards(*user, {.Flags = AddedCards::AreNew, .GameID = game_id, .Copies = copies});
    if (FindResident(user_id))
        OfferHasChanged({user_id, copies});
}

std::vector<CardCopy> Collections::Take(uint32_t user_id, std::span<const uint32_t> serials)
{
    CardCollection& cards = OwnerOf(user_id).Cards;
    std::vector<CardCopy> taken;
    TradeMarks withdrawn = {.UserID = user_id};
    for (const uint32_t serial : serials) {
        const CardCopy* const copy = cards.Find(serial);
        if (!copy)
            continue;
        taken.push_back({serial, copy->CardID});
        if (copy->IsForTrade())
            withdrawn.Copies.push_back(taken.back());
        cards.RemoveCardFromCollection(serial);
    }
    OfferHasChanged(withdrawn);
    OwnerOf(user_id); // a resident who has none left gets new ones

    const User* const user = server_.FindUser(user_id);
    for (const std::span<const CardCopy> portion : InPortions(taken)) {
        ByteWriter packet = Packet(PacketCardsRemoved).U8(uint8_t(portion.size())).At(16);
        for (const CardCopy& copy : portion)
            packet.U32(copy.Serial);
        if (user)
            server_.Send(*user, packet);
    }
    return taken;
}

void Collections::SendCards(const User& user, const AddedCards& cards)
{
    auto portions = InPortions(cards.Copies);
    portions.resize(std::max<size_t>(portions.size(), 1));
    for (const std::span<const CardCopy> portion : portions) {
        ByteWriter packet = Packet(PacketCardsAdded);
        packet.U8(uint8_t(portion.size())).U8(cards.Flags);
        packet.At(16).U32(cards.OwnerID).U32(cards.GameID);
        server_.Send(user, WriteCopies(packet, portion));
    }
}

bool Collections::IsStored(
    const User& user, std::string_view what, const CardCollection& truth, const MD5Digest& stored)
{
    const bool is_right = stored == truth.Digest();
    server_.WriteLog(SPrintF(
        "%s: the stored %s is %s, %d cards are sent", user.Name, what, is_right ? "right" : "wrong",
        is_right ? 0 : truth.Copies().size()));
    return is_right;
}

void Collections::CheckSums(User& user, ByteReader packet)
{
    const CardCollection& cards = Of(user.ID);
    if (IsStored(user, "collection", cards, packet.At(20).Array<16>()))
        return;
    server_.Send(user, Packet(PacketCollectionMismatch));
    SendCards(user, {.Copies = cards.Copies()});
    for (const ByteWriter& marks : TradeMarksPackets({.Copies = OfferOf(cards)}))
        server_.Send(user, marks);
}

void Collections::Open(User& user, ByteReader packet)
{
    const uint32_t serial = packet.U32();
    const CardCopy* const pack = Of(user.ID).Find(serial);
    const std::vector<int> content = pack ? Stock.OpenPack(pack->CardID) : std::vector<int>();
    if (content.empty())
        return server_.SendNotice(
            user, "That is nothing that you can open. Packs hold cards; a ticket pays the entry to "
                  "an event.");
    Take(user.ID, {&serial, 1});
    Give(user.ID, content);
}

void Collections::SetMarks(User& user, ByteReader packet)
{
    const std::optional<TradeMarks> marks = ReadTradeMarks(packet);
    if (!marks)
        return;
    CardCollection& cards = OwnerOf(user.ID).Cards;
    TradeMarks changed = {.UserID = user.ID};
    for (const CardCopy& copy : marks->Copies)
        if (cards.SetFlag(copy.Serial, CopyForTrade, copy.IsForTrade()))
            changed.Copies.push_back(*cards.Find(copy.Serial));
    OfferHasChanged(changed);
}

} // namespace practice
