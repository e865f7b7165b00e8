#pragma once

#include "client/draft/draft_packets.h"

#include <optional>
#include <string_view>

// The rules of a draft, without windows. Packets, clicks and the clock change a DraftState, and
// each change says what its room has to do about it. The views only read it.

struct DraftSequel {
    struct Flight {
        int CardID;
        int Place; // in the pick area
        int Seat;
    };

    std::optional<uint32_t> Pick, Reserve; // serials to tell the server
    std::optional<Flight> Fly;
    bool Chirp = false;
};

class DraftState {
public:
    static constexpr size_t MostReserves = 3;

    // The number of seats is brought to 1 to 8. The test player picks by itself.
    DraftState(bool rochester, int seats, bool picks_by_itself = false);

    const bool Rochester; // all pick in turn from one open pack; else boosters go round
    const int NSeats;

    std::vector<DraftCard> Offer;    // by their places in the pick area
    std::vector<DraftCard> Reserves; // the first choice first
    std::vector<int> Picks;          // card ids
    uint32_t Token = 0;              // of the offer; a pick gives it back
    int PicksMade = 0, PacksLeft = 0;

    int TimeLeft = 0;     // ticks
    bool Blink = false;   // the frame is red just now
    bool Ticking = false; // the countdown is heard

    std::optional<DraftTableStatusPacket> Status; // of a booster draft, once the server has told it

    // Of a Rochester draft
    int CurrentPicker = 0, NextPicker = 1; // or NoSeat
    std::array<int, DraftSeats> LastPicks{};
    bool MyTurn = false, OnHold = false;

    bool MayPick() const { return !Rochester || (MyTurn && !OnHold); }
    int TickVolume() const; // 0 to 127

    // From the server
    [[nodiscard]] DraftSequel TakePack(const DraftPackPacket& pack);
    [[nodiscard]] DraftSequel TakeTable(const RochesterTablePacket& table);
    [[nodiscard]] DraftSequel TakeResult(const DraftPickResultPacket& result);
    void TakeStatus(const DraftTableStatusPacket& status);
    void TakePickedCard(int card_id);
    void SetHold(bool hold);

    // From the player
    [[nodiscard]] DraftSequel Click(DraftCard card, bool with_ctrl);
    void ClearReserves() { Reserves.clear(); }

    // Every half second. False when there is nothing new to see or hear.
    bool CountDown();

private:
    void BeginOffer(const DraftPackPacket& pack);
    uint32_t Pick(uint32_t serial);
    void ToggleReserve(DraftCard card);
    std::optional<uint32_t> PreparedPick() const;
    std::optional<DraftSequel::Flight> FlightOf(size_t place, int seat) const;
    int SeatOrNone(int seat) const { return seat >= 0 && seat < NSeats ? seat : NoSeat; }

    const bool picks_by_itself_;
    bool was_my_turn_ = false;   // by the last table: the card that goes from it is the player's
    int own_pick_seat_ = NoSeat; // the last table's picker
};

// The card ids of the second and third booster, by the set codes at the end of a format's name. 0
// for one that it doesn't tell.
std::array<int, 2> LaterPacksOf(std::string_view format_name);
