#include "scene/island.h"

#include "base/fail.h"
#include "gfx/true_color_bitmap.h"

#include <algorithm>
#include <numbers>
#include <random>
#include <span>

namespace {

constexpr vec3 middle = {Island::Cells / 2, 0, Island::Cells / 2};

constexpr vec3 road_bends[] = {{18, 0, 44}, {23, 0, 48}, {29, 0, 43}, {35, 0, 47}, {42, 0, 43},
                               {48, 0, 38}, {43, 0, 31}, {49, 0, 27}, {47, 0, 21}};
constexpr vec3 river_bends[] = {{24, 0, 24}, {27, 0, 28}, {33, 0, 31}, {31, 0, 36},
                                {27, 0, 39}, {32, 0, 45}, {30, 0, 49}, {31, 0, 53}};
constexpr Island::Tower towers[] = {{{42, 0, 42}, 1.7f, 6},    {{39, 0, 40.5f}, 1, 3.8f},
                                    {{45, 0, 40.5f}, 1, 4.2f}, {{43, 0, 45.2f}, 1.1f, 3.4f},
                                    {{47, 0, 21}, 1.1f, 4.6f}, {{18, 0, 44}, 1.1f, 4.2f}};
constexpr vec3 woods[] = {{13, 0, 29}, {23, 0, 35}, {37, 0, 23}, {53, 0, 27},
                          {40, 0, 13}, {14, 0, 49}, {50, 0, 49}, {36, 0, 35}};

// The standard fixes this generator's numbers, but not those of its distributions.
class Chance {
public:
    float Between(float least, float most)
    {
        return least + (most - least) * (generator_() % 4096) / 4096;
    }

    vec3 Around(const vec3& centre, float nearest, float farthest)
    {
        const float angle = Between(0, 2 * std::numbers::pi_v<float>);
        return centre + vec3{std::cos(angle), 0, std::sin(angle)} * Between(nearest, farthest);
    }

private:
    std::minstd_rand generator_;
};

// Corners are cut off until the way is smooth. It lies `lift` above the ground.
std::vector<Island::Crossing>
LayWay(const Island& island, std::span<const vec3> bends, float width, float lift)
{
    std::vector<vec3> line(bends.begin(), bends.end());
    for (int round = 0; round < 3; ++round) {
        std::vector<vec3> smoother = {line.front()};
        for (size_t i = 1; i < line.size(); ++i)
            for (const float part : {0.25f, 0.75f})
                smoother.push_back(line[i - 1] + (line[i] - line[i - 1]) * part);
        smoother.push_back(line.back());
        line = smoother;
    }
    const auto lifted = [&](const vec3& at) {
        return island.OnGround(at.X, at.Z) + vec3{0, lift, 0};
    };
    std::vector<Island::Crossing> way;
    for (size_t i = 1; i < line.size(); ++i) {
        const vec3 aside = Normalised(Cross({0, 1, 0}, line[i] - line[i - 1])) * (width / 2);
        way.push_back({lifted(line[i] - aside), lifted(line[i] + aside)});
    }
    return way;
}

bool HasRoomForTree(const Island& island, const vec3& foot)
{
    constexpr float shore = 0.7f, tree_line = 5.5f;
    const auto is_on_way = [&](const Island::Crossing& way) {
        return Length((way.Left + way.Right) * 0.5f - foot) < 1.6f;
    };
    const auto is_in_tower = [&](const Island::Tower& tower) {
        return Length(tower.Foot - foot) < tower.Radius + 2;
    };
    return foot.Y > shore && foot.Y < tree_line && std::ranges::none_of(island.Road, is_on_way) &&
           std::ranges::none_of(island.River, is_on_way) &&
           std::ranges::none_of(island.Towers, is_in_tower);
}

void PlantWoods(Island& island, Chance& chance)
{
    constexpr int tries_a_wood = 36;
    constexpr float lowest_pine = 1.9f;
    for (const vec3& wood : woods)
        for (int i = 0; i < tries_a_wood; ++i) {
            const vec3 place = chance.Around(wood, 0.5f, 6.5f);
            const vec3 foot = island.OnGround(place.X, place.Z);
            if (!HasRoomForTree(island, foot))
                continue;
            if (foot.Y + chance.Between(-0.6f, 0.6f) > lowest_pine)
                island.Pines.push_back({foot, chance.Between(1.8f, 2.8f)});
            else
                island.Oaks.push_back({foot, chance.Between(1.3f, 1.9f)});
        }
}

void FillSeaAndSky(Island& island, Chance& chance)
{
    for (int i = 0; i < 260; ++i)
        island.Waves.push_back({chance.Around(middle, 33, 130), 0.6f});
    for (int i = 0; i < 9; ++i)
        island.Boats.push_back({chance.Around(middle, 34, 70), 3.5f});
    for (int i = 0; i < 30; ++i) {
        const vec3 below = chance.Around(middle, 200, 300);
        island.Clouds.push_back(
            {below + vec3{0, chance.Between(22, 70), 0}, chance.Between(16, 32)});
    }
}

} // namespace

Island::Island()
{
    const TrueColorBitmap picture = ReadImage("scene/relief.png");
    if (picture.Width != Points || picture.Height != Points)
        Fail("scene/relief.png is missing or has the wrong size");
    for (size_t i = 0; i < Relief.size(); ++i)
        Relief[i] = picture.RGBData[3 * i];

    River = LayWay(*this, river_bends, 1.7f, 0.12f);
    Road = LayWay(*this, road_bends, 1.2f, 0.22f);
    for (const auto& [place, radius, height] : towers)
        Towers.push_back({OnGround(place.X, place.Z), radius, height});
    Chance chance;
    PlantWoods(*this, chance);
    FillSeaAndSky(*this, chance);
}

float Island::HeightOf(uint8_t relief)
{
    constexpr int shore = 30;
    return std::max(relief - shore, 0) * 0.055f;
}

vec3 Island::OnGround(float x, float z) const
{
    const int column = std::clamp(int(x), 0, Cells - 1), row = std::clamp(int(z), 0, Cells - 1);
    const auto along_row = [&](int at) {
        const uint8_t* relief = &Relief[at * Points + column];
        return std::lerp(HeightOf(relief[0]), HeightOf(relief[1]), x - column);
    };
    return {x, std::lerp(along_row(row), along_row(row + 1), z - row), z};
}
