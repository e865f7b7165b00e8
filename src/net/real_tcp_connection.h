#pragma once

#include "net/key_exchange.h"
#include "net/packet_frames.h"
#include "net/socket_connection.h"

#include <memory>
#include <optional>

// A connection that carries packets (see net/packet_frames.h), at first in plain. The server opens
// the exchange of keys; from then on, or from InitEncryption on, they are encrypted. A minute
// without any sign of the other end closes it.
class RealTCPConnection : public SocketConnection {
public:
    RealTCPConnection() = default;
    RealTCPConnection(uint16_t port, NodeAddress address, bool blocking);

    // For a server: waits for clients on a port of an own address, or on a free one for 0. A port
    // in use is fatal.
    void Listen(uint16_t port, NodeAddress address);
    uint16_t Port() const { return platform::SocketPort(Socket()); }

    // The next client that has connected, or null. Its silence is limited, too, unless it only
    // comes for files.
    std::unique_ptr<RealTCPConnection> Accept(bool limits_silence = true);

    // Returns when the packet is sent. Its length and checksum are filled in on the way. Flags tell
    // when the connection is closed.
    void SendDatagram(ByteView packet);

    // The same for the receiving thread, which must not wait while another thread sends: that one
    // then sends the packet behind its own.
    void SendAnswer(ByteView packet);

    // The next packet, or nothing when none is complete. It stays until the next call. Call until
    // nothing comes: only then does new data wake the main loop again. The server's key packet is
    // answered here and then given like any other.
    ByteView ReceiveDatagram();

    // The server's first step: sends its public value.
    void GenerateKey();

    // From now on packets are encrypted.
    void InitEncryption(const Rijndael::Key& key);
    const Rijndael::Key& Key() const { return key_; }

private:
    void SendPacket(ByteView packet); // send_lock_ is held
    void SendAnswers();
    bool Gather(size_t size);
    bool TakePeerValue(ByteView packet);

    std::optional<Rijndael> encryptor_; // guarded by send_lock_

    std::mutex answers_lock_;
    std::vector<Bytes> answers_; // guarded by answers_lock_

    // The rest belongs to the thread that receives.
    std::optional<Rijndael> decryptor_;
    Rijndael::Key key_{};
    uint64_t secret_ = NewSecret(); // until there is a key

    Bytes received_ = Bytes(2 * LargestPacket); // frames, from taken_ to gathered_
    size_t taken_ = 0, gathered_ = 0;
    size_t largest_frame_ = LargestFrame;
    Bytes packet_ = Bytes(LargestPacket); // the last packet
};
