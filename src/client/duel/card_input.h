#pragma once

#include "client/duel/duel_card.h"

#include <optional>

class CardActions;
class CardPreviewWindow;
class TableZones;

// What the mouse does with the cards of a duel's table, and the marks that it leaves on them. These
// go by thing ids, since the cards' windows don't last.
class CardInput final : public CardListener {
public:
    CardInput(TableZones& zones, CardPreviewWindow& preview, CardActions& actions)
        : zones_(zones), preview_(preview), actions_(actions)
    {
    }

    void CardPointedAt(ValdrinCardWindow& card) override;
    void CardPressed(ValdrinCardWindow& card, ButtonEventType type) override;
    void CardClicked(ValdrinCardWindow& card, int x, int y, unsigned modifiers) override;
    void CardRightPressed(ValdrinCardWindow& card, int x, int y, unsigned modifiers) override;
    void CardsWereLaidOut(PlayAreaWindow& zone) override;

    // Around a layout of the table: a card that is held down stays so if it keeps its place.
    void NotePressedCard();
    void RestorePressedCard();

private:
    struct Press {
        int ThingID;
        int X, Y; // on the screen
    };

    void PutMarksOn(ValdrinCardWindow& card) const;

    TableZones& zones_;
    CardPreviewWindow& preview_;
    CardActions& actions_;
    std::optional<int> pointed_at_; // until another is
    std::optional<Press> press_;
};
