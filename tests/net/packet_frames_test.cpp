#include "base/log.h"
#include "base/lzs.h"
#include "damaged.h"
#include "hex.h"
#include "loopback.h"

namespace {

const Rijndael cipher(ByteReader(FromHex("000102030405060708090a0b0c0d0e0f")).Array<16>());

// A frame around what a peer may have encrypted, whole blocks or not.
Bytes Encrypted(const Bytes& plain)
{
    Bytes frame = ByteWriter().U16(uint16_t(2 + plain.size())).Raw(plain).Written();
    cipher.Encrypt(std::span(frame).subspan(2, plain.size() / 16 * 16));
    return frame;
}

Bytes Decode(Bytes frame)
{
    static Bytes buffer(LargestPacket);
    const ByteView packet = DecodeFrame(frame, cipher, buffer);
    return {packet.begin(), packet.end()};
}

TEST(PacketFramesTest, KnownFrames)
{
    const Rijndael other(ByteReader(FromHex("54783e144ff04450c50d8d8c916eb4b2")).Array<16>());
    const struct {
        const Rijndael& cipher;
        Bytes packet;
        const char* frame;
    } cases[] = {
        {other, MakePacket(9, {3, 0, 0, 0}), "1200bfd5f2e213ee0936780a4a6b992aaddb"},
        {other, MakePacket(81, {100, 0, 0, 0}), "120091759ddc12da5d027f182f252ec76449"},
        {cipher, MakePacket(105, {}), "12002d5f3aa6393f67d32816fc535d91b563"},
    };
    for (const auto& [key, packet, frame] : cases)
        EXPECT_EQ(EncodeFrame(packet, key), FromHex(frame));
}

TEST(PacketFramesTest, PaddingOfOtherPeersCountsItself)
{
    // Packet 9 as it is: its 4 bytes from the checksum on, behind their number.
    const Bytes body = FromHex("048009000900");
    for (const auto& [padding, accepted] : {
             std::pair("00000000000000000000", true),
             {"0a0a0a0a0a0a0a0a0a0a", true},
             {"0a0a0a0a090a0a0a0a0a", false},
             {"10101010101010101010", false},
         }) {
        Bytes plain = body;
        for (const uint8_t byte : FromHex(padding))
            plain.push_back(byte);
        EXPECT_EQ(Decode(Encrypted(plain)).size(), accepted ? 12 : 0) << padding;
        EXPECT_EQ(TakeLog().find("padDecrypt error -7") == std::string::npos, accepted) << padding;
    }
}

// A compressed body of so many bytes, all zero and so with the right checksum.
Bytes Compressed(size_t size)
{
    const Bytes packed = LZSEncode(Bytes(size));
    return ByteWriter().U16(uint16_t(packed.size())).Raw(packed).Written();
}

TEST(PacketFramesTest, FramesThatDontHoldAPacket)
{
    const struct {
        const char* name;
        Bytes plain;
        size_t size; // of the packet
        const char* log;
    } cases[] = {
        {"no whole blocks", FromHex("0480090009000000"), 0, "padDecrypt error -7"},
        {"no bytes", {}, 0, "padDecrypt error -7"},
        {"length beyond the end", FromHex("0f800900090000000000000000000000"), 0, "unpacked"},
        {"no type", FromHex("03800900090000000000000000000000"), 0, "unpacked"},
        {"wrong checksum", FromHex("04800900080000000000000000000000"), 0,
         "ERROR: packet checksum failed, pktln=6\n"},
        {"the largest packet", Compressed(65'527), 65'535, ""},
        {"a larger one", Compressed(65'528), 0, "unpacked"},
    };
    for (auto [name, plain, size, log] : cases) {
        if (plain.size() > 16)
            plain.resize(plain.size() / 16 * 16 + 16);
        EXPECT_EQ(Decode(Encrypted(plain)).size(), size) << name;
        EXPECT_NE(TakeLog().find(log), std::string::npos) << name;
    }
}

TEST(PacketFramesTest, AnyBytesDecodeToAPacketOrNothing)
{
    std::mt19937 random(1);
    Bytes text(3000);
    for (uint8_t& byte : text)
        byte = "aeiou  "[random() % 8];

    // Damaged behind the cipher, so that every length and reference is tried.
    Bytes frame = EncodeFrame(MakePacket(7, text), cipher);
    cipher.Decrypt(std::span(frame).subspan(2));
    const Bytes plain(frame.begin() + 2, frame.end());
    LogEnabled = false;
    ForEachDamaged(plain, 5000, [&](const Bytes& damaged) {
        const Bytes packet = Decode(Encrypted(damaged));
        EXPECT_EQ(packet.size(), packet.empty() ? 0 : ByteReader(packet).U16());
    });
    LogEnabled = true;
}

} // namespace
