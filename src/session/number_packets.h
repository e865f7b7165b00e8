#pragma once

#include "net/packet_types.h"

// Many packets are about one thing, such as a game or a user, and begin with its number.

// The dispatch table has made sure that it is there.
uint32_t FirstNumber(ByteView packet);

// Sends the login server a packet that has nothing else.
void SendNumber(PacketKind type, uint32_t number);
