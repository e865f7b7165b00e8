#pragma once

#include "base/bytes.h"
#include "base/result.h"

#include <array>
#include <optional>
#include <string>

// The Huffman code in which the texts of a room's tables travel. Client and server each build it
// from the same counts of bytes, so every step that decides a code word is part of the protocol.
//
// A coded text is a run of 32-bit words and one spare byte. Its bits go from bit 30 of the first
// word downwards, and end with the code word of byte 0.

using ByteCounts = std::array<uint32_t, 256>;

class RoomTextCode {
public:
    // From the content of huff.dat: how often each byte occurs.
    static Result<RoomTextCode> FromFile(ByteView file);

    // A text that passes the end of the bytes marks the reader bad.
    std::string Decode(ByteReader& reader) const;

    struct Word {
        uint32_t Bits = 0;
        int Length = 0; // 0 for a byte that was never counted
    };
    Word WordOf(uint8_t byte) const { return words_[byte]; }

private:
    explicit RoomTextCode(const std::array<uint8_t, 256>& lengths);

    std::array<Word, 256> words_{};

    // Longer words have the smaller numbers, and those of one length follow each other.
    std::array<uint8_t, 256> bytes_{};      // in the order of their words
    std::array<uint32_t, 32> first_word_{}; // by length
    std::array<uint32_t, 32> first_byte_{}; // by length: an index of bytes_

    // By the next eight bits: the length of the word that they begin, or 9 for a longer one.
    std::array<uint8_t, 256> short_lengths_{};
};

// Reads huff.dat, at the program's start.
void InitSHC();
const RoomTextCode& TheRoomTextCode();

// Takes the data folder's huff.dat, once: the player's may give a code that isn't the server's.
// False when that is no help.
[[nodiscard]] bool ReplaceRoomTextCode();

// What such a file holds.
Bytes CountsFile(const ByteCounts& counts);

// With the switch -q the bytes of all decoded texts are counted, to make a better huff.dat. Main
// thread only.
extern std::optional<ByteCounts> CalcFreq;
void StartCountingRoomTexts();
void CountText(ByteCounts& counts, std::string_view text); // with its end
