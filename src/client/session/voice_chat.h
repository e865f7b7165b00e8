#pragma once

#include "base/bytes.h"

#include <atomic>

// Talking with another player by way of the login server. The main thread starts and ends a chat.

// Sends a packet to the login server. The session sets it before the first chat; the chat's own
// thread calls it.
extern void (*SendVoicePacket)(ByteView packet);

// The player's preferences, which other threads read.
extern std::atomic<bool> IgnoreVoiceChat; // speech that comes in is dropped
extern std::atomic<int> MicSensitivity;   // only what is louder is sent, up to 24,576

// Set by each packet of speech. Whoever shows them clears them.
extern std::atomic<bool> VoiceDataSent, VoiceDataReceived;

// Starts a chat with this user, in place of the last one.
void SetVoiceChatUID(uint32_t user_id);

// Waits for a packet that is just being sent, so hold no lock that sending needs.
void EndVoiceChat();

constexpr int VoiceDataPacket = 167;

// Plays the speech of a packet. For the thread that receives, and never waits.
void HandleVoiceDataPacket(ByteView packet);
