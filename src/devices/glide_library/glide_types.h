#pragma once

#include <array>
#include <cstdint>

// What the calls of the Glide library take and give. Colours are 0xAARRGGBB.

constexpr int MostTextureUnits = 2;

// A place in a unit's texture, whose longer side is 256 long, times the reciprocal depth Oow.
struct GrUnitPlace {
    float Sow = 0, Tow = 0, Oow = 0;
};
constexpr float GlideTextureSide = 256;

// X and Y may have this added. Colours run from 0 to 255, and Oow is 1 over the depth.
constexpr float GlideCoordinateOffset = 1 << 20;
constexpr int GlideFarthestDepth = 0xFFFF;
struct GrVertex {
    float X = 0, Y = 0;
    float R = 0, G = 0, B = 0, A = 0;
    float Oow = 0;
    std::array<GrUnitPlace, MostTextureUnits> Units;
};

// Level 0 has 256 texels on its longer side, and each further one half as many.
constexpr int SmallestGlideLevel = 8;

// From 0, eight times as wide as high, to 6, eight times as high as wide.
constexpr int SquareAspect = 3;

enum class GrTexelFormat { Palette8 = 0x5, Rgb565 = 0xA, Argb4444 = 0xC };

struct GrTexInfo {
    int SmallLevel = 0, LargeLevel = 0;
    int Aspect = SquareAspect;
    GrTexelFormat Format{};
    const void* Texels = nullptr; // of all these levels, the largest first; for a download only

    bool operator==(const GrTexInfo&) const = default;
};

enum class GrLevels { EvenAndOdd = 3 };
enum class GrTable { Palette = 2 };
enum class GrEdge { Wrap = 0, Clamp = 1 };

// A combine works out one of these for each channel.
enum class GrFunction {
    Local = 1,
    Scaled = 3, // the other value times the factor
    ScaledPlusLocal = 4,
    ScaledPlusLocalAlpha = 5,
};
enum class GrFactor { Zero = 0, Local = 1, LocalAlpha = 3, One = 8, OneMinusLocal = 9 };
enum class GrLocal { Corners = 0, Constant = 1 };
enum class GrOther { Corners = 0, Texture = 1, Constant = 2 };

enum class GrBlend {
    Zero = 0,
    SourceAlpha = 1,
    OppositeColour = 2, // for the source the destination's colour, and the other way round
    One = 4,
    OneMinusSourceAlpha = 5,
    OneMinusDestinationColour = 6,
};

enum class GrTest { Less = 1, LessOrEqual = 3, Greater = 4, Always = 7 };
enum class GrDepthMode { Off = 0, On = 2 };
enum class GrCulling { Off = 0, NegativeArea = 1, PositiveArea = 2 };
enum class GrDither { Off = 0, On = 2 };

// Entry i of the table stands for the depth 2^(i/4), and 255 for all fog.
enum class GrFog { Off = 0, ByAlpha = 1, ByTable = 2 };
using GrFogTable = std::array<uint8_t, 64>;

enum class GrResolution { R320x240 = 1, R512x384 = 3, R640x400 = 6, R640x480 = 7, R800x600 = 8 };
enum class GrBuffer { Front = 0, Back = 1 };
enum class GrControl { TakeMonitor = 1, LeaveMonitor = 2 };

// Bits of grSstStatus: how many commands the board can still take.
constexpr int GlideRoomShift = 12;
constexpr uint32_t GlideRoomMask = 0xFFFF;

enum class GrLock { Read = 0, Write = 1 };
enum class GrLockFormat { Rgb565 = 0, Any = 0xFF };
struct GrLfbInfo_t {
    int Size = 20;
    void* Pixels = nullptr; // 5-6-5
    int StrideInBytes = 0;
};

struct GrHardware {
    int BoardType = 0, ChipRevision = 0;
    int TextureUnits = 0;
    std::array<uint32_t, MostTextureUnits> UnitMemory{};
};
