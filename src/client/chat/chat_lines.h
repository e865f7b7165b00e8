#pragma once

#include "base/bytes.h"

// A line of a chat on its way to a server. What comes back is handled in client/chat/chat_panel.h.
ByteWriter ChatLinePacket(uint32_t channel_type, uint32_t channel_id, std::string_view text);
