#include "devices/scene_view.h"

#include "base/fail.h"
#include "gfx/gfx_device.h"

#include <algorithm>

ViewTransform CurXForm{};
float WindowXScale = 0, WindowYScale = 0;
float WindowXOffset = 0, WindowYOffset = 0;
vec3 AlwaysFacesYouX{}, AlwaysFacesYouY{};
std::array<uint8_t, 257> FogCoeffTable{};

namespace {

mat3 inverse_of_view_matrix{};

enum Plane : unsigned { Near = 1, Right = 2, Left = 4, Bottom = 8, Top = 0x10, Far = 0x20 };

// The planes of the view volume that a point lies beyond.
unsigned Outcode(const vec3& point)
{
    const auto beyond = [](bool is_beyond, Plane plane) { return is_beyond ? plane : 0u; };
    return beyond(point.Z < GfxDevice::MinZValue, Near) |
           beyond(point.Z > GfxDevice::MaxZValue, Far) | beyond(point.X > point.Z, Right) |
           beyond(point.X < -point.Z, Left) | beyond(point.Y > point.Z, Bottom) |
           beyond(point.Y < -point.Z, Top);
}

} // namespace

void Set3DViewWindow(
    float x_offset, float y_offset, float x_scale, float y_scale, const vec3& position,
    const mat3& orientation, float view_distance, float x_factor, float y_factor)
{
    WindowXScale = x_scale;
    WindowYScale = y_scale;
    WindowXOffset = GfxDevice::CoordOffsetX + x_offset;
    WindowYOffset = GfxDevice::CoordOffsetY + y_offset;

    const auto [across, down, ahead] = Transposed(orientation);
    const float scale = GfxDevice::MaxZValue / view_distance;
    const float x = x_factor * scale, y = y_factor * scale;
    CurXForm = {position, Transposed({across * x, down * y, ahead * scale}), x, y, scale};
    inverse_of_view_matrix = {across * (1 / x), down * (1 / y), ahead * (1 / scale)};

    const vec3 level = Normalised({across.X, 0, across.Z});
    AlwaysFacesYouX = level * CurXForm.Matrix;
    AlwaysFacesYouY = Cross(level, ahead) * CurXForm.Matrix;
}

vec3 WorldSpaceToViewSpace(const vec3& point)
{
    return (point - CurXForm.Position) * CurXForm.Matrix;
}

vec3 ViewSpaceToWorldSpace(const vec3& point)
{
    const vec3 in_world = point * inverse_of_view_matrix + CurXForm.Position;
    const float error = Length(WorldSpaceToViewSpace(in_world) - point);
    if (!(error <= 1)) // a factor of 0 gives no number
        Fail("ViewSpaceToWorldSpace off by %f", error);
    return in_world;
}

ObjectClipStatus Get3DCubeInfo(const vec3& box_min, const vec3& box_max, float* size)
{
    const vec3 first = WorldSpaceToViewSpace(box_min), diagonal = box_max - box_min;
    unsigned beyond_all = ~0u, beyond_any = 0;
    for (const float x : {0.f, diagonal.X})
        for (const float y : {0.f, diagonal.Y})
            for (const float z : {0.f, diagonal.Z}) {
                const unsigned planes = Outcode(first + vec3{x, y, z} * CurXForm.Matrix);
                beyond_all &= planes;
                beyond_any |= planes;
            }
    if (beyond_all)
        return ObjectClipStatus::Outside;

    if (size) {
        constexpr float nearest = 0.0001f, endless = 1e20f;
        const float middle_depth = first.Z + (diagonal * CurXForm.Matrix).Z / 2;
        *size = middle_depth >= nearest ? Length(diagonal) * WindowXScale / middle_depth : endless;
    }
    return beyond_any & ~Near ? ObjectClipStatus::Crossing : ObjectClipStatus::Inside;
}

void InitFogMappingTable()
{
    constexpr int last_clear = 128, thickening = 127;
    for (int i = 0; i < int(FogCoeffTable.size()); ++i)
        FogCoeffTable[i] = 255 - 255 * std::clamp(i - last_clear, 0, thickening) / thickening;
}
