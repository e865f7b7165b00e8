#pragma once

#include "base/bytes.h"

struct GUIMessage;

// Messages that the login server keeps for a user until he signs in and deletes or answers them.
// Main thread only.

// These ask the player for the text. The name is markup.
void PostNewBuddyMessage(std::string_view name, uint32_t user_id);
void PostNewClanMessage(std::string_view name, uint32_t user_id);

// Shows one that has come.
void HandleStoredMessage(ByteView packet);

// The answers of those boxes, with the other user's id as P1.
void SendBuddyMessage(const GUIMessage& answer); // unless nothing was typed
void DeleteStoredMessage(const GUIMessage& answer);
void RespondToStoredMessage(const GUIMessage& answer); // does both
