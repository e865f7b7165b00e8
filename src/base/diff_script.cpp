#include "base/diff_script.h"

std::optional<Bytes> ApplyDiffs2(ByteView old, ByteView script, size_t most)
{
    Bytes result;
    ByteReader reader(script);
    int64_t place = 0; // in the old bytes, behind the last copy

    while (reader.Left() > 0) {
        const uint8_t operation = reader.U8();
        size_t length = operation & 0x7F;
        bool copies = operation >= 0x80;
        int offset = 0;
        if (operation == 0) {
            length = reader.U16();
            offset = reader.I16();
            copies = true;
        } else if (operation > 0x80) {
            offset = reader.I8();
        } else if (operation == 0x80) {
            length = reader.U8();
            copies = length != 0;
            if (copies) {
                offset = reader.I16();
            } else {
                length = reader.U16();
                length |= reader.U8() << 16;
            }
        }

        ByteView piece;
        if (copies) {
            place += offset;
            if (length > 0) { // a copy of nothing only moves, also to outside
                if (place < 0 || place + int64_t(length) > int64_t(old.size()))
                    return {};
                piece = old.subspan(size_t(place), length);
            }
            place += int64_t(length);
        } else {
            piece = reader.Raw(length);
        }
        if (!reader.Ok() || piece.size() > most - result.size())
            return {};
        result.insert(result.end(), piece.begin(), piece.end());
    }
    return result;
}
