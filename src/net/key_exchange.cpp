#include "net/key_exchange.h"

#include "base/md5.h"
#include "platform/os_random.h"

namespace {

// A number below the modulus, its lowest digit first.
using LargeInt = std::array<uint32_t, 6>;

constexpr LargeInt modulus = {0x08334615, 0x40972152, 0x18351046,
                              0x49022735, 0x71381046, 0x55309224};

LargeInt Add(const LargeInt& a, const LargeInt& b)
{
    LargeInt sum, reduced;
    uint64_t carry = 0;
    int64_t borrow = 0;
    for (size_t i = 0; i < sum.size(); ++i) {
        carry += uint64_t(a[i]) + b[i];
        sum[i] = uint32_t(carry);
        carry >>= 32;
        borrow += int64_t(sum[i]) - modulus[i];
        reduced[i] = uint32_t(borrow);
        borrow >>= 32;
    }
    return borrow ? sum : reduced;
}

LargeInt Multiply(const LargeInt& a, const LargeInt& b)
{
    LargeInt product{};
    for (int bit = 191; bit >= 0; --bit) {
        product = Add(product, product);
        if (b[bit / 32] >> bit % 32 & 1)
            product = Add(product, a);
    }
    return product;
}

LargeInt Power(const LargeInt& base, uint64_t exponent)
{
    LargeInt power{1};
    for (int bit = 63; bit >= 0; --bit) {
        power = Multiply(power, power);
        if (exponent >> bit & 1)
            power = Multiply(power, base);
    }
    return power;
}

LargeInt FromBytes(ByteView bytes)
{
    LargeInt number{};
    for (size_t i = bytes.size(); i-- > 0;) {
        for (int bit = 0; bit < 8; ++bit)
            number = Add(number, number);
        number = Add(number, {bytes[i]});
    }
    return number;
}

// Pairs of bytes, without zero pairs at the high end.
Bytes ToBytes(const LargeInt& number)
{
    ByteWriter writer;
    for (const uint32_t digit : number)
        writer.U32(digit);
    Bytes bytes = writer.Written();
    while (!bytes.empty() && bytes.end()[-1] == 0 && bytes.end()[-2] == 0)
        bytes.resize(bytes.size() - 2);
    return bytes;
}

} // namespace

uint64_t NewSecret()
{
    std::array<uint8_t, 8> bytes;
    platform::RandomBytes(bytes);
    ByteReader reader(bytes);
    const uint64_t low = reader.U32();
    return low | uint64_t(reader.U32()) << 32;
}

Bytes PublicValue(uint64_t secret)
{
    return ToBytes(Power({3}, secret));
}

std::optional<Rijndael::Key> SharedKey(ByteView peer_value, uint64_t secret)
{
    const LargeInt value = FromBytes(peer_value);
    if (value == LargeInt{})
        return {};
    return MD5().Update(ToBytes(Power(value, secret))).Final();
}
