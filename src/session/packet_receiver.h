#pragma once

#include "base/worker_thread.h"
#include "session/packet_sender.h"

#include <condition_variable>
#include <deque>

// Receives the login server's packets.
//
// While the player signs in, the main thread reads the connection. Afterwards a thread does, so
// that the server is answered and speech is played even while the main thread is busy. What neither
// can wait for is handled here, everything else waits for the main thread.
class PacketReceiver {
public:
    explicit PacketReceiver(PacketSender& sender) : sender_(sender) {}
    ~PacketReceiver() { StopThread(); }

    // Reads the sender's connection on a thread until it is closed, if there is no thread yet. For
    // trying out how a slow connection feels, the thread can be `slow`.
    void StartThread(bool slow);

    // Closes the connection that the thread reads and waits for the thread.
    void StopThread();

    // The next packet for the main thread, or nothing.
    Bytes NextPacket();

    // Forgets the packets that wait and counts from 0 again. The thread must have stopped.
    void Restart();

    // Any thread may read these.
    std::atomic<uint32_t> PacketCount = 0;   // without those that only the connection needs
    std::atomic<int64_t> LastPacketTime = 0; // by the wall clock

private:
    void Run(RealTCPConnection& connection);
    ByteView Read(RealTCPConnection& connection);
    void Acknowledge(RealTCPConnection& connection, ByteView packet);

    PacketSender& sender_;
    RealTCPConnection* read_by_thread_ = nullptr; // set while there is a thread
    bool slow_ = false;                           // the same

    std::mutex lock_;
    std::condition_variable room_;
    std::deque<Bytes> packets_; // guarded by lock_
    bool stopping_ = false;     // guarded by lock_

    WorkerThread thread_;
};
