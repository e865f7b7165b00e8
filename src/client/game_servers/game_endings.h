#pragma once

#include "base/bytes.h"

#include <string>

// The ways in which a game or draft ends from outside its window, and what goes with it. Main
// thread only.

// Ends all that belongs to a game. With a reason, the player is told. It may destroy the window
// that calls it.
void CancelGameByID(uint32_t game_id, const std::string& reason = "");

void HandleCancelGamePacket(ByteView packet);
void HandleGameOverPacket(ByteView packet);
void HandleByePacket(ByteView packet);
