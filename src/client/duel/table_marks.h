#pragma once

#include "client/duel/flights.h"
#include "client/duel/number_field.h"

#include <functional>
#include <set>

class GUINumberGadget;
class TableZones;
class ValdrinCardWindow;

// What is put on the cards and faces of a duel's table: frames, shade and number fields. All goes
// by thing ids and seats, and comes back on the new windows after each layout.
class TableMarks {
public:
    TableMarks(const Seating& seats, TableZones& zones) : seats_(seats), zones_(zones) {}

    // Each of these shows at once.

    void PointAt(int thing_id);                      // until another is
    bool SetDropTarget(std::optional<int> thing_id); // true when it is another than before
    void SetLifted(std::optional<PlacedCard> card);  // its place stays empty
    void SetExtraMana(const ManaAmounts& mana);

    // While there is an offer, all that isn't legal is dark. A graveyard with something to choose
    // is lit, and open for so long unless its pile is large enough.
    struct Offer {
        std::set<int> Legal, Chosen;
        bool ForDrag = false; // then actions in graveyards don't count
    };
    void SetOffer(std::optional<Offer> offer);

    using FieldChanged = std::function<void(int thing, int value)>;
    void SetFields(std::vector<NumberField> fields, FieldChanged changed);

    // After a layout: of the whole table, and of one zone.
    void PutOnTable();
    void PutOn(ValdrinCardWindow& card) const;

private:
    enum class PopOpen { No, FromTaskBar, FromHiding };

    bool IsDark(const ValdrinCardWindow& card) const;
    bool GraveyardIsOffered(int seat) const;
    const NumberField* FieldFor(int thing) const;
    GUINumberGadget* UpdatedGadget(GUINumberGadget* gadget, const NumberField* field) const;
    void PutOnCards() const;
    void PutOnPanels() const;
    void OpenGraveyard(int seat);
    void PutGraveyardBack(int seat);

    const Seating& seats_;
    TableZones& zones_;

    std::optional<int> pointed_at_, drop_target_;
    std::optional<PlacedCard> lifted_;
    ManaAmounts extra_mana_{};
    std::optional<Offer> offer_;
    std::vector<NumberField> fields_;
    FieldChanged field_changed_;
    std::array<PopOpen, MostSeats> popped_open_{};
};
