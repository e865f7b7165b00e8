#include "client/update/http_request.h"

#include "base/plain_text.h"
#include "base/text_edit.h"

#include <span>
#include <vector>

std::string ProxyServer;
int ProxyPort = 0;
std::string ProxyAuthentication;

namespace {

constexpr uint16_t usual_port = 80;

using Tokens = std::span<const std::string>;

// Each token behind a slash, without blanks.
std::string PathOf(Tokens tokens)
{
    std::string path;
    for (const std::string& token : tokens) {
        path += '/';
        for (const char character : token)
            path += character == ' ' ? "%20" : std::string(1, character);
    }
    return path.empty() ? "/" : path;
}

HttpRequest DirectRequest(const std::string& host, Tokens path, const std::string& date)
{
    const size_t colon = host.find(':');
    HttpRequest request = {.Host = host.substr(0, colon), .Port = usual_port};
    if (colon != host.npos) {
        if (const auto port = ParseNumber<uint16_t>(host.substr(colon + 1)))
            request.Port = *port;
        else
            request.Host.clear();
    }
    request.Text = "GET " + PathOf(path) + " HTTP/1.1\n";
    request.Text += "Host: " + host + "\n";
    request.Text += "Connection: close\n";
    request.Text += "User-Agent: ValdrinDorure/1.0\n";
    request.Text += "If-Modified-Since: " + date + "\n\n";
    return request;
}

HttpRequest ProxyRequest(const std::string& host, Tokens url, const std::string& date)
{
    const std::string target = PathOf(url.first(1)).substr(1) + "/" + PathOf(url.subspan(1));
    std::string text = "GET " + target + " HTTP/1.1\r\n";
    text += "User-Agent: Mozilla/4.0 (compatible; MSIE 5.01; Windows NT 5.0)\r\n";
    text += "Host: " + host + "\r\n";
    text += "Authorization: Basic \r\n";
    text += "Connection: close";
    if (!ProxyAuthentication.empty())
        text += "\nProxy-Authorization: basic " + ProxyAuthentication;
    text += "\r\nIf-Modified-Since: " + date + "\r\n\r\n";
    return {.ThroughProxy = true, .Host = ProxyServer, .Port = uint16_t(ProxyPort), .Text = text};
}

} // namespace

HttpRequest MakeHttpRequest(std::string_view url, std::string_view if_modified_since)
{
    std::vector<std::string> tokens;
    for (std::string token; StrTok(url, "/\\", token);)
        tokens.push_back(token);
    const size_t host = !tokens.empty() && LowerCase(tokens.front()) == "http:" ? 1 : 0;
    if (host >= tokens.size())
        return {};
    const std::string date(if_modified_since);
    if (!ProxyServer.empty())
        return ProxyRequest(tokens[host], tokens, date);
    return DirectRequest(tokens[host], Tokens(tokens).subspan(host + 1), date);
}
