#include "practice/server/serve_downloads.h"

#include "base/files.h"
#include "base/text_edit.h"
#include "base/text_format.h"
#include "practice/server/practice_server.h"

#include <filesystem>
#include <fstream>

using namespace std::chrono_literals;

namespace practice {
namespace {

bool HasEmptyLine(const std::string& request)
{
    return request.find("\n\n") != request.npos || request.find("\n\r\n") != request.npos;
}

// "GET /a%20b HTTP/1.1" asks for "/a b".
std::string PathIn(std::string_view request)
{
    constexpr std::string_view blank = "%20";
    std::string method, path;
    if (!StrTok(request, " ", method) || !StrTok(request, " \r\n", path))
        return "";
    for (size_t at; (at = path.find(blank)) != path.npos;)
        path.replace(at, blank.size(), " ");
    return path;
}

// As it stands: by its exact name, and not unpacked.
std::optional<std::string> ContentOf(const std::string& path)
{
    std::error_code error;
    const auto size = std::filesystem::file_size(path, error);
    if (error)
        return {};
    std::string content(size, '\0');
    if (!std::ifstream(path, std::ios::binary).read(content.data(), std::streamsize(size)))
        return {};
    return content;
}

} // namespace

WebServer::WebServer(Server& server) : Subject(server)
{
    listener_.Listen(0, server.Address);
    const auto [a, b, c, d] = server.Address;
    Url = StringPrintF("http://%d.%d.%d.%d:%d/", a, b, c, d, listener_.Port());
}

void WebServer::FillAccount(User& user)
{
    user.Account.DownloadUrl = Url + "@x";
}

void WebServer::AddSockets(std::vector<SocketConnection*>& lines)
{
    lines.push_back(&listener_);
    for (const Visitor& visitor : visitors_) {
        lines.push_back(visitor.Line.get());
        // Room to send doesn't wake the server.
        const bool has_more = visitor.Reply && visitor.Sent < visitor.Reply->Text.size();
        if (has_more && !std::exchange(will_wake_, true))
            server_.After(2ms, [this] { will_wake_ = false; });
    }
}

void WebServer::Work()
{
    constexpr bool limits_silence = false; // a download may stand still for longer
    while (auto line = listener_.Accept(limits_silence))
        visitors_.push_back({.Line = std::move(line)});
    for (Visitor& visitor : visitors_) {
        Receive(visitor);
        if (visitor.Reply)
            SendMore(visitor);
    }
    std::erase_if(
        visitors_, [](const Visitor& visitor) { return visitor.Line->Flags & ConnectionClosed; });
}

void WebServer::Receive(Visitor& visitor)
{
    std::array<uint8_t, 4096> piece;
    const size_t size = visitor.Line->Receive(piece);
    visitor.Request.append(piece.begin(), piece.begin() + size);
    if (!visitor.Reply && HasEmptyLine(visitor.Request))
        visitor.Reply = AnswerTo(PathIn(visitor.Request));
}

// Never waits for room, since the client may be in the same thread.
void WebServer::SendMore(Visitor& visitor)
{
    const ByteView rest = AsBytes(visitor.Reply->Text).subspan(visitor.Sent);
    const auto [count, error] = platform::SendToSocket(visitor.Line->Socket(), rest);
    const size_t sent = error ? 0 : size_t(count);
    visitor.Sent += sent;
    const bool is_done = sent == rest.size();
    if ((error && error != platform::SocketWouldWait) || (is_done && visitor.Reply->Closes))
        visitor.Line->Flags |= ConnectionClosed;
}

Downloads::Downloads(Server& server)
    : WebServer(server),
      folder_(server.Options.Text(
          "--files FOLDER", "serves these downloads, not those beside the data folder",
          GetCDPath() + "../download"))
{
}

WebServer::Answer Downloads::AnswerTo(const std::string& path)
{
    const bool is_safe = path.starts_with('/') && IsSafeRelativePath(path.substr(1));
    const auto content = is_safe ? ContentOf(folder_ + path) : std::nullopt;
    const char* const status = content ? "200 OK" : "404 Not Found";
    const size_t size = content ? content->size() : 0;
    server_.WriteLog(StringPrintF("download %s: %s, %zu bytes", path.c_str(), status, size));
    return {
        StringPrintF("HTTP/1.1 %s\r\nContent-Length: %zu\r\n\r\n", status, size) +
        content.value_or("")};
}

} // namespace practice
