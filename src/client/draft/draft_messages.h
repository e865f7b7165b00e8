#pragma once

// What a draft room hears from its own parts and boxes.
enum DraftMessage {
    MessageDraftCardClicked = 0x40000064,  // P1 its place in the pick area, P2 with Ctrl
    MessageDraftTableClicked = 0x40000065, // beside the cards
    MessageDraftResign = 0x40000066,
    MessageDraftResignYes = 0x40000068,
    MessageDraftShowPicks = 0x4000006A, // P1 by the button, not by the stack
    MessageCallHeads = 0x4000006B,
    MessageCallTails = 0x4000006C,
    MessagePickFirst = 0x4000006D,
    MessagePickSecond = 0x4000006E,
    MessageDraftCancellationSeen = 0x400F4277,
};
