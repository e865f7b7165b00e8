#pragma once

#include "base/bytes.h"
#include "client/unsent_line.h"
#include "session/game_server_handoff.h"

#include <memory>
#include <string>

class GUIUnFramedChatBox;
class RealTCPConnection;
class ValdrinPlayWindow;
struct GUIMessage;

// What the rest of the client does with the player's duels. Main thread only.

// Before the join: false, and the game is cancelled, when no table can be built for it.
bool CheckDuelSeats(const GameServerHandoffPacket& handoff);

// After the join: opens its tab, whose chat goes on with the line.
ValdrinPlayWindow* OpenDuel(
    const GameServerHandoffPacket& handoff, std::unique_ptr<RealTCPConnection> connection,
    const UnsentLine& line);

// The first window of a game, or null.
ValdrinPlayWindow* FindDuel(uint32_t game_id);
bool DuelIsReplayed(uint32_t game_id);

// Another game of the same match has a window.
bool MatchIsBeingPlayed(uint32_t game_id);

// Before the game is opened again: closes the table that still shows how it ended.
void CloseFinishedDuel(uint32_t game_id);

// The login server ends a game. False when that has no window. With a reason the window stays until
// the player has read it.
bool CancelDuel(uint32_t game_id, const std::string& reason);
bool ShowDuelResults(uint32_t game_id, ByteView game_over_packet);

// In each pass of the main loop: before the events, and after them.
void HandleDuelPackets();
void UpdateDuelLifeAnimations();

// When the preferences have changed.
void SendDuelPreferences(const GUIMessage& message);
void ApplyDuelDisplayPreferences(const GUIMessage& message);

// Every tutorial hears each chat line. False when the panel is that of one which shows none now.
bool TutorialsPassChatLine(const GUIUnFramedChatBox& panel, std::string_view line);
bool TutorialMutesChat(const GUIUnFramedChatBox& panel);

// For the session's end.
void CloseDuelLines();
