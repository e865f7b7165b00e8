#pragma once

#include "gui/toolkit_messages.h"

// What the parts of a deck editor tell it.
enum EditorMessage {
    // From a card or a row. P1, P2 the pointer on the screen, P3 the DeckEditCardWindow or the
    // TextLine. A panel that passes one on puts itself in as P4; a land's has none.
    MessageCardDoubleClicked = MessageLineDoubleClicked,
    MessageCardDragged = MessagePointerMovedInBox, // P1, P2 where it was pressed
    MessageCardRightPressed = 0x4000C35B,
    MessageCardPointedAt = 0x4000C35C, // or its row is selected

    // From a view, likewise with its panel.
    MessageViewPressed = 0x40000C3A,
    MessageViewChanged = 0x400026B3, // its mode or its piles
    MessageOpenDisplayPreferences = 0x4000C374,

    // From the drag container to what it is let go over: P1, P2 the lead card's upper left corner
    // on the screen, P3 that card, P4 the container. Handled when the cards are taken. A panel
    // that passes it on puts itself in as P3.
    MessageCardsDropped = MessagePointerReleasedInBox,

    // To a game's editor: send the deck as it is.
    MessageSubmitDeck = 0x40000293,
};

// Pixels by which the pointer moves with the button held before a drag begins.
constexpr int DragDistance = 4;
