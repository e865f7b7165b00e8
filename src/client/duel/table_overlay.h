#pragma once

#include "client/duel/effect_arrows.h"
#include "client/duel/flights.h"
#include "gui/gui_object.h"

class TableZones;
class ValdrinCardWindow;

// Draws what crosses the windows of a duel's table: cards in flight, and the arrows of the card
// that is pointed at. It has no size and takes no input.
//
// As a child of the duel window it lies over the table and under the pop-up zones. What concerns a
// card in one of those is a second layer, which the duel window has drawn after all its children.
class InvisibleWindow : public GUIObject {
public:
    InvisibleWindow(const Seating& seats, const TableZones& zones);

    // Before the zones get them.
    void TakeThings(const std::vector<ValdrinThing>& things);

    // Around a layout of the table.
    void RememberPlaces();
    void BeginFlights();

    // At the next layout the card flies from where the player has let go of it.
    void NoteDrop(const PlacedCard& card) { flights_.NoteDrop(card); }

    const std::vector<Flight>& CardsInFlight() const { return flights_.UnderWay(); }
    void LandAll();

    void PointAt(int thing_id);
    void FollowDrag(GUIObject* dragged) { dragged_ = dragged; } // the card pointed at
    const std::vector<DrawArrow>& Arrows() const { return arrows_; }

    enum class Layer { Front, Top };
    void DrawLayer(Layer layer) const;

    void Draw(int, int) override { DrawLayer(Layer::Front); }
    void Animate() override;

protected:
    ~InvisibleWindow() override = default;

private:
    std::optional<Area> OriginOf(const ValdrinCardWindow& card, int zone_number) const;
    void ShowFlights(bool shown);
    std::optional<ArrowEnd> WhereIs(int thing_or_seat) const;
    void UpdateArrows();
    void DrawFieldsAgain() const;

    const Seating& seats_;
    const TableZones& zones_;

    Flights flights_;
    std::vector<GUIRef<ValdrinCardWindow>> cards_; // of the last layout, as the flights count them
    Area area_;                                    // the first seat's, at that layout

    EffectArrows links_;
    std::optional<int> pointed_at_;
    GUIRef<GUIObject> dragged_;
    std::vector<DrawArrow> arrows_;
};
