#include "hex.h"
#include "net/aes.h"

#include <gtest/gtest.h>

namespace {

TEST(AesTest, StandardBlocks)
{
    const struct {
        const char *key, *plain, *encrypted;
    } cases[] = {
        {"000102030405060708090a0b0c0d0e0f", "00112233445566778899aabbccddeeff",
         "69c4e0d86a7b0430d8cdb78070b4c55a"},
        {"2b7e151628aed2a6abf7158809cf4f3c", "3243f6a8885a308d313198a2e0370734",
         "3925841d02dc09fbdc118597196a0b32"},
    };
    for (const auto& [key, plain, encrypted] : cases) {
        const Rijndael cipher(ByteReader(FromHex(key)).Array<16>());
        Bytes blocks = FromHex(std::string(plain) + plain);
        cipher.Encrypt(blocks);
        EXPECT_EQ(blocks, FromHex(std::string(encrypted) + encrypted));
        cipher.Decrypt(blocks);
        EXPECT_EQ(blocks, FromHex(std::string(plain) + plain));
    }
}

} // namespace
