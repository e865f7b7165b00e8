#pragma once

#include "base/bytes.h"

struct GUIMessage;

// What the login server says to the lobby. Before the player is signed in there is none to hear it.

void HandleRoomContentsPacket(ByteView packet);
void HandleRoomChangedPacket(ByteView packet);

// Who is in a room may come before its state does: makes the room's chat, which then takes the
// packet.
void MakeChatOfListedRoom(ByteView user_list);

// The table of a game that waits for players, which has a waiting room.
void HandleGameTableStatusPacket(ByteView packet);
void HandleShowFirstTabPacket(ByteView packet);

// Asks the player whether he joins a team, and tells the server his answer.
void HandleTeamInvitePacket(ByteView packet);
void AnswerTeamInvite(const GUIMessage& answer);
