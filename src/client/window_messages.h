#pragma once

// The messages between windows of different subjects: who sends them to whom, and what their values
// are. Those of the toolkit stand in gui/toolkit_messages.h.
enum WindowMessage {
    // To the outer window.

    // From the download window and its error report.
    MessageShowDownloadErrors = 0x2695,
    MessageCloseDownloadErrors = 0x2698,
    // From the boxes of messages between buddies. P1 the other user, P4 what was typed.
    MessageDeleteStoredMessage = 0x4000759A,
    MessageRespondToStoredMessage = 0x4000759B,
    MessageSendBuddyMessage = 0x4000759D,

    // To the main window.

    // From the menu of another user. P1 his id, P3 his name, a std::string with markup.
    MessageChallengeUser = 0x4000000A,
    // From a deck selection window. P4 that window.
    MessageDeckBrowse = 0x4000000D,
    MessageDeckChosen = 0x4000000E,
    MessageDeckSelectionClosed = 0x4000000F,
    // From the question whether to drop from a tournament. P1 the tournament.
    MessageDropConfirmed = 0x4000138B,
    // From the boxes that ask the player into a game. P1 the game, P2 its type.
    MessageAcceptChallenge = 0x40007531,    // P3 the box
    MessageRejectGame = 0x40007532,         // P3 the box or null, P4 the excuse or null
    MessageRetryWithOtherDeck = 0x40007533, // P3 the join flag
    MessageAcceptResume = 0x40007534,
    // From the box of a trade request. P1 who asks.
    MessageAcceptTrade = 0x40007594,
    MessageDeclineTrade = 0x40007596,
    // From a duel, a deck editor and the boxes about an intentional draw. P1 the game, P3 the box.
    MessageOfferDraw = 0x4000C741,
    MessageDrawNo = 0x4000C742,
    MessageDrawYes = 0x4000C744,
    // From the settings, after the change.
    MessageKeywordShadingChanged = 0x4000EA66,
    MessageCardTextsChanged = 0x400F4248, // flavor text, wording or abbreviations
    MessageDisplayPreferencesChanged = 0x400F424C,
    MessageNextBackground = 0x400F424D,
    MessagePreviousBackground = 0x400F424E,
    MessageGamePreferencesChanged = 0x400F426D, // goes on to every duel
    MessageCardFontChanged = 0x400F427A,
    MessageSpreadsheetFontChanged = 0x400F427B,
    MessageDeckEditorCardSizeChanged = 0x400F427E,
    // A draft has ended or lost its line. P1 its tournament.
    MessageCloseDraft = 0x400F4309,
    // The server's question: the player says yes. P1 the question's number.
    MessageServerQuestionYes = 0x400F430A,
    // From an invitation to a clan. P1 the clan.
    MessageAcceptClan = 0x400F430C,
    MessageDeclineClan = 0x400F430D,
    // From an invitation to a team. P1 who invites, P2 the event.
    MessageAcceptTeam = 0x400F4319,
    MessageDeclineTeam = 0x400F431A,
    // From the store button.
    MessageOpenStore = 0x400F4320,

    // To the lobby.

    // From a waiting room: its picture was clicked. P1 the game.
    MessageShowGameTable = 0x40000008,
    // From the windows for a new clan's name and a message to the clan: SendText is due.
    MessageNewClanOkay = 0x4000046C,
    MessageClanMessageOkay = 0x40000474,

    // To a duel or a game's deck editor, from the question whether to adjourn. Yes also asks for
    // it.
    MessageAdjournYes = 0x4000C73E,
    MessageAdjournNo = 0x4000C73F,

    // From a chat panel to its parent: the name of a card was clicked. P1 the card id.
    MessageCardNameClicked = 0x400F42DC,
    // Likewise: a line that a user has written, or his name in the list. P1 his id.
    MessageChatUserClicked = 0x400F42DD,
};

// The kinds of dialog boxes that stay after their answer (SimpleDialog::KeepOpen).
enum KeptDialog {
    KeptChallenge = 1, // also outlives the cancellation of its game
    KeptDrawOffer,
};
