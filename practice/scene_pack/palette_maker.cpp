#include "practice/scene_pack/palette_maker.h"

#include "devices/palettised/colour_tables.h"
#include "gfx/pixel_formats.h"
#include "gfx/vectors.h"

#include <algorithm>

namespace {

using Rgb = vec3;
constexpr float Rgb::*channels[] = {&Rgb::X, &Rgb::Y, &Rgb::Z};

Rgb ColourAt(const uint8_t* bytes)
{
    return {float(bytes[0]), float(bytes[1]), float(bytes[2])};
}

uint16_t To565(const Rgb& colour)
{
    const auto held = [](float channel) { return uint8_t(std::min(channel, 255.f)); };
    return Format565::Pack(held(colour.X), held(colour.Y), held(colour.Z));
}

Rgb From565(uint16_t pixel)
{
    return {
        Format565::Red(pixel) * 255.f / Format565::MaxRed,
        Format565::Green(pixel) * 255.f / Format565::MaxGreen,
        Format565::Blue(pixel) * 255.f / Format565::MaxBlue};
}

Rgb Tinted(const Rgb& colour, int tint)
{
    return {tint & 4 ? colour.X : 0, tint & 2 ? colour.Y : 0, tint & 1 ? colour.Z : 0};
}

struct Sample {
    Rgb Colour;
    float Weight;
};

std::vector<Sample> SamplesOf(std::span<const TrueColorBitmap> pictures)
{
    constexpr std::pair<float, float> lights_and_weights[] = {
        {1, 1}, {0.75f, 0.02f}, {0.5f, 0.02f}};
    std::vector<float> counts(1 << 16);
    for (const TrueColorBitmap& picture : pictures)
        for (size_t i = 0; i < picture.AlphaData.size(); ++i)
            if (picture.AlphaData[i] >= LeastAlpha)
                for (const auto& [light, weight] : lights_and_weights)
                    counts[To565(ColourAt(&picture.RGBData[3 * i]) * light)] += weight;

    // The root keeps large pictures from taking all colours.
    std::vector<Sample> samples;
    for (size_t pixel = 0; pixel < counts.size(); ++pixel)
        if (counts[pixel] > 0)
            samples.push_back({From565(pixel), std::sqrt(counts[pixel])});
    return samples;
}

// Samples that share one colour of the palette.
struct Group {
    std::span<Sample> Samples;
    Rgb Mean{};
    Rgb Spread{}; // the weighted squares of their distances from it

    explicit Group(std::span<Sample> samples) : Samples(samples)
    {
        float weights = 0;
        for (const auto& [colour, weight] : samples) {
            Mean = Mean + colour * weight;
            weights += weight;
        }
        Mean = Mean * (weights > 0 ? 1 / weights : 0);
        for (const auto& [colour, weight] : samples)
            for (const auto channel : channels)
                Spread.*channel += weight * std::pow(colour.*channel - Mean.*channel, 2.f);
    }

    float Error() const { return Spread.X + Spread.Y + Spread.Z; }
};

// Again and again the worst group is cut in two, across its widest channel.
std::vector<Group> CutIntoGroups(std::span<Sample> samples, size_t count)
{
    std::vector<Group> groups = {Group(samples)};
    while (groups.size() < count) {
        Group& worst = *std::ranges::max_element(groups, {}, &Group::Error);
        const auto widest =
            std::ranges::max(channels, {}, [&](auto channel) { return worst.Spread.*channel; });
        const auto upper = std::ranges::stable_partition(worst.Samples, [&](const Sample& sample) {
            return sample.Colour.*widest < worst.Mean.*widest;
        });
        worst = Group({worst.Samples.begin(), upper.begin()});
        groups.emplace_back(upper);
    }
    return groups;
}

} // namespace

Bytes MakePalette(std::span<const TrueColorBitmap> pictures)
{
    std::vector<Rgb> colours = {{0, 0, 0}};
    for (int grey = 0; grey <= 255; grey += 51)
        colours.push_back(Rgb{1, 1, 1} * grey);
    for (int tint = 1; tint < ColourTables::Tints; ++tint)
        for (const float light : {64, 160, 255})
            colours.push_back(Tinted({light, light, light}, tint));

    std::vector<Sample> samples = SamplesOf(pictures);
    for (const Group& group : CutIntoGroups(samples, 256 - colours.size()))
        colours.push_back(group.Mean);

    Bytes palette;
    for (const Rgb& colour : colours)
        for (const auto channel : channels)
            palette.push_back(uint8_t(std::lround(colour.*channel)));
    return palette;
}

Bytes MakeColourTables(const Bytes& palette)
{
    const auto colour_of = [&](int index) { return ColourAt(&palette[3 * index]); };
    const auto nearest = [&](const Rgb& colour) {
        return FindColor1(
            std::lround(colour.X), std::lround(colour.Y), std::lround(colour.Z), palette.data());
    };
    ByteWriter file;
    Bytes by_565(1 << 16);
    for (size_t pixel = 0; pixel < by_565.size(); ++pixel)
        file.U16(by_565[pixel] = nearest(From565(pixel)));

    for (int level = 0; level < ColourTables::LightLevels; ++level)
        for (int index = 0; index < 256; ++index)
            file.U8(nearest(colour_of(index) * (level / (ColourTables::LightLevels - 1.f))));
    for (int index = 0; index < 256; ++index)
        for (int tint = 0; tint < ColourTables::Tints; ++tint)
            file.U8(nearest(Tinted(colour_of(index), tint)));

    // The three blends, and then the sum.
    constexpr std::pair<float, float> mixes[] = {
        {0.75f, 0.25f}, {0.25f, 0.75f}, {0.5f, 0.5f}, {1, 1}};
    for (const auto& [first_part, second_part] : mixes)
        for (int first = 0; first < 256; ++first)
            for (int second = 0; second < 256; ++second)
                file.U8(
                    by_565[To565(colour_of(first) * first_part + colour_of(second) * second_part)]);
    return file.Written();
}
