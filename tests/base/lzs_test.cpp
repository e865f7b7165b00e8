#include "base/lzs.h"
#include "damaged.h"

#include <gtest/gtest.h>

namespace {

Bytes FromText(std::string_view text)
{
    return {text.begin(), text.end()};
}

Bytes Decode(const Bytes& packed, size_t size)
{
    Bytes plain(size);
    const auto decoded = LZSDecode(packed, plain);
    plain.resize(decoded.value_or(0));
    return decoded ? plain : FromText("does not fit");
}

TEST(LzsTest, KnownStreams)
{
    const struct {
        const char* plain;
        Bytes packed;
    } cases[] = {
        {"", {}},
        {"abc", {7, 'a', 'b', 'c'}},
        {"aaaaaa", {1, 'a', 0xEE, 0xF2}},
    };
    for (const auto& [plain, packed] : cases) {
        EXPECT_EQ(LZSEncode(FromText(plain)), packed);
        EXPECT_EQ(Decode(packed, 6), FromText(plain));
    }
    // 18 spaces out of the ring as it begins, and places behind them, which hold zeros.
    EXPECT_EQ(Decode({0, 0, 0x0F}, 18), Bytes(18, ' '));
    EXPECT_EQ(Decode({0, 0xFB, 0xF0}, 3), Bytes(3, 0));
    // A reference without its second byte is none.
    EXPECT_EQ(Decode({1, 'a', 0xEE}, 6), FromText("a"));
}

TEST(LzsTest, PacksAndUnpacksAnything)
{
    std::mt19937 random(1);
    const char* const words[] = {"the ", "card ", "of ", "brass ", "wings ", "          ", "\n"};
    for (const size_t size : {1, 17, 18, 19, 4095, 4096, 4097, 16'384, 300'000}) {
        Bytes noise(size), text;
        for (uint8_t& byte : noise)
            byte = uint8_t(random());
        while (text.size() < size)
            for (const char letter : std::string_view(words[random() % std::size(words)]))
                text.push_back(letter);
        text.resize(size);
        for (const Bytes& plain : {Bytes(size), Bytes(size, ' '), noise, text}) {
            const Bytes packed = LZSEncode(plain);
            EXPECT_LE(packed.size(), size + (size + 7) / 8);
            EXPECT_EQ(Decode(packed, size), plain);
            EXPECT_EQ(Decode(packed, size - 1), FromText("does not fit"));
        }
        if (size == 300'000) {
            EXPECT_LT(LZSEncode(text).size(), size / 3);
            EXPECT_LT(LZSEncode(Bytes(size, ' ')).size(), size / 8);
        }
    }
}

TEST(LzsTest, AnyBytesDecodeToSomethingOrNothing)
{
    Bytes noise(600);
    std::mt19937 random(2);
    for (uint8_t& byte : noise)
        byte = uint8_t(random());
    ForEachDamaged(noise, 3000, [](const Bytes& damaged) {
        Bytes plain(2000);
        if (const auto size = LZSDecode(damaged, plain)) {
            EXPECT_LE(*size, plain.size());
        }
    });
}

} // namespace
