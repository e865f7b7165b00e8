#pragma once

#include "base/bytes.h"

// The types of all packets. "Out" is what the client sends, "in" what it gets. They travel on the
// line to the login server, unless that to a game or draft server is named. Their fields stand
// where they are read or written.
// clang-format off
enum PacketKind : uint16_t {
    PacketLogIn = 1, // out: name and password digest
    PacketLoginAck = 2, // in: the log-in is accepted; the player's account
    PacketUserListRequest = 5, // out: an administrator asks who is logged in
    PacketUserListStart = 6, // in: that list begins anew
    PacketUserListEntry = 7, // in: one of its users
    PacketAcknowledge = 8, // in: so many packets have arrived
    PacketAcknowledgeAnswer = 9, // out: and so many here
    PacketCreateAccount = 10, // out: an administrator makes an account
    PacketKick = 14, // out: a moderator throws a user out
    PacketClanRequest = 16, // both: a user asks for a new clan
    PacketClanApprove = 17, // out: the new clan may be founded
    PacketAddBuddy = 18, // out: a user joins the buddy list
    PacketRemoveBuddy = 19, // out: a user leaves it
    PacketClanDecline = 25, // out: the new clan is refused, with a reason
    PacketClanPromote = 26, // out: a member becomes captain
    PacketClanAccept = 27, // out: yes to an invitation
    PacketClanDrop = 28, // both: a member leaves or is dropped
    PacketJoinGameServer = 29, // out, game and draft: the first packet of a player; the key follows
    PacketServerStatusRequest = 32, // out: an administrator asks how the servers are
    PacketGameServerListStart = 33, // in: that list begins anew
    PacketGameServerListEntry = 34, // in: one of its servers
    PacketClanInvite = 35, // both: an invitation to a clan
    PacketClanReject = 36, // out: no to an invitation
    PacketIgnoreList = 37, // both: all blocked users
    PacketClanMessage = 38, // out: a captain's words to the clan
    PacketBlockUser = 39, // out: one more blocked user
    PacketCreateGame = 40, // out: a new game or challenge, with the deck
    PacketJoinGame = 43, // out: a seat at a game, with the deck
    PacketShowFirstTab = 43, // in: the main window goes to its first tab
    PacketHandoff = 44, // in: where a game or draft is played
    PacketNotice = 47, // in: a text for a message box
    PacketGameTableStatus = 49, // in: who waits at a game's table
    PacketStartGame = 50, // out: the host starts the game
    PacketGameState = 53, // in, game: a state of the duel, or a piece of one
    PacketYield = 54, // out, game: go on without an answer
    PacketLeaveSystemChat = 56, // out: its window was closed
    PacketSwapSeats = 57, // out: two seats at a waiting table
    PacketCancelGame = 58, // both, all lines: a game is left, refused or called off
    PacketGameOver = 59, // in, game: the results; login line too
    PacketConcedeGame = 60, // out, game: this game of the match
    PacketPromptAnswer = 61, // out, game: a button of the prompt bar, or a choice
    PacketGameSound = 62, // in, game: a sound, played at once
    PacketGamePreferences = 63, // out, game: background, turn stops and yields
    PacketTeamInvite = 64, // both: an invitation to a team
    PacketWatchGame = 66, // out: also an administrator's request to restore one
    PacketStopWatching = 67, // out, game: the watcher leaves
    PacketJoinAsWatcher = 70, // out, game: the first packet of a watcher; the line stays plain
    PacketChannelUsers = 72, // in, all lines: who is on a chat channel
    PacketRoomContents = 73, // in: a state of the room, or a piece of one
    PacketChallenge = 74, // in: another player's challenge
    PacketDeckNotLegal = 75, // in: why a deck was refused
    PacketSetAvatar = 76, // out: the player's figure
    PacketChangePassword = 77, // out: the new digest and the current one
    PacketTeamInviteAnswer = 80, // out: yes or no to an invitation
    PacketChangeRoom = 81, // both: the player goes to another room
    PacketDraftPick = 83, // out, draft: the card that the player takes
    PacketDraftPack = 84, // in, draft: a booster to pick from
    PacketDraftTableStatus = 85, // in, draft: who is still picking, and which way packs go
    PacketNameTeam = 86, // out: the team's name
    PacketResignTeam = 87, // out: the player leaves the team
    PacketDatabaseQueue = 88, // in: how many entries wait, for administrators
    PacketDraftPickedCard = 90, // in, draft: a card that the player has drafted
    PacketDraftPickResult = 91, // in, draft: all picks so far
    PacketCollectionMismatch = 93, // in: the stored collection is wrong; a whole one follows
    PacketCardsAdded = 94, // in: copies join a collection
    PacketOpenObject = 94, // out: open a pack or another digital object
    PacketCardsRemoved = 95, // in: copies leave the collection
    PacketPurchaseObject = 96, // out: buy one object
    PacketCreateTournament = 98, // out: a new tournament or league
    PacketLimitedCards = 99, // in: the pool to build a sealed or draft deck from
    PacketDraftNothing = 102, // in, draft: has no effect
    PacketLoadingCollection = 103, // in: progress of the log-in
    PacketReplayGame = 104, // out: a recorded game or a tutorial
    PacketReplayStep = 105, // out, game: the next state
    PacketReplayNextTurn = 106, // out, game: the first state of the next turn
    PacketStopReplaying = 108, // out, game: the viewer leaves
    PacketResumeGame = 109, // out: go on with an adjourned game
    PacketResumeQuestion = 110, // in: the opponent wants to
    PacketAdjourn = 111, // both, game: finish the game later; login line too
    PacketGameListRequest = 112, // out: the digest of the stored list of the player's games
    PacketGameListPart = 113, // in: some of those games
    PacketBye = 119, // in: no opponent this round
    PacketRatings = 120, // in: the rating lists as one text
    PacketResign = 121, // out: give up a match, draft or tournament
    PacketCloseDeckEditor = 122, // in: deck building for a game is over
    PacketDamageAssignment = 123, // out, game: how combat damage is divided
    PacketRochesterTable = 124, // in, draft: the cards that lie open
    PacketUndo = 125, // out, game: take the last action back
    PacketDraftHold = 126, // in, draft: the draft pauses
    PacketDraftRelease = 127, // in, draft: and goes on
    PacketGameListComplete = 130, // in: all of the player's games have come
    PacketGameListChange = 131, // in: one of them is new or has ended
    PacketTradeMarks = 135, // both: which copies are for trade
    PacketTradeRequest = 137, // both: a player wants to trade
    PacketTradeClosed = 138, // both: the trade is declined or over
    PacketDraftReservePick = 139, // out, draft: the card to take when time runs out
    PacketTournamentStatus = 141, // in: state and time of a tournament
    PacketSubmitDeck = 142, // out: the deck built from a pool
    PacketDeckTimeUp = 142, // in: submit the deck now
    PacketTradeAccept = 143, // out: yes to a request
    PacketTradeState = 144, // both: the copies on the table, and who has confirmed
    PacketPaymentRequest = 145, // in: what an event costs
    PacketPayment = 146, // out: the copies that pay, or none
    PacketTradeCacheCheck = 147, // both: the digest of what is stored of a partner's cards
    PacketPrizeOffer = 148, // in: what prize points can buy
    PacketPrizeChoice = 149, // out: what the player takes
    PacketCollectionSums = 150, // out: the digest of the stored collection
    PacketBuddyStatusRequest = 151, // out: asks for the buddy list
    PacketBuddyStatus = 152, // in: the buddies and where they are
    PacketBuddyMessage = 153, // out: a message for an absent buddy
    PacketDeleteMessage = 154, // out: a stored message has been dealt with
    PacketStoredMessage = 155, // in: a message that somebody left
    PacketDraftClose = 156, // in, draft: the draft is over
    PacketServerQuestion = 158, // in: a question; yes resigns
    PacketChatSound = 159, // in, all lines: a sound in a chat
    PacketDraftPicksList = 160, // in, draft: replaces the picks
    PacketDrawOffer = 161, // both: an intentional draw: the offer or the answer
    PacketDraftStartPack = 162, // in, draft: the next round of boosters
    PacketOldChatMacro = 164, // in, game: a canned line, in the older layout
    PacketDeleteTournament = 165, // out: by an administrator
    PacketRoomItemAction = 166, // out: a click on a thing whose meaning the server knows
    PacketVoiceData = 167, // both: speech
    PacketRoomButton10 = 168, // out: the three buttons whose meaning the server knows
    PacketRoomButton11 = 169,
    PacketRoomButton12 = 170,
    PacketLoginServerListStart = 173, // in: that list begins anew, for administrators
    PacketLoginServerListEntry = 174, // in: one of its servers
    PacketRedirect = 175, // in: log in at another server
    PacketServersBusy = 177, // in: try again later
    PacketVoiceChatRequest = 178, // out: the player wants to talk to a user
    PacketVoiceChatStarted = 179, // in: the partner is there
    PacketVoiceChatEnded = 181, // both: one side hangs up
    PacketSetProfile = 182, // out: the profile's texts or its privacy bits
    PacketProfileRequest = 183, // out: asks for a user's profile
    PacketPersonalStats = 184, // in: that profile
    PacketGameListRefresh = 188, // out: asks for changes in the player's games
    PacketInactionWarning = 189, // in, game: act soon, or lose
    PacketMute = 191, // out: a moderator silences a user
    PacketTeamDeckState = 195, // both: a member's deck and sideboard
    PacketTeamDeckInfo = 196, // in: the members who build together
    PacketCardAction = 197, // out, game: an action with its targets and mana
    PacketCoinFlipQuestion = 199, // in, draft: heads or tails?
    PacketCoinFlipCall = 200, // out, draft: the answer
    PacketCoinFlipResult = 201, // in, draft: how the coin fell
    PacketPickFirstQuestion = 202, // in, draft: will the winner pick first?
    PacketPickFirstAnswer = 203, // out, draft: the answer
    PacketAdminLog = 204, // in: a piece of the administrators' log
    PacketTeamLandSwap = 205, // both: the lands that a member has added
    PacketLoginAccepted = 206, // in: progress of the log-in
    PacketLogOut = 207, // out: also the report that a game server cannot be reached
    PacketKeepAlive = 209, // out, game and draft: every ten seconds
    PacketFeatureMatch = 210, // out: an administrator features a game
    PacketFinishTournament = 211, // out: by an administrator
    PacketRevealCard = 212, // in, game: a player shows a card
    PacketReconnect = 213, // out: the same session on a new connection
    PacketReconnected = 214, // in: the session goes on
    PacketChat = 218, // both, all lines: a line on a channel
    PacketSystemChat = 220, // in: opens a chat window
    PacketLoginComplete = 221, // in: time for the first requests
    PacketChatMacro = 222, // both, game: a canned line
    PacketLeftGame = 223, // in, game: the player only watches from now on
    PacketClockReport = 224, // out, game: once a minute
    PacketFunctionKey = 227, // out, game: its number
    PacketStringTableSize = 228, // out: how many string constants the client has
    PacketCloseDraft = 229, // in: a draft's window goes
    PacketDeleteClan = 230, // out: by an administrator
    PacketEncryptionKey = 0xFFFF, // both: the public value of the key exchange
};
// clang-format on

// A new packet, with the writer behind its header: Packet(PacketResign).U32(game_id).
inline ByteWriter Packet(PacketKind type)
{
    ByteWriter packet;
    packet.At(10).U16(type);
    return packet;
}
