#pragma once

#include <optional>
#include <string_view>

struct TurnStep;

// Something that the player is about to do on the table.
struct TableInput {
    enum Kind {
        CardClick, // that would take its only action
        CardMenu,  // is to open
        MenuEntry, // Value: the action's number in its card, from 1
        CardLift,
        DropToPlay, // into play, or on the graveyard
        DropOnCard, // Value: that thing
        DropOnSelf,
        DropOnOpponent,
        PanelPress, // Value: the item
        BarButton,  // Value: its answer
    };

    Kind What;
    int On = 0; // the card's thing, or the panel's seat
    int Value = 0;

    // Of a split card also the half's thing.
    int OnHalf = On, ValueHalf = Value;
};

// What a duel asks of a script that leads the player through it. This class answers for a game that
// has none. What a script keeps from the player for a while stands in Seating. Main thread only.
class GameScript {
public:
    virtual ~GameScript() = default;

    virtual void Start() {} // when the duel's window has joined its game

    // False when the script forbids the input, or has taken it for itself.
    virtual bool LetsPass(const TableInput&) { return true; }

    // What may let it go on.
    virtual void TakeStep(const TurnStep&) {}
    virtual void HearChatLine(std::string_view) {}
    virtual void SkipToNextTurn() {}

    virtual std::optional<int> HandCardSize() const { return {}; } // else as the player has it

    virtual void PlaceArrows() {} // whenever something on the table may have moved
    virtual void DrawArrows() const {}
};
