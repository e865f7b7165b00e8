#include "client/update/download_queue.h"

#include "base/text_edit.h"

#include <algorithm>
#include <utility>

void DownloadQueue::AddNewDownload(DownloadRequest request)
{
    if (auto entry = Admit(std::move(request), 0))
        waiting_.push_front(std::move(*entry));
}

void DownloadQueue::AppendDownload(DownloadRequest request, int countdown)
{
    if (auto entry = Admit(std::move(request), countdown))
        waiting_.push_back(std::move(*entry));
}

// The new entry, or nothing when the file has one.
std::optional<DownloadQueue::Entry> DownloadQueue::Admit(DownloadRequest request, int countdown)
{
    const std::string key = LowerCase(request.Name);
    const DownloadCallback callback = std::exchange(request.Callback, nullptr);
    if (Entry* const queued = Find(key)) {
        if (callback && key.find(".pig") != key.npos)
            queued->Callbacks.insert(queued->Callbacks.begin(), callback);
        return {};
    }
    Entry entry = {.Request = std::move(request), .Key = key, .Due = ticks_ + countdown};
    if (callback)
        entry.Callbacks.push_back(callback);
    return entry;
}

DownloadQueue::Entry* DownloadQueue::Find(const std::string& key)
{
    if (running_ && running_->Key == key)
        return &*running_;
    const auto found = std::ranges::find(waiting_, key, &Entry::Key);
    return found == waiting_.end() ? nullptr : &*found;
}

void DownloadQueue::CountTick()
{
    ++ticks_;
}

bool DownloadQueue::Start()
{
    if (running_ || waiting_.empty() || ticks_ <= waiting_.front().Due)
        return false;
    running_ = std::move(waiting_.front());
    waiting_.pop_front();
    return true;
}

const DownloadRequest* DownloadQueue::Head() const
{
    if (running_)
        return &running_->Request;
    return waiting_.empty() ? nullptr : &waiting_.front().Request;
}

std::vector<DownloadCallback> DownloadQueue::Finish()
{
    return std::exchange(running_, std::nullopt)->Callbacks;
}

void DownloadQueue::TryAgainLater()
{
    running_->Due = ticks_ + DownloadRetryTicks;
    waiting_.push_back(*std::exchange(running_, std::nullopt));
}
