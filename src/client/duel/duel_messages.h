#pragma once

// What the parts of a duel's table tell the duel window.
enum DuelMessage {
    // From the prompt bar: P1 the answer (question.h), P2 its value.
    MessagePromptAnswered = 0x400F4240,
    // From a status panel: P1 the PanelItem or the bit of a kind of mana, P2 the seat.
    MessagePanelPressed = 0x400F4241,
    MessagePanelRightPressed = 0x400F4243,
    // P1 the zone's number.
    MessageOpenGraveyard = 0x400F4253,
    // From the last box of a game.
    MessageResultsSeen = 0x400F4268,
    MessageCancellationSeen = 0x400F4277,
};

// What GUIObjectType says of the table's windows, beside the bits of mana and the cards' type.
enum PanelItem { GraveyardItem = 0x406, FaceItem = 0x407 };
