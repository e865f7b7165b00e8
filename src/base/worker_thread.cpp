#include "base/worker_thread.h"

#include <condition_variable>
#include <mutex>

struct WorkerThread::State {
    std::mutex lock;
    std::condition_variable changed;
    bool done = false;     // guarded by lock
    bool given_up = false; // guarded by lock

    void Set(bool State::*flag)
    {
        std::lock_guard locked(lock);
        this->*flag = true;
        changed.notify_all();
    }
};

namespace {

thread_local std::function<void()> give_up; // none on the main thread

} // namespace

void WorkerThread::Start(std::function<void()> work)
{
    Join();
    state_ = std::make_shared<State>();
    thread_ = std::thread([state = state_, work = std::move(work)] {
        give_up = [state] { state->Set(&State::given_up); };
        work();
        state->Set(&State::done);
    });
}

void WorkerThread::Join()
{
    if (!thread_.joinable())
        return;
    bool given_up;
    {
        std::unique_lock locked(state_->lock);
        state_->changed.wait(locked, [this] { return state_->done || state_->given_up; });
        given_up = state_->given_up;
    }
    if (given_up)
        thread_.detach();
    else
        thread_.join();
}

void GiveUpThread()
{
    if (give_up)
        give_up();
}
