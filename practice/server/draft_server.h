#pragma once

#include "client/draft/draft_packets.h"
#include "practice/server/card_stock.h"
#include "practice/server/serve_handoffs.h"

namespace practice {

// One player's draft, on his line. All other seats take the first card after a moment. This class
// has what both kinds share: chat, picks, the clock and the end.
class DraftServer : public std::enable_shared_from_this<DraftServer> {
public:
    virtual ~DraftServer() = default;

    const std::shared_ptr<GameLine> Line;
    std::vector<int> Picks; // the player's

    bool PicksAreTimed = true; // set it before he joins

    std::function<void()> Finished = [] {}; // after the last pick
    void Close();
    bool IsOver() const { return is_over_; }

protected:
    DraftServer(Server& server, std::shared_ptr<GameLine> line);

    virtual void Begin() = 0;
    virtual void ShowPresent() = 0; // to a player who comes back
    virtual int PacksLeft() const = 0;
    virtual void TakeForPlayer(size_t place) = 0;    // of the offer
    virtual void Answer(PacketKind, bool /*yes*/) {} // to a question

    // The cards of the first, second or third booster.
    std::vector<DraftCard> OpenPack(int round);
    void AnnouncePack(int number, const std::vector<DraftCard>& pack);

    // Begins a new step, with a token of its own: what was to happen later in the last one is
    // forgotten.
    void NextStep();
    void Later(platform::nanoseconds time, std::function<void()> action);

    // In this step the player may pick from these, which must stay. When the time is up he gets his
    // reserve or the first. If he has left, the time begins anew when he comes back. For his first
    // pick he has a minute more, and is told so. Without a limit no card is taken for him.
    void Offer(const std::vector<DraftCard>& cards, platform::seconds time);
    bool PlayerIsAsked() const { return offer_ != nullptr; }
    DraftPackPacket PackNow(const std::vector<DraftCard>& cards) const;

    void Finish();

    static constexpr int Rounds = 3;
    const int NSeats, OwnSeat;

private:
    void Joined();
    void Received(ByteView packet);
    void StartClock();
    std::optional<size_t> PlaceOf(uint32_t serial) const;

    Server& server_;
    const CardStock stock_;
    bool has_begun_ = false, is_over_ = false;
    uint32_t token_ = 0, last_serial_ = 0, reserve_ = 0;
    const std::vector<DraftCard>* offer_ = nullptr;
    platform::seconds time_{}; // for this pick
    platform::nanoseconds deadline_{};
    bool is_missed_ = false; // the deadline, by a player who was silent
};

std::shared_ptr<DraftServer> NewBoosterDraft(Server& server, std::shared_ptr<GameLine> line);
std::shared_ptr<DraftServer> NewRochesterDraft(Server& server, std::shared_ptr<GameLine> line);

size_t FirstCardOf(const std::vector<DraftCard>& cards); // their number when all are taken

ByteWriter WriteDraftPack(const DraftPackPacket& pack);
ByteWriter WriteRochesterTable(const RochesterTablePacket& table);
ByteWriter WriteDraftTableStatus(const DraftTableStatusPacket& status);
ByteWriter WriteDraftPickResult(const DraftPickResultPacket& result);
ByteWriter WriteDraftPicksList(const std::vector<int>& picks);

} // namespace practice
