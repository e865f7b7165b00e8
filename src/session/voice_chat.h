#pragma once

#include "base/bytes.h"

#include <atomic>

// Talking with another player by way of the login server. The main thread starts and ends a chat.

// How the chat's own thread sends a packet: through the session, unless a test listens.
extern void (*SendVoicePacket)(const ByteWriter& packet);

// Set by each packet of speech. Whoever shows them clears them.
extern std::atomic<bool> VoiceDataSent, VoiceDataReceived;

// Starts a chat with this user, in place of the last one.
void SetVoiceChatUID(uint32_t user_id);

// Waits for a packet that is just being sent, so hold no lock that sending needs.
void EndVoiceChat();

// Plays the speech of a packet. For the thread that receives, and never waits.
void HandleVoiceDataPacket(ByteView packet);
