#include "net/aes.h"

#include <bit>

namespace {

// Values are polynomials over two elements, modulo x^8 + x^4 + x^3 + x + 1.
constexpr uint8_t Double(uint8_t value)
{
    return uint8_t(value << 1 ^ (value >> 7) * 0x1B);
}

constexpr uint8_t Multiply(uint8_t value, int factor)
{
    uint8_t product = 0;
    for (; factor; factor >>= 1, value = Double(value))
        if (factor & 1)
            product ^= value;
    return product;
}

// What one direction does with a byte: in the last round it is replaced; before that it is also
// spread over the four bytes of a column.
struct Tables {
    std::array<uint8_t, 256> replace;
    std::array<std::array<uint32_t, 256>, 4> spread; // by the byte's row
};

constexpr Tables MakeTables(const std::array<uint8_t, 256>& replace, std::array<int, 4> factors)
{
    Tables tables{replace, {}};
    for (int value = 0; value < 256; ++value) {
        uint32_t column = 0;
        for (int row = 0; row < 4; ++row)
            column |= uint32_t(Multiply(replace[value], factors[row])) << 8 * row;
        for (int row = 0; row < 4; ++row)
            tables.spread[row][value] = std::rotl(column, 8 * row);
    }
    return tables;
}

constexpr std::array<uint8_t, 256> MakeReplacements()
{
    // The powers of 3 are all values but 0, so 3^i has the inverse 3^(255 - i).
    std::array<uint8_t, 256> powers{1};
    for (int i = 1; i < 256; ++i)
        powers[i] = Multiply(powers[i - 1], 3);

    std::array<uint8_t, 256> replace{0x63};
    for (int i = 0; i < 255; ++i) {
        const uint8_t inverse = powers[255 - i];
        uint8_t mixed = 0x63;
        for (int turn = 0; turn < 5; ++turn)
            mixed ^= std::rotl(inverse, turn);
        replace[powers[i]] = mixed;
    }
    return replace;
}

constexpr std::array<uint8_t, 256> Reverse(const std::array<uint8_t, 256>& replace)
{
    std::array<uint8_t, 256> reverse{};
    for (int value = 0; value < 256; ++value)
        reverse[replace[value]] = uint8_t(value);
    return reverse;
}

constexpr Tables encrypt_tables = MakeTables(MakeReplacements(), {2, 1, 1, 3});
constexpr Tables decrypt_tables = MakeTables(Reverse(MakeReplacements()), {14, 9, 13, 11});

using Block = std::array<uint32_t, 4>; // four columns, the top row in the lowest byte

constexpr uint8_t Row(uint32_t column, int row)
{
    return uint8_t(column >> 8 * row);
}

// Each row comes from a column further on: to the right when encrypting (1), else to the left (3).
template <int Step>
void Cipher(std::span<uint8_t> blocks, const Tables& tables, const std::array<Block, 11>& keys)
{
    for (uint8_t* at = blocks.data(); at < blocks.data() + blocks.size(); at += sizeof(Block)) {
        Block block, next;
        for (int i = 0; i < 4; ++i) {
            const uint8_t* in = at + 4 * i;
            block[i] = (in[0] | in[1] << 8 | in[2] << 16 | uint32_t(in[3]) << 24) ^ keys[0][i];
        }
        for (int round = 1; round < 10; ++round) {
            for (int i = 0; i < 4; ++i) {
                next[i] = keys[round][i];
                for (int row = 0; row < 4; ++row)
                    next[i] ^= tables.spread[row][Row(block[(i + Step * row) % 4], row)];
            }
            block = next;
        }
        for (int i = 0; i < 4; ++i)
            for (int row = 0; row < 4; ++row)
                at[4 * i + row] =
                    tables.replace[Row(block[(i + Step * row) % 4], row)] ^ Row(keys[10][i], row);
    }
}

} // namespace

Rijndael::Rijndael(const Key& key)
{
    for (int i = 0; i < 4; ++i)
        encrypt_[0][i] = ByteReader(key).Skip(4 * i).U32();
    uint8_t constant = 1;
    for (int round = 1; round <= 10; ++round) {
        uint32_t change = constant;
        for (int row = 0; row < 4; ++row)
            change ^= encrypt_tables.replace[Row(encrypt_[round - 1][3], (row + 1) % 4)] << 8 * row;
        for (int i = 0; i < 4; ++i)
            encrypt_[round][i] = change ^= encrypt_[round - 1][i];
        constant = Double(constant);
    }

    // Backwards the rounds take the keys in the opposite order, those between with their bytes
    // spread the way that decrypting does.
    for (int round = 0; round <= 10; ++round) {
        decrypt_[round] = encrypt_[10 - round];
        if (round % 10 == 0)
            continue;
        for (uint32_t& column : decrypt_[round]) {
            uint32_t spread = 0;
            for (int row = 0; row < 4; ++row)
                spread ^= decrypt_tables.spread[row][encrypt_tables.replace[Row(column, row)]];
            column = spread;
        }
    }
}

void Rijndael::Encrypt(std::span<uint8_t> blocks) const
{
    Cipher<1>(blocks, encrypt_tables, encrypt_);
}

void Rijndael::Decrypt(std::span<uint8_t> blocks) const
{
    Cipher<3>(blocks, decrypt_tables, decrypt_);
}
