#pragma once

#include "base/bytes.h"

struct GUIMessage;

// What the login server says to the lobby. Before the player is signed in there is none to hear it.

void HandleRoomContentsPacket(ByteView packet);
void HandleRoomChangedPacket(ByteView packet);

// Asks the player whether he joins a team, and tells the server his answer.
void HandleTeamInvitePacket(ByteView packet);
void AnswerTeamInvite(const GUIMessage& answer);
