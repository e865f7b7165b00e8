#pragma once

#include "client/unsent_line.h"
#include "session/game_server_handoff.h"

#include <optional>

// Games and drafts run on other servers. From the login server's hand-off until the line to such a
// server stands, the hand-off is pending here; then a new window gets the line, and takes the place
// of the game's waiting room or deck editor. Connecting never blocks. When it takes long the player
// sees a countdown, and when it fails he is told.
//
// Main thread only.

// The login server hands the player off.
void HandleHandoffPacket(ByteView packet);

// Begins to connect, unless a hand-off for this game is pending. A window that has lost its line
// names a wall-clock time to wait for, so that a server that hangs up at once is not flooded, and
// what the player was typing in it.
void StartHandOff(
    const GameServerHandoffPacket& packet, int64_t not_before = 0,
    std::optional<UnsentLine> typed = {});

bool HandoffPlayerAlreadyInList(uint32_t game_id);

// Ends the hand-offs of a game or tournament, with their lines and countdowns.
void KillTimedEventWithThisGameID(uint32_t id);

// For the main loop, at least twice a second.
void AdvanceHandOffs();

// For the session's end.
void EndAllHandOffs();

// Whether packets to game and draft servers go out without waiting for more.
extern bool UseSetSocketOpt;
