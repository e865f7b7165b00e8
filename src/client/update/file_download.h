#pragma once

#include "base/md5.h"
#include "client/update/http_answer.h"
#include "client/update/working_file.h"
#include "net/socket_connection.h"

#include <optional>
#include <string>

// Without this flag a file is only sent if it has changed since its last download, which NAME.hdr
// remembers.
constexpr int DownloadAlways = 1;

// Fetches one file from a web server into the player's folder. Only a whole file with the right
// digest takes the old one's place. Nothing here waits, but for the name server: the main loop is
// woken when Update has something to do. Main thread only.
class FileDownload {
public:
    enum class Status { Connecting, Receiving, Stored, NotModified, Failed };

    FileDownload(
        const std::string& url, const std::string& name, int flags,
        std::optional<MD5Digest> digest = {});

    // Goes on as far as it can, for a moment at most. Also notices time-outs.
    Status Update();

    int Percentage() const { return answer_.Percentage(); }
    const std::string& ErrorText() const { return error_; } // for the player, without markup

private:
    void Connect(const std::string& url);
    void SendRequestWhenConnected();
    void Receive();
    void TakeBody(ByteView body);
    void JudgeAnswer();
    void Store();
    bool HasRightContent();
    bool HasWaitedTooLong() const;

    template <class... Arguments>
    void GiveUp(std::string_view english_format, const Arguments&... arguments);

    const int flags_;
    const std::optional<MD5Digest> expected_digest_;
    WorkingFile file_;
    SocketConnection connection_;
    std::string request_;
    HttpAnswer answer_;
    MD5 digest_;  // of the body
    Bytes start_; // of the body: enough to tell a packed file
    platform::nanoseconds waiting_since_ = platform::MonotonicTime();
    Status status_ = Status::Connecting;
    std::string error_;
};
