#pragma once

#include "base/md5.h"

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

// A file that failed is tried again after so many of the toolkit's ticks: half an hour.
constexpr int DownloadRetryTicks = 3600;

using DownloadCallback = std::function<void()>; // when the file is stored

struct DownloadRequest {
    std::string Name; // a path in the player's folder and on the server
    DownloadCallback Callback;
    int Flags = 0; // see file_download.h
    std::optional<MD5Digest> Digest;
};

// The files that are to be fetched, one after the other. Knows no window and no socket.
//
// A file is there once, whatever the letter case of its name: later requests are dropped. Only an
// archive collects their callbacks, since many wait for one.
class DownloadQueue {
public:
    void AddNewDownload(DownloadRequest request);                // ahead of those that wait
    void AppendDownload(DownloadRequest request, int countdown); // behind them

    void CountTick();

    // Lets the first file that waits run, once its countdown has passed 0. All behind it wait with
    // it. False when none begins.
    [[nodiscard]] bool Start();

    // The file that runs, else the first that waits, else null.
    const DownloadRequest* Head() const;

    // The two ends of the file that runs. Finish gives its callbacks, the newest first.
    std::vector<DownloadCallback> Finish();
    void TryAgainLater();

private:
    struct Entry {
        DownloadRequest Request; // without its callback
        std::string Key;         // its name in lower case
        std::vector<DownloadCallback> Callbacks;
        int64_t Due; // it may begin after this tick
    };

    std::optional<Entry> Admit(DownloadRequest request, int countdown);
    Entry* Find(const std::string& key);

    std::optional<Entry> running_;
    std::deque<Entry> waiting_;
    int64_t ticks_ = 0;
};
