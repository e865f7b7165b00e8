#pragma once

#include "base/bytes.h"
#include "client/unsent_line.h"
#include "session/game_server_handoff.h"

#include <memory>
#include <string>

class DraftWindow;
class RealTCPConnection;
struct GUIMessage;

// What the rest of the client does with the player's drafts. A tournament has one room at most.
// Main thread only.

// Or null.
DraftWindow* FindDraft(uint32_t tournament_id);

// After the join: opens its tab, whose chat goes on with the line.
void OpenDraft(
    const GameServerHandoffPacket& handoff, std::unique_ptr<RealTCPConnection> connection,
    const UnsentLine& line);

// In each pass of the main loop.
void HandleDraftPackets();

// By its game or its tournament. False when that has no room. With a reason the room stays until
// the player has read it.
bool CancelDraft(uint32_t id, const std::string& reason);

// The tournament's cards have come, so its room goes if it is still there. Gives what the player
// was typing in it.
UnsentLine LeaveDraftForDeckBuilding(uint32_t tournament_id);

void CloseDraft(const GUIMessage& message);
void HandleCloseDraftPacket(ByteView packet);

// For the session's end.
void CloseAllDrafts();
