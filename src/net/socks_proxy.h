#pragma once

#include "net/socket_connection.h"

// The proxy through which the player's connections go, if one is set: SOCKS version 5, without
// authentication. Main thread only.

extern NodeAddress SocksProxyAddress; // all zeros: connections go directly
extern uint16_t SocksProxyPort;

// For connections made from now on. A host that is not found means no proxy.
void SetSocksProxy(std::string_view host, uint16_t port);

// Asks the proxy at the other end of a new connection to pass everything on to an address. Waits up
// to four seconds for each of its two answers. False when it does not, and the log says why.
[[nodiscard]] bool
NegotiateSock5Proxy(SocketConnection& connection, NodeAddress address, uint16_t port);
