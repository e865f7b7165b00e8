#include "base/bytes.h"

#include "base/text.h"

#include <algorithm>

namespace {

// A text as it stands in outside bytes, and how many of them it takes. A wide section counts only
// when it also ends within the bytes; any other 0x01 becomes a blank, so that no reader of the text
// mistakes it for a mark.
std::pair<std::string, size_t> TakeText(ByteView bytes)
{
    std::string text;
    bool endless[2] = {}; // whether no section ends from here on, for even and odd places
    size_t at = 0;
    while (at < bytes.size() && bytes[at] != 0) {
        const bool opens = bytes[at] == 1 && at + 1 < bytes.size() && bytes[at + 1] == 1;
        if (opens && !endless[at % 2]) {
            size_t end = at + 2;
            while (end + 1 < bytes.size() && !(bytes[end] <= 1 && bytes[end + 1] == 0))
                end += 2;
            if (end + 1 < bytes.size()) {
                const bool text_ends = bytes[end] == 0;
                text.append(bytes.begin() + at, bytes.begin() + end + (text_ends ? 0 : 2));
                at = end + 2;
                if (text_ends)
                    return {text, at};
                continue;
            }
            endless[at % 2] = true;
        }
        text += char(bytes[at] == 1 ? ' ' : bytes[at]);
        ++at;
    }
    return {text, std::min(at + 1, bytes.size())};
}

} // namespace

ByteReader& ByteReader::At(size_t offset)
{
    ok_ &= offset <= bytes_.size();
    position_ = std::min(offset, bytes_.size());
    return *this;
}

ByteView ByteReader::Raw(size_t size)
{
    if (size > Left()) {
        ok_ = false;
        position_ = bytes_.size();
        return {};
    }
    const ByteView raw = bytes_.subspan(position_, size);
    position_ += size;
    return raw;
}

uint32_t ByteReader::Number(size_t size)
{
    uint32_t number = 0;
    int shift = 0;
    for (const uint8_t byte : Raw(size)) {
        number |= uint32_t(byte) << shift;
        shift += 8;
    }
    return number;
}

std::string ByteReader::Text()
{
    const auto [text, size] = TakeText(bytes_.subspan(position_));
    position_ += size;
    return text;
}

std::string ByteReader::Text(size_t field_size)
{
    const ByteView field = Raw(std::min(field_size, Left()));
    return TakeText(field).first;
}

int ByteReader::Count(uint32_t count, size_t entry_size) const
{
    return int(std::min<size_t>(count, Left() / entry_size));
}

ByteWriter& ByteWriter::At(size_t offset)
{
    bytes_.resize(std::max(bytes_.size(), offset));
    position_ = offset;
    return *this;
}

ByteWriter& ByteWriter::Raw(ByteView bytes)
{
    const size_t start = position_;
    At(start + bytes.size());
    std::ranges::copy(bytes, bytes_.begin() + start);
    return *this;
}

ByteWriter& ByteWriter::Number(uint32_t number, size_t size)
{
    uint8_t bytes[4];
    for (uint8_t& byte : bytes) {
        byte = uint8_t(number);
        number >>= 8;
    }
    return Raw({bytes, size});
}

ByteWriter& ByteWriter::Text(std::string_view text)
{
    return Text(text, StrBytes(text));
}

ByteWriter& ByteWriter::Text(std::string_view text, size_t field_size)
{
    const std::string_view fitting = FitText(text, field_size).Text;
    const size_t end = position_ + field_size;
    Raw({reinterpret_cast<const uint8_t*>(fitting.data()), fitting.size()});
    return At(end);
}
