#pragma once

#include <functional>
#include <memory>
#include <thread>

// A thread beside the main one. The main thread starts and joins it.
class WorkerThread {
public:
    ~WorkerThread() { Join(); }

    void Start(std::function<void()> work);

    // Returns when the work is done, or when the thread has been given up.
    void Join();

private:
    struct State;
    std::shared_ptr<State> state_;
    std::thread thread_;
};

// Called on a worker thread that will never end by itself: from now on nobody waits for it.
void GiveUpThread();
