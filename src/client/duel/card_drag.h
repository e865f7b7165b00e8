#pragma once

#include "client/duel/flights.h"
#include "gui/gui_object.h"

#include <set>

class CardActions;
class CardPreviewWindow;
class CardWindow;
class GameScript;
class InvisibleWindow;
class TableMarks;
class TableZones;
class ValdrinCardWindow;

// Dragging a card of a duel: onto a target, into play, onto its graveyard, or to another place in
// the hand. What follows the pointer is a small likeness, which holds the mouse; the card's own
// window is only hidden, and may come and go with the layouts meanwhile.
class CardDrag {
public:
    CardDrag(
        GUIObject& duel, const Seating& seats, TableZones& zones, TableMarks& marks,
        InvisibleWindow& overlay, CardPreviewWindow& preview, CardActions& actions,
        GameScript& script)
        : duel_(duel), seats_(seats), zones_(zones), marks_(marks), overlay_(overlay),
          preview_(preview), actions_(actions), script_(script)
    {
    }

    // These get places on the screen. The second is for the card that holds the mouse.
    void Press(int x, int y);
    void Pull(ValdrinCardWindow& card, int x, int y);

    bool IsOn() const { return dragged_; }

    // For each state. A card that was played by a drop has lain there until now, and flies on.
    void End();

    // A card whose drop leaves several actions to choose from lies there while its menu is open.
    void MenuAnswered(bool played);

private:
    class DraggedCard;

    struct HotSpot {
        enum { Nothing, TargetCard, Player, PlayArea, Graveyard, HandCard, OwnHand } Kind = Nothing;
        int Thing = -1;                    // or the seat
        ValdrinCardWindow* Card = nullptr; // of a target
    };

    void Lift(ValdrinCardWindow& card, const CardWindow& actor);
    void Move(int x, int y);
    void Drop(int x, int y, unsigned modifiers);
    void PutBack();
    void ClearMarks();

    HotSpot OverHotSpot(int x, int y) const;
    HotSpot OverCard(ValdrinCardWindow& card) const;
    HotSpot OverGraveyard(int seat) const;
    bool IsOwnHand(const Zone& zone) const;

    void TellScript(const HotSpot& spot);
    void Play(uint32_t flag, unsigned modifiers);
    void Aim(const HotSpot& spot, int x, int y, unsigned modifiers);
    void OfferMenu(int x, int y, unsigned modifiers, std::optional<int> target);
    void Rearrange(std::optional<int> neighbour);
    std::optional<int> NeighbourInHand(int x) const;
    PlacedCard AsDropped(const Zone* in) const;

    GUIObject& duel_;
    const Seating& seats_;
    TableZones& zones_;
    TableMarks& marks_;
    InvisibleWindow& overlay_;
    CardPreviewWindow& preview_;
    CardActions& actions_;
    GameScript& script_;

    int press_x_ = 0, press_y_ = 0;

    // From the beginning of a drag on:
    GUIRef<CardWindow> dragged_; // with the attributes of the card or half whose actions count
    PlacedCard home_{};
    int pressed_part_ = -1; // the card, or the half of it that was pressed
    int shown_actions_ = 0;
    std::set<int> drag_targets_;
    bool was_played_ = false;
};
