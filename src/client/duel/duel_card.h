#pragma once

#include "client/card_views/card_window.h"

class PlayAreaWindow;
class ValdrinCardWindow;
struct GridCard;

// Who hears what the player does with the cards of a table.
class CardListener {
public:
    virtual void CardPointedAt(ValdrinCardWindow& card) = 0;
    virtual void CardPressed(ValdrinCardWindow& card, ButtonEventType type) = 0;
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
};

// One card on a duel's table, or a half of one. It lives until its zone's next layout, so nobody
// keeps one: what must last goes by the thing's id.
class ValdrinCardWindow : public CardWindow {
public:
    ValdrinCardWindow(PlayAreaWindow& zone, const GridCard& card, int size);

    PlayAreaWindow& ZoneWindow;

    // Its cell, and its place in that pile from 0.
    int GridColumn = -1, GridRow = -1, GridDepth = 0;
    int HostId = -1; // the thing that it stands beside

    // The card that it is a half of, or itself.
    ValdrinCardWindow& Whole();

    // What a state says of one of its halves.
    void ReplaceHalf(const AttrList& half);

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
