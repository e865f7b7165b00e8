#include "client/draft/draft_state.h"

#include "cards/attributes.h"
#include "cards/play_formats.h"

#include <algorithm>

namespace {

constexpr int half_a_second = 32, last_seconds = 350; // ticks
constexpr int loudest = 127;

// Words in small letters leave only their capitals, and these run into the next word.
std::vector<std::string> CapitalWords(std::string_view name)
{
    std::vector<std::string> words(1);
    int skipped = 0;
    for (const char c : name) {
        const bool is_filler = c == ',' || (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9');
        if (is_filler || (c == ' ' && skipped >= 2)) {
            ++skipped;
            continue;
        }
        skipped = 0;
        if (c == ' ')
            words.emplace_back();
        else
            words.back() += c;
    }
    return words;
}

} // namespace

std::array<int, 2> LaterPacksOf(std::string_view format_name)
{
    const std::vector<std::string> words = CapitalWords(format_name);
    const auto pack = [&](size_t word) {
        return word < words.size() ? GetPackIDByName(words[word], ATTR_BOOSTER_PACK) : 0;
    };
    return {pack(1), pack(2)};
}

DraftState::DraftState(bool rochester, int seats, bool picks_by_itself)
    : Rochester(rochester), NSeats(std::clamp(seats, 1, DraftSeats)),
      PacksLeft(rochester ? 3 * NSeats - 1 : 0), picks_by_itself_(picks_by_itself)
{
}

int DraftState::TickVolume() const
{
    return std::clamp(loudest - TimeLeft / 10, 0, loudest);
}

void DraftState::BeginOffer(const DraftPackPacket& pack)
{
    Token = pack.Token;
    TimeLeft = pack.TimeLeft;
    PacksLeft = pack.PacksLeft;
    PicksMade = pack.PicksMade;
    Blink = Ticking = false;
    for (const DraftCard& card : pack.Cards)
        if (Offer.size() < CardsInAPack)
            Offer.push_back(card);
}

DraftSequel DraftState::TakePack(const DraftPackPacket& pack)
{
    BeginOffer(pack);
    DraftSequel sequel = {.Chirp = true};
    if (picks_by_itself_ && !pack.Cards.empty())
        sequel.Pick = Pick(pack.Cards.front().Serial);
    return sequel;
}

DraftSequel DraftState::TakeTable(const RochesterTablePacket& table)
{
    CurrentPicker = own_pick_seat_ = SeatOrNone(table.CurrentPicker);
    NextPicker = SeatOrNone(table.NextPicker);
    LastPicks = table.LastPicks;

    // The last pick shows only in how this table differs from the one before.
    DraftSequel sequel = {.Chirp = table.MyTurn};
    const auto [before, now] =
        std::ranges::mismatch(Offer, table.Pack.Cards, {}, &DraftCard::CardID, &DraftCard::CardID);
    if (before != Offer.end() && now != table.Pack.Cards.end() && before->IsThere()) {
        sequel.Fly = FlightOf(before - Offer.begin(), SeatOrNone(table.LastPicker));
        if (was_my_turn_)
            Picks.push_back(before->CardID);
    }

    MyTurn = was_my_turn_ = table.MyTurn;
    Offer.clear();
    BeginOffer(table.Pack);
    std::erase_if(Reserves, [this](const DraftCard& reserve) {
        return !std::ranges::count(Offer, reserve.Serial, &DraftCard::Serial);
    });
    if (const auto serial = PreparedPick(); serial && MyTurn)
        sequel.Pick = Pick(*serial);
    return sequel;
}

std::optional<uint32_t> DraftState::PreparedPick() const
{
    if (picks_by_itself_)
        for (const DraftCard& card : Offer)
            if (card.Serial != 0)
                return card.Serial;
    return Reserves.empty() ? std::nullopt : std::optional(Reserves.front().Serial);
}

std::optional<DraftSequel::Flight> DraftState::FlightOf(size_t place, int seat) const
{
    if (!Rochester || seat == NoSeat || place >= Offer.size() || !Offer[place].IsThere())
        return {};
    return {{Offer[place].CardID, int(place), seat}};
}

DraftSequel DraftState::TakeResult(const DraftPickResultPacket& result)
{
    Reserves.clear();
    Picks = result.Picks;
    was_my_turn_ = Ticking = false;
    if (!Rochester)
        return {.Chirp = !Picks.empty()};

    if (own_pick_seat_ != NoSeat)
        LastPicks[own_pick_seat_] = result.OwnPick;
    const auto picked = std::ranges::find(Offer, result.OwnPick, &DraftCard::CardID);
    const DraftSequel sequel = {.Fly = FlightOf(picked - Offer.begin(), own_pick_seat_)};
    Offer.clear();
    CurrentPicker = NextPicker = NoSeat;
    TimeLeft = 0;
    Blink = false;
    return sequel;
}

void DraftState::TakeStatus(const DraftTableStatusPacket& status)
{
    if (!Rochester)
        Status = status;
}

void DraftState::TakePickedCard(int card_id)
{
    Blink = Ticking = false;
    if (Rochester)
        return;
    Picks.push_back(card_id);
    Offer.clear();
}

void DraftState::SetHold(bool hold)
{
    OnHold = hold;
    if (hold)
        Ticking = false;
}

DraftSequel DraftState::Click(DraftCard card, bool with_ctrl)
{
    if (with_ctrl && (!Rochester || MyTurn)) {
        if (!Reserves.empty() && Reserves.front().Serial == card.Serial)
            return {};
        Reserves = {card};
        return {.Reserve = card.Serial};
    }
    if (!MayPick()) {
        ToggleReserve(card);
        return {};
    }
    MyTurn = false;
    return {.Pick = Pick(card.Serial)};
}

// The rest of a booster is passed on at once. An open table stays until the server shows the next.
uint32_t DraftState::Pick(uint32_t serial)
{
    if (!Rochester) {
        Offer.clear();
        Blink = Ticking = false;
    }
    return serial;
}

void DraftState::ToggleReserve(DraftCard card)
{
    const auto held = std::ranges::find(Reserves, card.Serial, &DraftCard::Serial);
    if (held != Reserves.end())
        Reserves.erase(held);
    else if (Reserves.size() < MostReserves)
        Reserves.push_back(card);
}

bool DraftState::CountDown()
{
    if (TimeLeft <= 0 || Offer.empty())
        return false;
    TimeLeft -= half_a_second;
    if (TimeLeft >= last_seconds)
        return false;
    Ticking = true;
    Blink = !Blink && (!Rochester || MyTurn);
    return true;
}
