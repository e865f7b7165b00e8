#pragma once

#include "client/duel/table_layout.h"
#include "client/duel/zones.h"

#include <vector>

class CardListener;
class GUIObject;
class InPlayWindow;
class PlayAreaWindow;
class ValdrinCardWindow;

// The zones of a duel with their windows, which it makes children of the duel window. It knows
// which of them are shown, and where.
class TableZones {
public:
    TableZones(GUIObject& duel, const Seating& seats, CardListener& listener);

    const std::vector<PlayAreaWindow*>& PlayAreas() const { return windows_; }
    const std::vector<InPlayWindow*>& InPlayAreas() const { return in_play_; } // by seat
    PlayAreaWindow& Window(ZoneKind kind, int seat = 0) const;
    bool IsShown(ZoneKind kind, int seat = 0) const; // whether or not the duel's tab is

    // The cards of all zones that are shown, without halves. They last until the next layout.
    std::vector<ValdrinCardWindow*> AllCards() const;

    // The first of them that shows the thing and is no link copy; or null.
    ValdrinCardWindow* FindCardWindow(int thing_id) const;

    // These show from the next layout on.
    void TakeThings(const std::vector<ValdrinThing>& things, int turn);
    void SetLocalTapped(int thing_id); // before the server says so
    void ShowLocalHand();
    void RearrangeHand(int thing_id, std::optional<int> beside); // else to its end

    bool OffersAnAction() const;
    void OpenGraveyard(int zone_number);
    void OfferPiles(bool offered); // their Select buttons

    // Until the next state; or null.
    const ValdrinThing* FindThing(int thing_id) const;

    // The steps of the table's layout: what it needs to know, the windows' places, and, when the
    // cards have theirs, the piles' last cards into view.
    std::array<std::optional<int>, MostSeats> HandCards() const;
    void Place(const TableLayout& layout);
    void ScrollPilesToTheirEnds();

private:
    void AddWindow(const Zone& zone);
    void AddFrame(PlayAreaWindow* window);
    void UpdateDynamicWindowStates(int turn);
    void PlacePopUps(int seat, const TableLayout& layout);
    void PlaceSelectPiles(const SeatLayout& local);

    GUIObject& duel_;
    const Seating& seats_;
    CardListener& listener_;
    Zones zones_;
    std::vector<PlayAreaWindow*> windows_; // in the order of the zones
    std::vector<InPlayWindow*> in_play_;
};
