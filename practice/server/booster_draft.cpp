#include "base/random_numbers.h"
#include "practice/server/draft_server.h"

#include <algorithm>

using namespace std::chrono_literals;

namespace practice {

namespace {

constexpr auto time_for_a_pick = 30s;
constexpr auto time_to_pass = 500ms;
constexpr int shortest_thought = 1500, longest_thought = 7000; // milliseconds

// Nobody keeps the player waiting: when he has picked, so have the others.
class BoosterDraft : public DraftServer {
public:
    BoosterDraft(Server& server, std::shared_ptr<GameLine> line)
        : DraftServer(server, std::move(line))
    {
    }

private:
    void Begin() override
    {
        status_.PassesUp = round_ % 2 == 0;
        packs_.clear();
        for (int seat = 0; seat < NSeats; ++seat)
            packs_.push_back(OpenPack(round_));
        AnnouncePack(round_ + 1, packs_[OwnSeat]);
        LetAllThink();
    }

    void LetAllThink()
    {
        NextStep();
        Offer(packs_[OwnSeat], time_for_a_pick);
        for (int seat = 0; seat < NSeats; ++seat) {
            status_.Busy[seat] = true;
            const int thought = shortest_thought + RangeRand(longest_thought - shortest_thought);
            if (seat != OwnSeat)
                Later(platform::milliseconds(thought), [this, seat] { NoteDone(seat); });
        }
        ShowPresent();
    }

    void NoteDone(int seat)
    {
        status_.Busy[seat] = false;
        Line->Send(WriteDraftTableStatus(status_));
    }

    void ShowPresent() override
    {
        Line->Send(WriteDraftTableStatus(status_));
        if (PlayerIsAsked())
            Line->Send(WriteDraftPack(PackNow(packs_[OwnSeat])));
    }

    int PacksLeft() const override { return Rounds - 1 - round_; }

    void TakeForPlayer(size_t place) override
    {
        NextStep();
        const DraftCard card = packs_[OwnSeat][place];
        Picks.push_back(card.CardID);
        Line->Send(Packet(PacketDraftPickedCard).U32(card.CardID).U32(card.Serial));
        NoteDone(OwnSeat);
        for (int seat = 0; seat < NSeats; ++seat)
            packs_[seat].erase(packs_[seat].begin() + (seat == OwnSeat ? place : 0));
        Later(time_to_pass, [this] { Pass(); });
    }

    void Pass()
    {
        std::ranges::rotate(packs_, status_.PassesUp ? packs_.end() - 1 : packs_.begin() + 1);
        if (!packs_[OwnSeat].empty())
            LetAllThink();
        else if (++round_ < Rounds)
            Begin();
        else
            Finish();
    }

    int round_ = 0;
    std::vector<std::vector<DraftCard>> packs_; // by seat
    DraftTableStatusPacket status_;
};

} // namespace

std::shared_ptr<DraftServer> NewBoosterDraft(Server& server, std::shared_ptr<GameLine> line)
{
    return std::make_shared<BoosterDraft>(server, std::move(line));
}

} // namespace practice
