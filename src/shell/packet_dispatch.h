#pragma once

#include "base/bytes.h"

// Brings a packet of the login server to its subject. Main thread only.
void DispatchLoginServerPacket(ByteView packet);
