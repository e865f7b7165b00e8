#include "base/md5.h"

#include "base/text_format.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace {

const std::array<uint32_t, 64> sines = [] {
    std::array<uint32_t, 64> table;
    for (int i = 0; i < 64; ++i)
        table[i] = uint32_t(std::abs(std::sin(i + 1)) * 0x1p32);
    return table;
}();

constexpr int turns[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

} // namespace

void MD5::TakeBlock(const uint8_t* block)
{
    std::array<uint32_t, 16> words;
    for (uint32_t& word : words) {
        word = block[0] | block[1] << 8 | block[2] << 16 | uint32_t(block[3]) << 24;
        block += 4;
    }
    auto [a, b, c, d] = state_;
    const auto round = [&](int number, int word_step, int first_word, auto mix) {
        for (int i = 0; i < 16; ++i) {
            const uint32_t sum =
                a + mix() + sines[16 * number + i] + words[(word_step * i + first_word) % 16];
            a = d;
            d = c;
            c = b;
            b += std::rotl(sum, turns[number][i % 4]);
        }
    };
    round(0, 1, 0, [&] { return (b & c) | (~b & d); });
    round(1, 5, 1, [&] { return (b & d) | (c & ~d); });
    round(2, 3, 5, [&] { return b ^ c ^ d; });
    round(3, 7, 0, [&] { return c ^ (b | ~d); });
    state_ = {state_[0] + a, state_[1] + b, state_[2] + c, state_[3] + d};
}

MD5& MD5::Update(ByteView bytes)
{
    while (!bytes.empty()) {
        const size_t filled = size_ % 64;
        const size_t taken = std::min(bytes.size(), 64 - filled);
        if (taken == 64) {
            TakeBlock(bytes.data());
        } else {
            std::copy_n(bytes.begin(), taken, block_.begin() + filled);
            if (filled + taken == 64)
                TakeBlock(block_.data());
        }
        size_ += taken;
        bytes = bytes.subspan(taken);
    }
    return *this;
}

MD5Digest MD5::Final()
{
    const uint64_t bits = size_ * 8;
    Update(Bytes{0x80});
    Update(Bytes((64 + 56 - size_ % 64) % 64));
    Update(ByteWriter().U32(uint32_t(bits)).U32(uint32_t(bits >> 32)).Written());

    MD5Digest digest;
    for (size_t i = 0; i < digest.size(); ++i)
        digest[i] = uint8_t(state_[i / 4] >> i % 4 * 8);
    return digest;
}

MD5Digest DigestOf(ByteView bytes)
{
    return MD5().Update(bytes).Final();
}

std::string ConvertStringToMD5(std::string_view text)
{
    std::string digits;
    for (const uint8_t byte : DigestOf(AsBytes(text)))
        digits += StringPrintF("%02x", byte);
    return digits;
}
