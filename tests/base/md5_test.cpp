#include "base/md5.h"
#include "hex.h"

#include <gtest/gtest.h>

namespace {

TEST(MD5Test, StandardDigestsFromPiecesOfAnySize)
{
    const struct {
        std::string_view text;
        const char* digest;
    } cases[] = {
        {"", "d41d8cd98f00b204e9800998ecf8427e"},
        {"a", "0cc175b9c0f1b6a831c399e269772661"},
        {"abc", "900150983cd24fb0d6963f7d28e17f72"},
        {"message digest", "f96b697d7cb7938d525a2f31aaf161d0"},
        {"abcdefghijklmnopqrstuvwxyz", "c3fcd3d76192e4007dfb496cca67e13b"},
        {"ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789",
         "d174ab98d277d9f5a5611c2c9f419d9f"},
        {"12345678901234567890123456789012345678901234567890123456789012345678901234567890",
         "57edf4a22be3c955ac49da2e2107b67a"},
    };
    for (const auto& [text, digest] : cases) {
        const Bytes bytes(text.begin(), text.end());
        for (size_t piece = 1; piece <= bytes.size() + 1; ++piece) {
            MD5 md5;
            for (size_t at = 0; at < bytes.size(); at += piece)
                md5.Update(ByteView(bytes).subspan(at, std::min(piece, bytes.size() - at)));
            const MD5Digest result = md5.Final();
            EXPECT_EQ(Bytes(result.begin(), result.end()), FromHex(digest))
                << text << " in pieces of " << piece;
        }
    }
}

} // namespace
