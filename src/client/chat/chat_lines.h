#pragma once

#include "base/bytes.h"

// What is said in chats, on its way to a server and back. Main thread only.

ByteWriter ChatLinePacket(uint32_t channel_type, uint32_t channel_id, std::string_view text);

// Packets from any server, of any length. Those for a channel without a panel are dropped, but a
// private line opens its own.
void HandleUserChat(ByteView packet);
void HandleChatSoundPacket(ByteView packet);
void HandleNewChatMacro(ByteView packet);
void HandleOldChatMacro(ByteView packet); // also takes the newer layout
