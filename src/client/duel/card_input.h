#pragma once

#include "client/duel/duel_card.h"

#include <optional>

class CardActions;
class CardDrag;
class CardPreviewWindow;
class Choosing;
class GameLine;
class InvisibleWindow;
class TableMarks;

// What the mouse does with the cards of a duel's table.
class CardInput final : public CardListener {
public:
    CardInput(
        const GameLine& line, CardPreviewWindow& preview, TableMarks& marks,
        InvisibleWindow& overlay, CardActions& actions, Choosing& choosing, CardDrag& drag)
        : line_(line), preview_(preview), marks_(marks), overlay_(overlay), actions_(actions),
          choosing_(choosing), drag_(drag)
    {
    }

    void CardPointedAt(ValdrinCardWindow& card) override;
    bool CardPressed(ValdrinCardWindow& card, ButtonEventType type, int x, int y) override;
    void CardPulled(ValdrinCardWindow& card, int x, int y) override;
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

    const GameLine& line_;
    CardPreviewWindow& preview_;
    TableMarks& marks_;
    InvisibleWindow& overlay_;
    CardActions& actions_;
    Choosing& choosing_;
    CardDrag& drag_;
    std::optional<Press> press_; // while a card is held down
    Press last_press_{};
};
