#pragma once

#include "gfx/vectors.h"

#include <array>
#include <cstdint>

// The camera of a scene, for the current device. Main thread only.
//
// In view space z is the device's depth. What can be seen has x and y between -z and z, and z
// between the device's MinZValue and MaxZValue. On the page such a point lies at
//     x / z * WindowXScale + WindowXOffset,  y / z * WindowYScale + WindowYOffset.

struct ViewTransform {
    vec3 Position;               // of the viewer, in the world
    mat3 Matrix;                 // turns a direction in the world into one of view space
    float XScale, YScale, Scale; // by which that stretches x, y and z
};

// All is 0 before Set3DViewWindow.
extern ViewTransform CurXForm;
extern float WindowXScale, WindowYScale;
extern float WindowXOffset, WindowYOffset; // with the device's own

// The sides, in view space, of a square that faces the viewer and is 1 wide in the world.
extern vec3 AlwaysFacesYouX, AlwaysFacesYouY;

// The columns of `orientation` are the view's axes in the world. What is `view_distance` away gets
// the device's farthest depth. The factors narrow the view: 1 shows a right angle.
void Set3DViewWindow(
    float x_offset, float y_offset, float x_scale, float y_scale, const vec3& position,
    const mat3& orientation, float view_distance, float x_factor, float y_factor);

vec3 WorldSpaceToViewSpace(const vec3& point);

// Fatal when the view has no inverse.
vec3 ViewSpaceToWorldSpace(const vec3& point);

// A box that crosses the near plane alone counts as inside.
enum class ObjectClipStatus { Outside, Inside, Crossing };

// Where a box of the world lies. Unless it is outside, `size`, which may be null, gets about the
// length of its diagonal on the page.
ObjectClipStatus Get3DCubeInfo(const vec3& box_min, const vec3& box_max, float* size);

// How clear the air is, up to 255, at each 256th of the device's depths.
extern std::array<uint8_t, 257> FogCoeffTable;
void InitFogMappingTable();
