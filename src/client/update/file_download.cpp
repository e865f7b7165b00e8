#include "client/update/file_download.h"

#include "base/files.h"
#include "base/localised_text.h"
#include "base/log.h"
#include "base/packed_file.h"
#include "base/text_format.h"
#include "client/update/http_request.h"
#include "platform/os_events.h"

#include <algorithm>

using namespace std::chrono_literals;

namespace {

constexpr auto longest_silence = 360s;
constexpr auto longest_reading = 50ms;
constexpr size_t piece_size = 64'000;
constexpr int status_not_modified = 304;

constexpr char lost_connection[] = "Lost connection to server before recieving entire file: %s.";
constexpr char cannot_write[] = "Error writing file %s for download, you could be out of disk "
                                "space or the file is currently in use.";

std::string HeaderFileOf(const std::string& name)
{
    return name + ".hdr";
}

// When the server's file was last changed, as of the download that the player has.
std::string DateOfLastDownload(const std::string& name)
{
    const auto header =
        platform::FindPath(name) ? ReadFileIfWhole(HeaderFileOf(name)) : std::nullopt;
    const auto date = FindHeaderField(SplitLines(header.value_or(Bytes())), "Last-Modified");
    return date.value_or(std::string(DateBeforeAllFiles));
}

bool WriteHeaderFile(const std::string& name, const std::vector<std::string>& lines)
{
    std::string text;
    for (const std::string& line : lines)
        text += line + "\r\n";
    return WriteInPlace(HeaderFileOf(name), AsBytes(text), platform::Permissions::OfNewFile);
}

} // namespace

template <class... Arguments>
void FileDownload::GiveUp(std::string_view english_format, const Arguments&... arguments)
{
    Log("%s", SPrintF(english_format, arguments...).c_str());
    error_ = SPrintF(GetFormat(english_format), arguments...);
    status_ = Status::Failed;
    file_.Remove();
}

FileDownload::FileDownload(
    const std::string& url, const std::string& name, int flags, std::optional<MD5Digest> digest)
    : flags_(flags), expected_digest_(digest), file_(name)
{
    const bool breaks_request = std::ranges::any_of(url, [](uint8_t byte) { return byte < ' '; });
    if (breaks_request || !MayBeWritten(name))
        GiveUp("Unable to open destination file %s for output.", name);
    else
        Connect(url);
}

void FileDownload::Connect(const std::string& url)
{
    const HttpRequest request = MakeHttpRequest(
        url, flags_ & DownloadAlways ? std::string(DateBeforeAllFiles)
                                     : DateOfLastDownload(file_.Destination));
    request_ = request.Text;
    const NodeAddress address =
        request.Host.empty() ? NodeAddress() : GetAddressFromName(request.Host);
    if (address == NodeAddress() && request.ThroughProxy)
        GiveUp(
            "Could not resolve proxy server address %s, please ensure your connection settings "
            "are correct.",
            request.Host);
    else if (address == NodeAddress())
        GiveUp(
            "Could not resolve server address %s, the server may be down or you may be having "
            "problems with your connection to the Internet.",
            url);
    else if (!connection_.InitSocket(request.Port, address, false, request.ThroughProxy))
        GiveUp("Could not initialize a connection: Could not connect.");
}

FileDownload::Status FileDownload::Update()
{
    if (status_ == Status::Connecting)
        SendRequestWhenConnected();
    if (status_ == Status::Receiving)
        Receive();
    return status_;
}

void FileDownload::SendRequestWhenConnected()
{
    connection_.TryToConnect();
    if (connection_.Flags & ConnectionClosed)
        return GiveUp("Server is unavailable.");
    if (!(connection_.Flags & ConnectionConnected)) {
        if (HasWaitedTooLong())
            GiveUp("Connection timed out, please check your connection to the Internet.");
        return;
    }
    switch (file_.Open()) {
    case WorkingFile::Opening::Exists:
        return GiveUp(
            "Temp file %s exists, make sure you do not have two copies of the program running.",
            file_.Name);
    case WorkingFile::Opening::Failed:
        return GiveUp("Unable to open tmp file %s for output", file_.Name);
    case WorkingFile::Opening::Opened:
        break;
    }
    if (!connection_.Send(AsBytes(request_)))
        return GiveUp(lost_connection, file_.Destination);
    waiting_since_ = platform::MonotonicTime();
    status_ = Status::Receiving;
}

void FileDownload::Receive()
{
    const auto end = platform::MonotonicTime() + longest_reading;
    std::array<uint8_t, piece_size> piece;
    while (status_ == Status::Receiving) {
        if (platform::MonotonicTime() >= end)
            return platform::Wake(); // the player's input comes first
        if (!SelectSocket({&connection_}, 0ns))
            break;
        const size_t size = connection_.Receive(piece);
        waiting_since_ = platform::MonotonicTime();
        if (connection_.LastError)
            return GiveUp(lost_connection, file_.Destination);
        if (connection_.Flags & ConnectionClosed)
            answer_.TakeEnd();
        TakeBody(answer_.Take(ByteView(piece).first(size)));
        if (status_ == Status::Receiving)
            JudgeAnswer();
    }
    if (status_ != Status::Receiving)
        return;
    platform::WatchSocket(connection_.Socket());
    if (HasWaitedTooLong())
        GiveUp("Receiving file %s has timed out, please check your connection.", file_.Name);
}

void FileDownload::TakeBody(ByteView body)
{
    const ByteView more = body.first(std::min(body.size(), PackedHeaderSize - start_.size()));
    start_.insert(start_.end(), more.begin(), more.end());
    if (expected_digest_)
        digest_.Update(body);
    if (!file_.Write(body))
        GiveUp(cannot_write, file_.Destination);
}

void FileDownload::JudgeAnswer()
{
    const std::optional<int> code = answer_.Status;
    if (code == status_not_modified) {
        status_ = Status::NotModified;
        file_.Remove();
    } else if (code && *code / 100 != 2) {
        GiveUp(
            "HTTP error while trying to download %s: Code %i, %s.", file_.Name, *code,
            GetString(ReasonPhrase(*code)));
    } else if (answer_.Reached() == HttpAnswer::Stage::BadHeader) {
        GiveUp("Bad ContentLength Header Information.");
    } else if (answer_.Reached() == HttpAnswer::Stage::Broken) {
        GiveUp(lost_connection, file_.Destination);
    } else if (answer_.Reached() == HttpAnswer::Stage::Complete) {
        Store();
    }
}

void FileDownload::Store()
{
    const std::string& name = file_.Destination;
    if (!file_.Close())
        return GiveUp(cannot_write, name);
    if (!HasRightContent())
        return GiveUp(
            "Checksum failure while downloading %s, file may have been corrupted during transfer.",
            name);
    // What nobody vouches for must not become a program.
    using enum platform::Permissions;
    if (!file_.PutInPlace(expected_digest_ ? OfReplacedFile : OfNewFile))
        return GiveUp(
            "%s is either open by another application or is write protected. Please ensure all "
            "applications that may be using this file have closed and that you have permission to "
            "write to this file.",
            name);
    if (!(flags_ & DownloadAlways) && !WriteHeaderFile(name, answer_.HeaderLines))
        return GiveUp("Unable to open header %s for output.", HeaderFileOf(name));
    status_ = Status::Stored;
}

// A packed file counts by what it unpacks to.
bool FileDownload::HasRightContent()
{
    if (!IsPackedFile(start_))
        return !expected_digest_ || digest_.Final() == expected_digest_;
    const std::optional<Bytes> content = ReadFileIfWhole(file_.Name);
    return content && (!expected_digest_ || DigestOf(*content) == expected_digest_);
}

bool FileDownload::HasWaitedTooLong() const
{
    return platform::MonotonicTime() - waiting_since_ > longest_silence;
}
