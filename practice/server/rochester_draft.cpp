#include "base/random_numbers.h"
#include "practice/server/draft_server.h"

#include <utility>

using namespace std::chrono_literals;

namespace practice {

namespace {

constexpr auto time_for_an_answer = 60s, time_for_a_pick = 20s;
constexpr auto time_for_the_toss = 2500ms, thought = 1000ms, pause = 2000ms;

class RochesterDraft : public DraftServer {
public:
    RochesterDraft(Server& server, std::shared_ptr<GameLine> line)
        : DraftServer(server, std::move(line))
    {
    }

private:
    void Begin() override { Ask(PacketCoinFlipQuestion, PacketCoinFlipCall); }

    void Ask(PacketKind question, PacketKind answer)
    {
        question_ = {question, answer};
        ShowPresent();
        Later(time_for_an_answer, [this, answer] { Answer(answer, false); });
    }

    // The player may choose however the coin falls.
    void Answer(PacketKind answer, bool yes) override
    {
        if (!question_ || answer != question_->second)
            return;
        NextStep();
        question_.reset();
        if (answer == PacketCoinFlipCall) {
            Line->Send(Packet(PacketCoinFlipResult).U32(RangeRand(2)));
            Later(
                time_for_the_toss, [this] { Ask(PacketPickFirstQuestion, PacketPickFirstAnswer); });
        } else {
            first_seat_ = yes ? OwnSeat : OwnSeat + 1;
            LayOutPack();
        }
    }

    void LayOutPack()
    {
        cards_ = OpenPack(pack_ / NSeats);
        AnnouncePack(pack_ + 1, cards_);
        taken_ = 0;
        last_picker_ = NoSeat;
        BeginTurn();
    }

    // The turn goes round the table and back again, in the second round the other way first. Each
    // pack begins one seat further on.
    int PickerOf(int pick) const
    {
        if (pick >= int(cards_.size()))
            return NoSeat;
        const bool going_back = pick / NSeats % 2 == 1, second_round = pack_ / NSeats == 1;
        const int along = pack_ + (going_back ? NSeats - 1 - pick % NSeats : pick % NSeats);
        return (first_seat_ + (second_round ? NSeats - along % NSeats : along)) % NSeats;
    }

    void BeginTurn()
    {
        NextStep();
        const int picker = PickerOf(taken_);
        if (picker == NoSeat)
            Later(thought, [this] { EndPack(); });
        else if (picker == OwnSeat)
            Offer(cards_, time_for_a_pick);
        else
            Later(thought, [this] { Take(FirstCardOf(cards_)); });
        ShowPresent();
    }

    void ShowPresent() override
    {
        if (question_)
            return Line->Send(Packet(question_->first));
        if (cards_.empty())
            return;
        Line->Send(WriteRochesterTable({
            .Pack = PackNow(cards_),
            .CurrentPicker = PickerOf(taken_),
            .NextPicker = PickerOf(taken_ + 1),
            .LastPicker = last_picker_,
            .MyTurn = PlayerIsAsked(),
            .LastPicks = last_picks_,
        }));
    }

    int PacksLeft() const override { return Rounds * NSeats - 1 - pack_; }

    void TakeForPlayer(size_t place) override
    {
        Picks.push_back(cards_[place].CardID);
        if (PickerOf(taken_ + 1) == NoSeat)
            Line->Send(WriteDraftPickResult({Picks, Picks.back()}));
        Take(place);
    }

    void Take(size_t place)
    {
        last_picker_ = PickerOf(taken_++);
        last_picks_[last_picker_] = std::exchange(cards_[place], {}).CardID;
        BeginTurn();
    }

    void EndPack()
    {
        if (pack_ + 1 == Rounds * NSeats)
            return Finish();
        Line->Send(Packet(PacketDraftHold));
        Later(pause, [this] {
            Line->Send(Packet(PacketDraftRelease));
            ++pack_;
            LayOutPack();
        });
    }

    std::optional<std::pair<PacketKind, PacketKind>> question_; // that is open, and its answer
    int first_seat_ = 0, pack_ = 0;
    std::vector<DraftCard> cards_;
    int taken_ = 0, last_picker_ = NoSeat;
    std::array<int, DraftSeats> last_picks_{};
};

} // namespace

std::shared_ptr<DraftServer> NewRochesterDraft(Server& server, std::shared_ptr<GameLine> line)
{
    return std::make_shared<RochesterDraft>(server, std::move(line));
}

} // namespace practice
