#include "base/lzs.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr int ring_size = 4096;
constexpr int shortest = 3, longest = 18;

// The ring's first bytes are spaces; the plain text begins behind them.
constexpr int spaces = ring_size - longest;

// Finds earlier places that begin with the same three bytes, newest first.
class Matches {
public:
    Matches() { std::ranges::fill(newest_, none); }

    void Add(const uint8_t* text, int at)
    {
        int& newest = newest_[Hash(text + at)];
        older_[at % ring_size] = newest;
        newest = at;
    }

    struct Match {
        int Start, Length;
    };

    // `most` is how many bytes may match.
    Match Longest(const uint8_t* text, int at, int most) const
    {
        Match best{0, 0};
        int tries = 24;
        for (int start = newest_[Hash(text + at)]; start > at - spaces && tries-- > 0;
             start = older_[start % ring_size]) {
            if (text[start + best.Length] != text[at + best.Length])
                continue;
            const int length =
                int(std::mismatch(text + at, text + at + most, text + start).first - (text + at));
            if (length > best.Length)
                best = {start, length};
            if (length == most)
                break;
        }
        return best;
    }

private:
    static constexpr int none = -ring_size;

    static size_t Hash(const uint8_t* text)
    {
        const uint32_t three = text[0] | text[1] << 8 | text[2] << 16;
        return three * 0x9E3779B1u >> 19;
    }

    std::array<int, 1 << 13> newest_;
    std::array<int, ring_size> older_;
};

} // namespace

Bytes LZSEncode(ByteView plain)
{
    // With a few of the ring's spaces in front, matches with them need no rule of their own. The
    // bytes behind the end let the hash read three anywhere.
    const int end = int(longest + plain.size());
    Bytes text(end + shortest, ' ');
    std::ranges::copy(plain, text.begin() + longest);

    Matches matches;
    for (int i = 0; i < longest; ++i)
        matches.Add(text.data(), i);

    Bytes packed;
    packed.reserve(plain.size() + plain.size() / 8 + 1);
    size_t flags = 0;
    for (int at = longest, item = 0; at < end; ++item) {
        if (item % 8 == 0) {
            flags = packed.size();
            packed.push_back(0);
        }
        int length = std::min(longest, end - at);
        const auto match = matches.Longest(text.data(), at, length);
        if (match.Length >= shortest) {
            const int start = (match.Start - longest + spaces) & (ring_size - 1);
            packed.push_back(uint8_t(start));
            packed.push_back(uint8_t((start >> 4 & 0xF0) | (match.Length - shortest)));
            length = match.Length;
        } else {
            packed[flags] |= 1 << item % 8;
            packed.push_back(text[at]);
            length = 1;
        }
        for (; length > 0; --length)
            matches.Add(text.data(), at++);
    }
    return packed;
}

std::optional<size_t> LZSDecode(ByteView packed, std::span<uint8_t> plain)
{
    // The plain text is its own ring: a place in the ring is a distance back from the end.
    const uint8_t* in = packed.data();
    const uint8_t* const in_end = in + packed.size();
    size_t out = 0;
    for (unsigned flags = 0; in < in_end; flags >>= 1) {
        if (flags <= 1)
            flags = *in++ | 0x100;
        if (in == in_end)
            break;
        if (flags & 1) {
            if (out == plain.size())
                return {};
            plain[out++] = *in++;
            continue;
        }
        if (in_end - in < 2)
            break;
        const size_t start = in[0] | (in[1] & 0xF0) << 4;
        const size_t length = (in[1] & 0x0F) + shortest;
        in += 2;
        if (length > plain.size() - out)
            return {};
        const size_t distance = (spaces + out - start - 1) % ring_size + 1;
        if (distance <= out && distance >= length) {
            std::memcpy(&plain[out], &plain[out - distance], length);
            out += length;
            continue;
        }
        for (size_t i = 0; i < length; ++i, ++out) {
            if (distance <= out)
                plain[out] = plain[out - distance];
            else // the ring as it begins: spaces, and behind them nothing
                plain[out] = distance - out <= spaces ? ' ' : 0;
        }
    }
    return out;
}
