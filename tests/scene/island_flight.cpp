#include "scene/island_flight.h"

#include "scene/scene_corners.h"

#include <algorithm>
#include <numbers>
#include <numeric>
#include <span>

namespace {

constexpr float full_turn = 2 * std::numbers::pi_v<float>;
constexpr vec3 up = {0, 1, 0};
constexpr int solid = DrawTextured | DrawTestsDepth;

TextureMap* Texture(const std::string& name)
{
    return CurGfxDevice->LoadTexture("scene/" + name + ".tga");
}

bool CanBeSeen(const vec3& box_min, const vec3& box_max)
{
    return Get3DCubeInfo(box_min, box_max, nullptr) != ObjectClipStatus::Outside;
}

bool CanBeSeen(const vec3& foot, float radius, float height)
{
    return CanBeSeen(foot - vec3{radius, 0, radius}, foot + vec3{radius, height, radius});
}

// Gives the row of the horizon. The camera keeps so far from the ground that its cells stay small.
float PlaceCamera(uint32_t frame)
{
    const float turn =
        full_turn * (frame % IslandFlight::FramesARound) / IslandFlight::FramesARound;
    const float angle = turn + 1.15f;
    const float distance = 44 + 6 * std::sin(2 * turn), height = 16 + 3 * std::sin(3 * turn);
    const vec3 target = {Island::Cells / 2, 4, Island::Cells / 2};
    const vec3 position = {
        target.X + distance * std::cos(angle), height, target.Z + distance * std::sin(angle)};

    const vec3 ahead = Normalised(target - position);
    const vec3 across = Normalised(Cross(ahead, up));
    const vec3 down = Cross(ahead, across);

    constexpr float view_distance = 400, zoom = 1.5f;
    const float half_width = GfxDevice::Width / 2.f, half_height = GfxDevice::Height / 2.f;
    Set3DViewWindow(
        half_width, half_height, half_width, half_height, position,
        Transposed({across, down, ahead}), view_distance, zoom, zoom * half_width / half_height);
    return PolygonCorner(vec3{ahead.X, 0, ahead.Z} * CurXForm.Matrix).Y - GfxDevice::CoordOffsetY;
}

// Bands over the page's whole width, from one colour to another.
void DrawBands(float top, float bottom, int bands, const vec3& first, const vec3& last)
{
    const float left = GfxDevice::CoordOffsetX, right = left + GfxDevice::Width;
    const float z = 1 / GfxDevice::MaxZValue;
    for (int band = 0; band < bands; ++band) {
        const auto row = [&](int edge) {
            return GfxDevice::CoordOffsetY +
                   std::floor(std::lerp(top, bottom, float(edge) / bands));
        };
        const float y1 = row(band), y2 = row(band + 1);
        const Vertex3D corners[] = {{left, y1, z}, {right, y1, z}, {right, y2, z}, {left, y2, z}};
        const vec3 colour = first + (last - first) * (float(band) / std::max(bands - 1, 1));
        CurGfxDevice->FlatPolyZBufClear(corners, 4, colour.X, colour.Y, colour.Z);
    }
}

// Their colours are those of the texture "air", which brings them into the palette.
void DrawSkyAndSea(float horizon)
{
    constexpr vec3 zenith = {70, 130, 210}, haze = {215, 232, 245};
    constexpr vec3 far_sea = {140, 185, 215}, sea = {30, 92, 145};
    constexpr float hazy_rows = 64;
    CurGfxDevice->SetTextureMode(nullptr, DrawWritesDepth, nullptr);
    DrawBands(0, horizon, 32, zenith, haze);
    DrawBands(horizon, horizon + hazy_rows, 20, far_sea, sea);
    DrawBands(horizon + hazy_rows, GfxDevice::Height, 1, sea, sea);
}

void DrawFigures(TextureMap* texture, std::span<const Island::Figure> figures)
{
    // A texture repeats itself, so the far edges stay half a texel short of its end.
    const TextureScales scales = UseTexture(texture, solid);
    const float u = scales.U * (1 - 0.5f / texture->Width),
                v = scales.V * (1 - 0.5f / texture->Height);
    for (const auto& [foot, height] : figures) {
        const float radius = height * texture->Width / texture->Height / 2;
        const vec3 bottom = WorldSpaceToViewSpace(foot);
        if (bottom.Z < GfxDevice::MinZValue || !CanBeSeen(foot, radius, height))
            continue;
        const vec3 top = bottom + AlwaysFacesYouY * height, aside = AlwaysFacesYouX * radius;
        const VertexT corners[] = {
            PolygonCorner(top - aside, 0, 0), PolygonCorner(top + aside, u, 0),
            PolygonCorner(bottom + aside, u, v), PolygonCorner(bottom - aside, 0, v)};
        CurGfxDevice->TmapZbufLEPoly(corners, 4);
    }
}

constexpr int tower_sides = 8;
constexpr float roof_pitch = 1.9f; // its height over the tower's radius

// From a tower's middle to a corner; halves lie between two.
vec3 Outward(float corner)
{
    const float angle = full_turn * corner / tower_sides;
    return {std::cos(angle), 0, std::sin(angle)};
}

// The sun stands where the ground's texture has it.
float Sunlight(const vec3& outward)
{
    return 190 + 65 * Dot(outward, {0.94f, 0, 0.34f});
}

void DrawWalls(const Island::Tower& tower)
{
    constexpr uint16_t indices[] = {0, 1, 2, 3};
    constexpr float foundation = 0.8f; // for a slope
    const TextureScales scales = UseTexture(Texture("wall"), solid | DrawModulated);
    for (int side = 0; side < tower_sides; ++side) {
        const vec3 facing = Outward(side + 0.5f);
        if (Dot(facing, CurXForm.Position - tower.Foot) < 0)
            continue;
        const auto corner = [&](int right, int lower) {
            const float height = lower ? -foundation : tower.Height;
            const vec3 point = tower.Foot + Outward(side + right) * tower.Radius + up * height;
            return ListCorner(WorldSpaceToViewSpace(point), right * scales.U, lower * scales.V);
        };
        const CompatibleVertex corners[] = {corner(0, 0), corner(1, 0), corner(1, 1), corner(0, 1)};
        CurGfxDevice->TMapFSZBufIndexedPoly(
            corners, indices, 4, vec3{1, 1, 1} * Sunlight(facing), 4);
    }
}

vec3 TipOf(const Island::Tower& tower)
{
    return tower.Foot + up * (tower.Height + roof_pitch * tower.Radius);
}

void DrawRoof(const Island::Tower& tower)
{
    constexpr uint32_t tiles = 0xFFC8462F; // as in the texture "roofs"
    constexpr float overhang = 1.3f;
    std::vector<CompatibleVertex> corners;
    std::vector<uint16_t> indices;
    for (int side = 0; side < tower_sides; ++side) {
        const vec3 eaves =
            tower.Foot + Outward(side) * (tower.Radius * overhang) + up * tower.Height;
        corners.push_back(
            ListCorner(WorldSpaceToViewSpace(eaves), 0, 0, uint8_t(Sunlight(Outward(side)))));
        indices.insert(
            indices.end(), {tower_sides, uint16_t(side), uint16_t((side + 1) % tower_sides)});
    }
    corners.push_back(ListCorner(WorldSpaceToViewSpace(TipOf(tower)), 0, 0, 230));
    CurGfxDevice->SetTextureMode(nullptr, DrawTinted | DrawGouraud | DrawTestsDepth, nullptr);
    CurGfxDevice->GZBufTintedIndexedPolyList(
        corners.data(), indices.data(), 3, tower_sides, int(corners.size()),
        CurGfxDevice->MapARGBToColorHandleForGZBufTinted(tiles));
}

void DrawTower(const Island::Tower& tower)
{
    constexpr float flag_size = 2;
    if (!CanBeSeen(tower.Foot, tower.Radius + flag_size, TipOf(tower).Y - tower.Foot.Y + flag_size))
        return;
    DrawWalls(tower);
    DrawRoof(tower);

    // The pole stands near the picture's left edge.
    const vec3 tip = WorldSpaceToViewSpace(TipOf(tower) - up * 0.2f);
    const Island::Figure flag = {
        ViewSpaceToWorldSpace(tip + AlwaysFacesYouX * (0.4f * flag_size)), flag_size};
    DrawFigures(Texture("flag0"), {&flag, 1});
}

// A mesh divides by the depth and does no more, so its points have the window's scales already.
vec3 ForMesh(const vec3& in_view)
{
    return {in_view.X * WindowXScale, in_view.Y * WindowYScale, in_view.Z};
}

} // namespace

void IslandFlight::Draw(uint32_t frame)
{
    DrawSkyAndSea(PlaceCamera(frame));
    DrawFigures(Texture("cloud"), island_.Clouds);
    DrawFigures(Texture("wave"), island_.Waves);
    DrawFigures(Texture("boat"), island_.Boats);
    DrawGround();
    DrawRiver();
    DrawRoad();
    for (const Island::Tower& tower : island_.Towers)
        DrawTower(tower);
    DrawFigures(Texture("pine"), island_.Pines);
    DrawFigures(Texture("oak"), island_.Oaks);
    DrawTitle();
}

// In square patches. Each quarter of the island has a texture of its own.
void IslandFlight::DrawGround() const
{
    constexpr int patch = 8, points = patch + 1, quarter = Island::Cells / 2;
    std::array<vec3, 256> rises;
    for (size_t relief = 0; relief < rises.size(); ++relief)
        rises[relief] = ForMesh(up * Island::HeightOf(relief) * CurXForm.Matrix);

    for (int z = 0; z < Island::Cells; z += patch)
        for (int x = 0; x < Island::Cells; x += patch) {
            const uint8_t* relief = &island_.Relief[z * Island::Points + x];
            uint8_t highest = 0;
            for (int row = 0; row < points; ++row)
                highest = std::max(
                    highest, std::ranges::max(std::span(relief + row * Island::Points, points)));
            const vec3 corner = {float(x), 0, float(z)};
            if (!highest ||
                !CanBeSeen(corner, corner + vec3{patch, Island::HeightOf(highest), patch}))
                continue;

            // From the middle of the first texel to that of the last, or the far edge would show.
            TextureMap* texture = Texture("ground" + std::to_string(x / quarter + z / quarter * 2));
            const TextureScales scales = UseTexture(texture, solid);
            const auto part = [&](int cell) {
                return (0.5f + (texture->Width - 1.f) * cell / quarter) / texture->Width;
            };
            std::vector<float> uv;
            for (int i = 0; i < points * points; ++i)
                uv.insert(
                    uv.end(), {part(x % quarter + i % points) * scales.U,
                               part(z % quarter + i / points) * scales.V});

            CurGfxDevice->DrawDisplacementMesh(
                ForMesh(WorldSpaceToViewSpace(corner)), ForMesh(CurXForm.Matrix.R0),
                ForMesh(CurXForm.Matrix.R2), Island::Points, relief, uv.data(), 2 * points,
                rises.data(), points, points, WindowXOffset, WindowYOffset);
        }
}

void IslandFlight::DrawRoad() const
{
    const TextureScales scales = UseTexture(Texture("road"), solid);
    std::vector<CompatibleVertex> corners;
    float v = 0;
    for (const auto& [left, right] : island_.Road) {
        corners.push_back(ListCorner(WorldSpaceToViewSpace(left), 0, v));
        corners.push_back(ListCorner(WorldSpaceToViewSpace(right), scales.U, v));
        v += scales.V / 2;
    }
    std::vector<uint16_t> indices(corners.size());
    std::iota(indices.begin(), indices.end(), 0);
    CurGfxDevice->DrawZBufLEIndexedTriStrip(
        indices.data(), int(indices.size()), int(corners.size()), corners.data());
}

// Polygon by polygon, since not every device scrolls a strip.
void IslandFlight::DrawRiver() const
{
    const TextureScales scales = UseTexture(Texture("river"), solid);
    const float step = scales.V / 8;
    for (size_t i = 1; i < island_.River.size(); ++i) {
        const Island::Crossing &from = island_.River[i - 1], &to = island_.River[i];
        const float v = i % 8 * step;
        const VertexT corners[] = {
            PolygonCorner(WorldSpaceToViewSpace(from.Left), 0, v),
            PolygonCorner(WorldSpaceToViewSpace(from.Right), scales.U, v),
            PolygonCorner(WorldSpaceToViewSpace(to.Right), scales.U, v + step),
            PolygonCorner(WorldSpaceToViewSpace(to.Left), 0, v + step)};
        CurGfxDevice->TmapZbufLEPoly(corners, 4);
    }
}

void IslandFlight::DrawTitle()
{
    // Some devices tint a picture with the colour that was set last.
    CurGfxDevice->SetConstColorVal(255, 255, 255);
    CurGfxDevice->TmapBlit(14, 77, 12, 75, Texture("badge"));
    font_.PrintScaleF(88, 18, 2, "@ZThe Isle of @YDorure@Z");
}
