#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Reading and writing packets and binary files. Numbers are little-endian.

using ByteView = std::span<const uint8_t>;
using Bytes = std::vector<uint8_t>;

// A text as it stands, without an end.
inline ByteView AsBytes(std::string_view text)
{
    return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

// Reads bytes that come from outside. Nothing passes their end: a number or an array beyond it is
// zero and marks the reader bad. So a handler reads all its fields, asks Ok once, and only then
// changes anything. The bytes must outlive the reader.
class ByteReader {
public:
    explicit ByteReader(ByteView bytes) : bytes_(bytes) {}

    bool Ok() const { return ok_; }
    size_t Position() const { return position_; }
    size_t Left() const { return bytes_.size() - position_; }

    // Goes on at an offset from the start.
    ByteReader& At(size_t offset);
    ByteReader& Skip(size_t size) { return At(position_ + size); }

    uint8_t U8() { return uint8_t(Number(1)); }
    uint16_t U16() { return uint16_t(Number(2)); }
    uint32_t U32() { return Number(4); }
    int8_t I8() { return int8_t(U8()); }
    int16_t I16() { return int16_t(U16()); }
    int32_t I32() { return int32_t(U32()); }

    // The next bytes, or none at all when fewer are left.
    ByteView Raw(size_t size);

    template <size_t Size>
    std::array<uint8_t, Size> Array()
    {
        std::array<uint8_t, Size> array{};
        const ByteView raw = Raw(Size);
        std::copy(raw.begin(), raw.end(), array.begin());
        return array;
    }

    // A text up to its end or that of the bytes. It may be missing: then it is empty and the
    // reader stays good.
    std::string Text();

    // A text in a field of fixed size, of which less may be left.
    std::string Text(size_t field_size);

    // A reader for the next bytes alone.
    ByteReader Part(size_t size) { return ByteReader(Raw(size)); }

    // A count of entries, cut to what the rest of the bytes can hold.
    int Count(uint32_t count, size_t entry_size) const;

private:
    uint32_t Number(size_t size);

    ByteView bytes_;
    size_t position_ = 0;
    bool ok_ = true;
};

// Builds a packet or file. What nobody sets is zero.
class ByteWriter {
public:
    // Goes on at an offset from the start, which may lie before or behind the end.
    ByteWriter& At(size_t offset);

    ByteWriter& U8(uint8_t number) { return Number(number, 1); }
    ByteWriter& U16(uint16_t number) { return Number(number, 2); }
    ByteWriter& U32(uint32_t number) { return Number(number, 4); }
    ByteWriter& Raw(ByteView bytes);

    ByteWriter& Text(std::string_view text); // with its end

    // Cut to what fits with its end.
    ByteWriter& Text(std::string_view text, size_t field_size);

    const Bytes& Written() const { return bytes_; }

private:
    ByteWriter& Number(uint32_t number, size_t size);

    Bytes bytes_;
    size_t position_ = 0;
};
