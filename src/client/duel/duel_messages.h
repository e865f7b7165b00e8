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
    // From the prompt bar: it has other buttons. P1 the question's flags.
    MessageQuestionChanged = 0x400F4290,
    // From the turn bar: P1 the stop's bit, P2 whether it is the player's own turn.
    MessageStopClicked = 0x400F4291,
    // From a seat's area: P1, P2 the place in the duel window.
    MessageOpenGameMenu = 0x400F4292,
    // From the game menu and its boxes.
    MessageStopWatching = 0x4000C73C,
    MessageStopReplaying = 0x4000C73D,
    MessageOpenDisplayPreferences = 0x400F4245,
    MessageOpenGamePreferences = 0x400F4269,
    MessageAskToConcedeGame = 0x400F4256,
    MessageAskToConcedeMatch = 0x400F4270,
    MessageConcedeGame = 0x400F4274,
    MessageConcedeMatch = 0x400F4271,
    MessageOpenGameHelp = 0x400F4308,
    // From the replay's buttons, through the prompt bar.
    MessageReplayPlay = 0x400F42D6,
    MessageReplayStop = 0x400F42D7,
    MessageReplayStep = 0x400F42D8,
    MessageReplayNextTurn = 0x400F42D9,
};

// The UserValue of a menu whose target is the duel window.
enum DuelMenuKind { GameMenuKind, CardMenuKind };

// What GUIObjectType says of the table's windows, beside the bits of mana and the cards' type.
enum PanelItem { GraveyardItem = 0x406, FaceItem = 0x407 };
