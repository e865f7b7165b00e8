#pragma once

#include <cstdint>
#include <string>

// The proxies behind which a player's computer may stand. Main thread only.

// What the player or an installer has put into the settings file (platform::ReadSetting).
// Nothing writes these lines. They have the names of the fields:
//     GameUsesProxy=1
//     SocksProxyAddress=proxy.example
struct ProxyServerInformation {
    // For downloads, over HTTP.
    bool UseProxy;
    std::string ProxyAddress;
    int ProxyPort;
    std::string ProxyAuthorization; // encoded as it is sent

    // For connections to the servers, over SOCKS5.
    bool GameUsesProxy;
    std::string SocksProxyAddress;
    int SocksProxyPort;
};
ProxyServerInformation GetProxyServerInformation();

// Connections made from now on go through this SOCKS5 proxy, or through none if it isn't found.
void UseSocksProxy(const std::string& host, int port);
