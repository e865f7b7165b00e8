#include "client/settings/proxy_settings.h"

#include "base/files.h"
#include "base/log.h"
#include "base/settings_file.h"
#include "net/socks_proxy.h"

#include <algorithm>

ProxyServerInformation GetProxyServerInformation()
{
    ConfigRecord records[] = {
        {.Keyword = "UseProxy="},
        {.Keyword = "ProxyAddress=", .Type = ConfigRecord::ByteString},
        {.Keyword = "ProxyPort="},
        {.Keyword = "ProxyAuthorization=", .Type = ConfigRecord::ByteString},
        {.Keyword = "GameUsesProxy="},
        {.Keyword = "SocksProxyAddress=", .Type = ConfigRecord::ByteString},
        {.Keyword = "SocksProxyPort="},
    };
    const auto& [use, address, port, authorization, game_uses, socks_address, socks_port] = records;
    if (const auto content = ReadFile("proxy.cfg"))
        if (auto read = ParseConfig("proxy.cfg", *content, records); !read)
            Log("proxy.cfg: %s", read.Reason().c_str());
    return {
        .UseProxy = use.Value > 0,
        .ProxyAddress = address.Data,
        .ProxyPort = std::max(port.Value, 0),
        .ProxyAuthorization = authorization.Data,
        .GameUsesProxy = game_uses.Value > 0,
        .SocksProxyAddress = socks_address.Data,
        .SocksProxyPort = std::max(socks_port.Value, 0),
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
