#include "build_folders.h"
#include "damaged.h"
#include "loopback.h"
#include "net/packet_types.h"
#include "preferences/preferences.h"
#include "session/voice_chat.h"
#include "sound_card.h"

#include <gsm.h>

#include <cstdio>
#include <map>
#include <numeric>

using namespace std::chrono_literals;

namespace {

using Samples = std::vector<int16_t>;

constexpr size_t buffer_size = 1280; // what the microphone gives at a time

// A voice of this pitch that swells so many times a second.
Samples Syllables(double pitch, double speed, size_t buffers)
{
    Samples speech(buffers * buffer_size);
    for (size_t i = 0; i < speech.size(); ++i) {
        const double time = double(i) / 8000;
        double voice = 0;
        for (int overtone = 1; overtone < 8; ++overtone)
            voice += std::sin(2 * M_PI * pitch * overtone * time) / overtone;
        speech[i] = int16_t(8000 * voice * std::pow(std::sin(M_PI * speed * time), 2));
    }
    return speech;
}

// A hum of this level.
Samples Hum(int16_t level, size_t size)
{
    Samples hum(size);
    for (size_t i = 0; i < size; ++i)
        hum[i] = i % 2 ? level : int16_t(-level);
    return hum;
}

// The loudness of each twentieth of a second.
std::vector<double> Envelope(const Samples& sound, int rate)
{
    std::vector<double> envelope;
    const size_t part = size_t(rate / 20);
    for (size_t start = 0; start + part <= sound.size(); start += part)
        envelope.push_back(std::sqrt(std::transform_reduce(
            &sound[start], &sound[start] + part, 0., std::plus(),
            [](double sample) { return sample * sample; })));
    return envelope;
}

double Correlation(const std::vector<double>& a, const std::vector<double>& b)
{
    const size_t size = std::min(a.size(), b.size());
    const auto product = [size](const std::vector<double>& x, const std::vector<double>& y) {
        const double sums = std::accumulate(x.begin(), x.begin() + size, 0.) *
                            std::accumulate(y.begin(), y.begin() + size, 0.);
        return std::inner_product(x.begin(), x.begin() + size, y.begin(), 0.) - sums / size;
    };
    return product(a, b) / std::sqrt(product(a, a) * product(b, b));
}

// A program that talks, with a sound card of its own.
struct Talker {
    Talker(uint16_t port, int partner)
    {
        std::string command;
        for (const auto& [name, value] : Card.Environment())
            command += name + ("='" + value + "' ");
        command +=
            ProgramsFolder + "/talker " + std::to_string(port) + " " + std::to_string(partner);
        Program = popen(command.c_str(), "r");
    }

    SoundCard Card;
    std::FILE* Program;
};

TEST(VoiceChatTest, TwoProgramsTalkAtOnceThreads)
{
    TestListener listener;
    Talker ada(listener.Port(), 2), ben(listener.Port(), 1);
    std::unique_ptr<RealTCPConnection> ends[] = {NextClient(listener), NextClient(listener)};

    // Noise up to the threshold isn't sent, but for what follows speech. The last buffer is loud
    // enough in its last part only.
    const Samples ada_speech = Syllables(130, 3, 30), ben_speech = Syllables(210, 2, 30);
    for (const auto& [talker, speech] : {std::pair(&ada, &ada_speech), {&ben, &ben_speech}}) {
        talker->Card.Speak(Hum(5, 10 * buffer_size));
        talker->Card.Speak(*speech);
        talker->Card.Speak(Hum(5, 20 * buffer_size + 1025));
        talker->Card.Speak(Hum(6, 255));
    }
    constexpr int sent = 30 + 8 + 1;

    std::map<uint32_t, int> packets; // by partner
    while (packets[1] < sent || packets[2] < sent) {
        ASSERT_TRUE(SelectSocket({ends[0].get(), ends[1].get()}, 20s));
        for (const int end : {0, 1}) {
            for (ByteView packet; !(packet = ends[end]->ReceiveDatagram()).empty();) {
                ByteReader reader(packet);
                EXPECT_EQ(packet.size(), 284u);
                EXPECT_EQ(reader.At(10).U16(), 167);
                ++packets[reader.U32()];
                EXPECT_EQ(reader.U16(), 264);
                EXPECT_EQ(reader.At(282).U16(), 0);
                ends[1 - end]->SendDatagram(packet);
            }
        }
    }
    EXPECT_EQ(packets, (std::map<uint32_t, int>{{1, sent}, {2, sent}}));

    for (const auto& end : ends) {
        end->SendDatagram(MakePacket(9, {}));
        EXPECT_EQ(PacketType(NextPacket(*end)), 9);
    }
    for (const auto& [talker, speech] : {std::pair(&ada, &ben_speech), {&ben, &ada_speech}}) {
        Samples heard;
        for (const SoundCard::Frame frame : talker->Card.HearAll())
            heard.push_back(frame.Left);
        EXPECT_GT(Correlation(Envelope(*speech, 8000), Envelope(heard, SoundCard::Rate)), 0.9);
    }
    for (auto& end : ends)
        end.reset();
    for (const Talker* talker : {&ada, &ben})
        EXPECT_EQ(pclose(talker->Program), 0);
}

// A packet of speech, all on one tone.
Bytes TonePacket(double frequency)
{
    ByteWriter packet = Packet(PacketVoiceData).At(18);
    Samples tone = Tone(frequency, 0.16, 8000);
    const gsm codec = gsm_create();
    for (size_t start = 0; start < tone.size(); start += 160) {
        gsm_frame frame;
        gsm_encode(codec, &tone[start], frame);
        packet.Raw(frame);
    }
    gsm_destroy(codec);
    return packet.Written();
}

struct OneProgramTest : testing::Test {
    SoundCard& card = OwnSoundCard();
};

TEST_F(OneProgramTest, APacketIsHeardIfItIsWhole)
{
    const Bytes speech = TonePacket(400);
    const Bytes cut(speech.begin(), speech.end() - 1);
    const struct {
        const char* name;
        Bytes packet;
        bool ignored;
        double seconds;
    } cases[] = {
        {"speech", speech, false, 0.48},
        {"speech that the player ignores", speech, true, 0.32},
        {"cut speech", cut, false, 0.32},
        {"frames that the codec refuses", Bytes(speech.size()), false, 0.48},
    };
    for (const auto& [name, packet, ignored, seconds] : cases) {
        SCOPED_TRACE(name);
        HandleVoiceDataPacket(speech);
        GlobalPrefs.IgnoreVoiceChat = ignored;
        HandleVoiceDataPacket(packet);
        GlobalPrefs.IgnoreVoiceChat = false;
        HandleVoiceDataPacket(speech);
        EXPECT_NEAR(double(card.HearAll().size()) / card.Rate, seconds, 0.01);
    }
}

TEST_F(OneProgramTest, DamagedPacketsDoNoHarm)
{
    ForEachDamaged(
        TonePacket(400), 5000, [](const Bytes& packet) { HandleVoiceDataPacket(packet); });
    card.HearAll();
}

TEST_F(OneProgramTest, WhatWasSaidStaysInItsChat)
{
    static std::vector<uint32_t> partners;
    SendVoicePacket = [](const ByteWriter& packet) {
        partners.push_back(ByteReader(packet.Written()).At(12).U32());
        std::this_thread::sleep_for(20ms); // a slow connection
    };
    SetVoiceChatUID(1);
    card.Speak(Syllables(130, 3, 10));
    card.Speak(Hum(0, 4 * buffer_size));
    while (!VoiceDataSent)
        std::this_thread::yield();
    SetVoiceChatUID(2);
    card.Speak(Hum(0, buffer_size));
    std::this_thread::sleep_for(50ms);
    EndVoiceChat();
    card.HangUp();
    EXPECT_EQ(std::ranges::count(partners, 2u), 0);
}

} // namespace
