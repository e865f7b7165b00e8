#pragma once

#include "card_views/card_window.h"
#include "client/game_script.h"

class PlayAreaWindow;
class ValdrinCardWindow;
struct GridCard;
struct PlacedCard;

// Who hears what the player does with the cards of a table.
class CardListener {
public:
    virtual void CardPointedAt(ValdrinCardWindow& card) = 0;
    // True when the card may take the mouse, for a click or a drag. Places are on the screen.
    virtual bool CardPressed(ValdrinCardWindow& card, ButtonEventType type, int x, int y) = 0;
    virtual void CardPulled(ValdrinCardWindow& card, int x, int y) = 0;

    // These get places in the card.
    virtual void CardClicked(ValdrinCardWindow& card, int x, int y, unsigned modifiers) = 0;
    virtual void CardRightPressed(ValdrinCardWindow& card, int x, int y, unsigned modifiers) = 0;

    // The zone's card windows are new, and bare of marks.
    virtual void CardsWereLaidOut(PlayAreaWindow& zone) = 0;

protected:
    ~CardListener() = default;
};

// More bits of CardFlags, and the table's names for some.
enum DuelCardFlag : uint32_t {
    CardIsLinkCopy = CWF_TRANSLUCENT,
    CardIsPointedAt = CWF_GREEN_FRAME,
    CardIsDropTarget = CWF_YELLOW_FRAME,
};

// One card on a duel's table, or a half of one. It lives until its zone's next layout, so nobody
// keeps one: what must last goes by the thing's id.
class ValdrinCardWindow : public CardWindow {
public:
    ValdrinCardWindow(PlayAreaWindow& zone, const GridCard& card, int size);

    static constexpr int Shadow = 4;

    PlayAreaWindow& ZoneWindow;

    // Its cell, and its place in that pile from 0.
    int GridColumn = -1, GridRow = -1, GridDepth = 0;
    int HostId = -1; // the thing that it stands beside

    // The card that it is a half of, or itself.
    ValdrinCardWindow& Whole();

    // What a state says of one of its halves.
    void ReplaceHalf(const AttrList& half);

    PlacedCard Placed() const;

    // On its way to its place it shows only where it is drawn in flight.
    bool IsInFlight = false;
    void DrawInFlight(const Area& frame); // on the screen

    void Draw(int x, int y) override;
    void DoMouseMovement(int x, int y, unsigned modifiers) override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    void MouseIsOverYou(int x, int y) override;
    int GUIObjectType(int, int) override { return PlayableCardType; }

protected:
    ~ValdrinCardWindow() override = default;
    std::string AdditionalHelpText() const override;
    CardWindow* MakeNewCardWindow() override { return new ValdrinCardWindow(ZoneWindow); }
    bool IsInStackedZone() const override;

private:
    explicit ValdrinCardWindow(PlayAreaWindow& zone);
};

// For the script of the game.
TableInput InputOn(TableInput::Kind what, ValdrinCardWindow& card);
