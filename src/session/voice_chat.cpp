#include "session/voice_chat.h"

#include "base/worker_thread.h"
#include "platform/os_sound.h"
#include "preferences/preferences.h"
#include "session/login_session.h"

#include <gsm.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <vector>

void (*SendVoicePacket)(const ByteWriter& packet) = [](const ByteWriter& packet) {
    Session.HandleDatagramToLoginServer(packet);
};
std::atomic<bool> VoiceDataSent = false, VoiceDataReceived = false;

namespace {

// A packet holds 160 ms of speech in eight frames.
constexpr size_t frame_samples = 160, frame_size = sizeof(gsm_frame), frames = 8;
constexpr size_t frames_offset = 18, packet_size = 284;

// Remembers the last frames: each direction needs its own.
struct Codec {
    Codec() = default;
    ~Codec() { gsm_destroy(State); }
    Codec(const Codec&) = delete;
    Codec& operator=(const Codec&) = delete;

    const gsm State = gsm_create();
};

// The loudest part of some speech.
int Level(platform::Speech speech)
{
    constexpr size_t part_size = 1'025;
    float level = 0;
    for (size_t start = 0; start < speech.size(); start += part_size) {
        const platform::Speech part =
            speech.subspan(start, std::min(part_size, speech.size() - start));
        float sum = 0;
        for (const float sample : part)
            sum += sample * sample;
        level = std::max(level, std::sqrt(sum / float(part.size())));
    }
    return int(level);
}

// The sending side of a chat. The microphone's thread brings speech, another one encodes and sends
// it.
class Chat {
public:
    explicit Chat(uint32_t partner) : partner_(partner)
    {
        sender_.Start([this] { Send(); });
        platform::StartMicrophone([this](platform::Speech speech) { Hear(speech); });
    }

    ~Chat()
    {
        platform::StopMicrophone();
        std::lock_guard lock(lock_);
        over_ = true;
        changed_.notify_one();
    }

private:
    // Sends what is loud enough, and the next eight buffers, so that no word loses its end.
    void Hear(platform::Speech speech)
    {
        if (Level(speech) > GlobalPrefs.MicSensitivity)
            buffers_to_send_ = 9;
        if (buffers_to_send_ == 0)
            return;
        --buffers_to_send_;
        std::lock_guard lock(lock_);
        speech_.emplace_back(speech.begin(), speech.end());
        changed_.notify_one();
    }

    void Send()
    {
        const Codec encoder;
        for (;;) {
            std::unique_lock lock(lock_);
            changed_.wait(lock, [this] { return over_ || !speech_.empty(); });
            if (over_)
                return;
            std::vector<int16_t> speech = std::move(speech_.front());
            speech_.pop_front();
            lock.unlock();

            ByteWriter packet = Packet(PacketVoiceData);
            packet.U32(partner_).U16(frames * frame_size);
            for (size_t i = 0; i < frames; ++i) {
                gsm_frame frame;
                gsm_encode(encoder.State, &speech[i * frame_samples], frame);
                packet.Raw(frame);
            }
            packet.At(packet_size);
            SendVoicePacket(packet);
            VoiceDataSent = true;
        }
    }

    const uint32_t partner_;
    int buffers_to_send_ = 0; // belongs to the microphone's thread

    std::mutex lock_;
    std::condition_variable changed_;
    std::deque<std::vector<int16_t>> speech_; // guarded by lock_
    bool over_ = false;                       // guarded by lock_

    WorkerThread sender_; // joined before the rest goes
};

std::unique_ptr<Chat> chat;

} // namespace

void SetVoiceChatUID(uint32_t user_id)
{
    EndVoiceChat();
    chat = std::make_unique<Chat>(user_id);
}

void EndVoiceChat()
{
    chat.reset();
}

void HandleVoiceDataPacket(ByteView packet)
{
    ByteReader reader(packet);
    ByteReader speech = reader.At(frames_offset).Part(frames * frame_size);
    if (!reader.Ok())
        return;
    VoiceDataReceived = true;
    if (GlobalPrefs.IgnoreVoiceChat)
        return;
    static const Codec decoder;
    for (size_t i = 0; i < frames; ++i) {
        auto frame = speech.Array<frame_size>();
        std::array<int16_t, frame_samples> samples{};
        if (gsm_decode(decoder.State, frame.data(), samples.data()) != 0)
            samples.fill(0);
        platform::QueueSpeech(samples);
    }
}
