#include "client/update/http_answer.h"

#include "base/plain_text.h"
#include "base/text_edit.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace {

constexpr size_t longest_header = 16 * 1024;

constexpr struct {
    int Status;
    const char* Phrase;
} reason_phrases[] = {
    {100, "Continue"},
    {101, "Switching Protocols"},
    {200, "OK"},
    {201, "Created"},
    {202, "Accepted"},
    {203, "Non-Authoritative Information"},
    {204, "No Content"},
    {205, "Reset Content"},
    {206, "Partial Content"},
    {300, "Multiple Choices"},
    {301, "Moved Permanently"},
    {302, "Found"},
    {303, "See Other"},
    {304, "Not Modified"},
    {305, "Use Proxy"},
    {307, "Temporary Redirect"},
    {400, "Bad Request"},
    {401, "Unauthorized"},
    {402, "Payment Required"},
    {403, "Forbidden"},
    {404, "Not Found"},
    {405, "Method Not Allowed"},
    {406, "Not Acceptable"},
    {407, "Proxy Authentication Required"},
    {408, "Request Time-out"},
    {409, "Conflict"},
    {410, "Gone"},
    {411, "Length Required"},
    {412, "Precondition Failed"},
    {413, "Request Entity Too Large"},
    {414, "Request-URL Too Large"},
    {415, "Unsupported Media Type"},
    {416, "Requested range not satisfiable"},
    {417, "Expectation Failed"},
    {500, "Internal Server Error"},
    {501, "Not Implemented"},
    {502, "Bad Gateway"},
    {503, "Service Unavailable"},
    {504, "Gateway Time-out"},
    {505, "HTTP Version not supported"},
};

std::string_view WithoutBlanks(std::string_view text)
{
    text.remove_prefix(std::min(text.find_first_not_of(" \t"), text.size()));
    return text.substr(0, text.find_last_not_of(" \t") + 1);
}

// "HTTP/1.1 200 OK"
int ReadStatus(std::string_view line)
{
    std::string version, status;
    if (!line.starts_with("HTTP/") || !StrTok(line, " ", version) || !StrTok(line, " ", status))
        return 0;
    return ParseNumber<uint16_t>(status).value_or(0);
}

} // namespace

Bytes HttpAnswer::Take(ByteView bytes)
{
    Bytes body;
    while (!bytes.empty() && (stage_ == Stage::Header || stage_ == Stage::Body)) {
        if (data_left_)
            TakeData(bytes, body);
        else if (!GatherLine(bytes))
            break;
        else if (stage_ == Stage::Header)
            TakeHeaderLine(std::exchange(line_, {}));
        else
            TakeChunkLine(std::exchange(line_, {}));
    }
    return body;
}

void HttpAnswer::TakeEnd()
{
    if (stage_ == Stage::Body && !length_ && !chunked_)
        stage_ = Stage::Complete;
    else if (stage_ == Stage::Header || stage_ == Stage::Body)
        stage_ = Stage::Broken;
}

int HttpAnswer::Percentage() const
{
    return length_.value_or(0) ? int(received_ * 100 / *length_) : 0;
}

// True when the line is whole. It may end with or without a carriage return.
bool HttpAnswer::GatherLine(ByteView& bytes)
{
    const auto end = std::ranges::find(bytes, '\n');
    const bool is_whole = end != bytes.end();
    const size_t taken = size_t(end - bytes.begin()) + is_whole;
    gathered_ += taken;
    if (gathered_ > longest_header) {
        stage_ = stage_ == Stage::Header ? Stage::BadHeader : Stage::Broken;
        return false;
    }
    line_.append(bytes.begin(), end);
    bytes = bytes.subspan(taken);
    if (is_whole && line_.ends_with('\r'))
        line_.pop_back();
    return is_whole;
}

void HttpAnswer::TakeHeaderLine(std::string line)
{
    if (!line.empty())
        return HeaderLines.push_back(std::move(line));
    Status = 0;
    if (!HeaderLines.empty()) {
        Status = ReadStatus(HeaderLines.front());
        HeaderLines.erase(HeaderLines.begin());
    }
    BeginBody();
}

void HttpAnswer::BeginBody()
{
    stage_ = Stage::Body;
    gathered_ = 0;
    const auto encoding = FindHeaderField(HeaderLines, "Transfer-Encoding");
    chunked_ = encoding && LowerCase(*encoding) == "chunked";
    if (chunked_)
        return;
    const auto length = FindHeaderField(HeaderLines, "Content-Length");
    if (!length) {
        data_left_ = std::numeric_limits<uint64_t>::max();
        return;
    }
    length_ = ParseNumber<uint64_t>(*length);
    data_left_ = length_.value_or(0);
    if (!data_left_)
        stage_ = length_ ? Stage::Complete : Stage::BadHeader;
}

void HttpAnswer::TakeChunkLine(std::string_view line)
{
    gathered_ = 0;
    if (next_chunk_line_ == ChunkLine::EndOfData) {
        next_chunk_line_ = ChunkLine::Size;
        if (!line.empty())
            stage_ = Stage::Broken;
        return;
    }
    next_chunk_line_ = ChunkLine::EndOfData;
    const auto size = ParseNumber<uint64_t>(WithoutBlanks(line.substr(0, line.find(';'))), 16);
    data_left_ = size.value_or(0);
    if (!data_left_)
        stage_ = size ? Stage::Complete : Stage::Broken;
}

void HttpAnswer::TakeData(ByteView& bytes, Bytes& body)
{
    const size_t size = std::min<uint64_t>(bytes.size(), data_left_);
    body.insert(body.end(), bytes.begin(), bytes.begin() + size);
    bytes = bytes.subspan(size);
    received_ += size;
    data_left_ -= size;
    if (received_ == length_)
        stage_ = Stage::Complete;
}

std::optional<std::string>
FindHeaderField(const std::vector<std::string>& lines, std::string_view name)
{
    const std::string start = LowerCase(name) + ":";
    for (const std::string_view line : lines)
        if (LowerCase(line).starts_with(start))
            return std::string(WithoutBlanks(line.substr(start.size())));
    return {};
}

const char* ReasonPhrase(int status)
{
    for (const auto& known : reason_phrases)
        if (known.Status == status)
            return known.Phrase;
    return "Unknown HTTP Error";
}
