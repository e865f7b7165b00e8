#include "preferences/proxy_settings.h"

#include "base/log.h"
#include "net/socks_proxy.h"
#include "platform/os_desktop.h"

#include <algorithm>

ProxyServerInformation GetProxyServerInformation()
{
    using platform::ReadSetting;
    return {
        .UseProxy = ReadSetting("UseProxy", 0) != 0,
        .ProxyAddress = ReadSetting("ProxyAddress", ""),
        .ProxyPort = std::max(ReadSetting("ProxyPort", 0), 0),
        .ProxyAuthorization = ReadSetting("ProxyAuthorization", ""),
        .GameUsesProxy = ReadSetting("GameUsesProxy", 0) != 0,
        .SocksProxyAddress = ReadSetting("SocksProxyAddress", ""),
        .SocksProxyPort = std::max(ReadSetting("SocksProxyPort", 0), 0),
    };
}

void UseSocksProxy(const std::string& host, int port)
{
    SetSocksProxy(host, uint16_t(port));
    const auto [a, b, c, d] = SocksProxyAddress;
    if (SocksProxyAddress == NodeAddress())
        Log("Could not get address for proxy %s port %d", host.c_str(), port);
    else
        Log("Using socks5 proxy at %d.%d.%d.%d:%d", a, b, c, d, port);
}
