#pragma once

// The commands that the lobby screen gets: from its menu, from the room and from its own windows.
// Those of other subjects stand in client/window_messages.h.
enum LobbyMessage {
    // From a picture or text. P1 the game's type, P2 the join flag, P3 the RoomItem.
    MessageJoinByPicture = 2,
    // From a row or the Join button. P1 the game, P2 its type.
    MessageJoinByRow = 0x4000045E,

    // From the room's buttons and pictures.
    MessageNewGame = 0x40000006,
    MessageNewTournament = 0x4000000B,
    MessageNewClan = 13,
    MessageClanMessage = 14,

    // From the windows of client/games.
    MessageNewGameDone = 0x40000005,
    MessageShowGameTable = 0x40000008, // P1 the game
    MessageChallengeDone = 0x40000009,
    MessageChallengeUser = 0x4000000A, // P1 his id, P3 his name, a std::string

    // From the menu.
    MessageOpenSettings = 0x4000006B,
    MessageMyGames = 0x40000451,
    MessageHome = 0x400F426E,
    MessageBack = 0x400F426F,
    MessageLobbyHelp = 0x400F4243,
    MessageLogOut = 0x40000467,
    MessageLogOutConfirmed = 0x40000468,
};
