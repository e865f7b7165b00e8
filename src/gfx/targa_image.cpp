#include "base/files.h"
#include "gfx/true_color_bitmap.h"

#include <algorithm>

namespace {

constexpr int plain_colours = 2, runs_of_colours = 10; // types of files
constexpr int from_the_top = 0x20;

// One packet gives up to 128 pixels: different ones, or one repeated.
struct Packet {
    int Count;
    bool Repeats;
};

Packet ReadPacket(ByteReader& reader)
{
    const int code = reader.U8();
    return {(code & 0x7F) + 1, code >= 0x80};
}

} // namespace

Result<TrueColorBitmap> DecodeTarga(ByteView file, const std::string&)
{
    ByteReader reader(file);
    const int comment_size = reader.U8();
    const bool has_colour_map = reader.U8() != 0;
    const int type = reader.U8();
    const int width = reader.Skip(9).U16(), height = reader.U16();
    const int depth = reader.U8(), descriptor = reader.U8();
    reader.Skip(comment_size);
    if (has_colour_map)
        return Error{"Colormapped TGAs are not supported"};
    if (type != plain_colours && type != runs_of_colours)
        return Error{"neither plain nor run-length colours"};
    if (depth != 24 && depth != 32)
        return Error{"neither 24 nor 32 bits a pixel"};
    if (!IsImageSize(width, height))
        return Error{"its size is out of bounds"};

    TrueColorBitmap image(width, height);
    if (depth == 32)
        image.AlphaData.resize(size_t(width) * height);
    for (int row = 0; row < height && reader.Ok(); ++row) {
        const size_t first = size_t(descriptor & from_the_top ? row : height - 1 - row) * width;
        // What a packet holds beyond the row's end is dropped.
        for (int x = 0; x < width && reader.Ok();) {
            const Packet packet = type == plain_colours ? Packet{width, false} : ReadPacket(reader);
            ByteView pixel;
            for (int i = 0; i < packet.Count; ++i, ++x) {
                if (i == 0 || !packet.Repeats)
                    pixel = reader.Raw(depth / 8);
                if (x >= width || !reader.Ok())
                    continue;
                std::reverse_copy(
                    pixel.begin(), pixel.begin() + 3, &image.RGBData[(first + x) * 3]);
                if (depth == 32)
                    image.AlphaData[first + x] = pixel[3];
            }
        }
    }
    if (!reader.Ok())
        return Error{"the file ends too early"};
    return image;
}

bool TrueColorBitmap::WriteTGAFile(const std::string& name) const
{
    const bool has_alpha =
        std::ranges::any_of(AlphaData, [](uint8_t alpha) { return alpha < 255; });
    ByteWriter file;
    file.At(2).U8(plain_colours);
    file.At(12).U16(uint16_t(Width)).U16(uint16_t(Height));
    file.U8(has_alpha ? 32 : 24).U8(from_the_top);
    for (size_t i = 0; i < size_t(Width) * Height; ++i) {
        const uint8_t* colour = &RGBData[i * 3];
        file.U8(colour[2]).U8(colour[1]).U8(colour[0]);
        if (has_alpha)
            file.U8(AlphaData[i]);
    }
    OutputFile output(name);
    output.Write(file.Written());
    return output.Close();
}

Result<TrueColorBitmap> DecodePackedRows(ByteView file, const std::string&)
{
    ByteReader reader(file);
    const int width = reader.U16(), height = reader.U16();
    if (!IsImageSize(width, height))
        return Error{"its size is out of bounds"};
    TrueColorBitmap image(width, height);
    uint8_t* row = image.RGBData.data();
    for (int y = 0; y < height; ++y, row += width * 3) {
        reader.Skip(2);
        for (int channel = 0; channel < 3; ++channel) {
            const ByteView values = reader.Raw(width);
            for (size_t x = 0; x < values.size(); ++x)
                row[x * 3 + channel] = values[x];
        }
    }
    if (!reader.Ok())
        return Error{"the file ends too early"};
    return image;
}
