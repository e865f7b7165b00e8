#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Whom a download asks, and with which words. Main thread only.

// The proxy that all downloads go through, unless its name is empty. Set at the start.
extern std::string ProxyServer;
extern int ProxyPort;
extern std::string ProxyAuthentication; // encoded as it is sent, or empty; never to be logged

// The "If-Modified-Since" that every file meets.
constexpr std::string_view DateBeforeAllFiles = "Thu, 28 Apr 1994 14:00:00 GMT";

struct HttpRequest {
    bool ThroughProxy;
    std::string Host; // to connect to; empty when the address names none
    uint16_t Port;
    std::string Text;
};

// The address may have either slash, a port behind its host, and "http:" or not.
HttpRequest MakeHttpRequest(std::string_view url, std::string_view if_modified_since);
