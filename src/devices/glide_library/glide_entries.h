#pragma once

#include "devices/glide_library/glide_types.h"

// The entry points of the Glide library, in the order in which they are bound, each with the bytes
// that its arguments take at four apiece. This one list makes the decorated names, the device's
// pointers and the library's table. Those that the device calls are BUILT and have their type here;
// glide_front.h says what their arguments mean.

#define GLIDE_DECORATED_NAME(name, bytes) "_" #name "@" #bytes

// clang-format off
#define GLIDE_ENTRIES(BUILT, STUB) \
    STUB(ConvertAndDownloadRle, 64) \
    STUB(grAADrawLine, 8) \
    STUB(grAADrawPoint, 4) \
    STUB(grAADrawPolygon, 12) \
    STUB(grAADrawPolygonVertexList, 8) \
    STUB(grAADrawTriangle, 24) \
    BUILT(grAlphaBlendFunction, 16, void(GrBlend, GrBlend, GrBlend, GrBlend)) \
    BUILT(grAlphaCombine, 20, void(GrFunction, GrFactor, GrLocal, GrOther, bool)) \
    STUB(grAlphaControlsITRGBLighting, 4) \
    BUILT(grAlphaTestFunction, 4, void(GrTest)) \
    BUILT(grAlphaTestReferenceValue, 4, void(uint8_t)) \
    BUILT(grBufferClear, 12, void(uint32_t, uint8_t, uint16_t)) \
    STUB(grBufferNumPending, 0) \
    BUILT(grBufferSwap, 4, void(int)) \
    STUB(grCheckForRoom, 4) \
    STUB(grChromakeyMode, 4) \
    STUB(grChromakeyValue, 4) \
    BUILT(grClipWindow, 16, void(int, int, int, int)) \
    BUILT(grColorCombine, 20, void(GrFunction, GrFactor, GrLocal, GrOther, bool)) \
    STUB(grColorMask, 8) \
    BUILT(grConstantColorValue, 4, void(uint32_t)) \
    STUB(grConstantColorValue4, 16) \
    BUILT(grCullMode, 4, void(GrCulling)) \
    STUB(grDepthBiasLevel, 4) \
    BUILT(grDepthBufferFunction, 4, void(GrTest)) \
    BUILT(grDepthBufferMode, 4, void(GrDepthMode)) \
    BUILT(grDepthMask, 4, void(bool)) \
    STUB(grDisableAllEffects, 0) \
    BUILT(grDitherMode, 4, void(GrDither)) \
    STUB(grDrawLine, 8) \
    BUILT(grDrawPlanarPolygon, 12, void(int, const int*, const GrVertex*)) \
    STUB(grDrawPlanarPolygonVertexList, 8) \
    STUB(grDrawPoint, 4) \
    BUILT(grDrawPolygon, 12, void(int, const int*, const GrVertex*)) \
    STUB(grDrawPolygonVertexList, 8) \
    BUILT(grDrawTriangle, 12, void(const GrVertex*, const GrVertex*, const GrVertex*)) \
    STUB(grErrorSetCallback, 4) \
    BUILT(grFogColorValue, 4, void(uint32_t)) \
    BUILT(grFogMode, 4, void(GrFog)) \
    BUILT(grFogTable, 4, void(const uint8_t*)) \
    BUILT(grGammaCorrectionValue, 4, void(float)) \
    STUB(grGlideGetState, 4) \
    STUB(grGlideGetVersion, 4) \
    BUILT(grGlideInit, 0, void()) \
    STUB(grGlideSetState, 4) \
    BUILT(grGlideShamelessPlug, 4, void(bool)) \
    BUILT(grGlideShutdown, 0, void()) \
    BUILT(grHints, 8, void(int, uint32_t)) \
    STUB(grLfbConstantAlpha, 4) \
    STUB(grLfbConstantDepth, 4) \
    BUILT(grLfbLock, 24, bool(GrLock, GrBuffer, GrLockFormat, int, bool, GrLfbInfo_t*)) \
    STUB(grLfbReadRegion, 28) \
    BUILT(grLfbUnlock, 8, void(GrLock, GrBuffer)) \
    STUB(grLfbWriteColorFormat, 4) \
    STUB(grLfbWriteColorSwizzle, 8) \
    STUB(grLfbWriteRegion, 32) \
    BUILT(grRenderBuffer, 4, void(GrBuffer)) \
    STUB(grResetTriStats, 0) \
    STUB(grSplash, 20) \
    BUILT(grSstControl, 4, void(GrControl)) \
    STUB(grSstIdle, 0) \
    STUB(grSstIsBusy, 0) \
    STUB(grSstOrigin, 4) \
    STUB(grSstPerfStats, 4) \
    STUB(grSstQueryBoards, 4) \
    BUILT(grSstQueryHardware, 4, bool(GrHardware*)) \
    STUB(grSstResetPerfStats, 0) \
    STUB(grSstScreenHeight, 0) \
    STUB(grSstScreenWidth, 0) \
    BUILT(grSstSelect, 4, void(int)) \
    BUILT(grSstStatus, 0, uint32_t()) \
    STUB(grSstVRetraceOn, 0) \
    STUB(grSstVideoLine, 0) \
    STUB(grSstWinClose, 0) \
    BUILT(grSstWinOpen, 28, bool(void*, GrResolution, int, int, int, int, int)) \
    STUB(grTexCalcMemRequired, 16) \
    BUILT(grTexClampMode, 12, void(int, GrEdge, GrEdge)) \
    BUILT(grTexCombine, 28, void(int, GrFunction, GrFactor, GrFunction, GrFactor, bool, bool)) \
    BUILT(grTexCombineFunction, 8, void(int, int)) \
    STUB(grTexDetailControl, 16) \
    BUILT(grTexDownloadMipMap, 16, void(int, uint32_t, GrLevels, const GrTexInfo*)) \
    BUILT(grTexDownloadMipMapLevel, 32, \
          void(int, uint32_t, int, int, int, GrTexelFormat, GrLevels, const void*)) \
    STUB(grTexDownloadMipMapLevelPartial, 40) \
    BUILT(grTexDownloadTable, 12, void(int, GrTable, const uint32_t*)) \
    STUB(grTexDownloadTablePartial, 20) \
    BUILT(grTexFilterMode, 12, void(int, int, int)) \
    STUB(grTexLodBiasValue, 8) \
    BUILT(grTexMaxAddress, 4, uint32_t(int)) \
    BUILT(grTexMinAddress, 4, uint32_t(int)) \
    BUILT(grTexMipMapMode, 12, void(int, int, bool)) \
    BUILT(grTexMultibase, 8, void(int, bool)) \
    BUILT(grTexMultibaseAddress, 20, void(int, int, uint32_t, GrLevels, const GrTexInfo*)) \
    STUB(grTexNCCTable, 8) \
    BUILT(grTexSource, 16, void(int, uint32_t, GrLevels, const GrTexInfo*)) \
    BUILT(grTexTextureMemRequired, 8, uint32_t(GrLevels, const GrTexInfo*)) \
    STUB(grTriStats, 8) \
    STUB(gu3dfGetInfo, 8) \
    STUB(gu3dfLoad, 8) \
    STUB(guAADrawTriangleWithClip, 12) \
    STUB(guAlphaSource, 4) \
    BUILT(guColorCombineFunction, 4, void(int)) \
    BUILT(guDrawPolygonVertexListWithClip, 8, void(int, const GrVertex*)) \
    STUB(guDrawTriangleWithClip, 12) \
    STUB(guEncodeRLE16, 16) \
    STUB(guEndianSwapBytes, 4) \
    STUB(guEndianSwapWords, 4) \
    BUILT(guFogGenerateExp, 8, void(uint8_t*, float)) \
    STUB(guFogGenerateExp2, 8) \
    STUB(guFogGenerateLinear, 12) \
    STUB(guFogTableIndexToW, 4) \
    STUB(guTexAllocateMemory, 60) \
    STUB(guTexChangeAttributes, 48) \
    STUB(guTexCombineFunction, 8) \
    STUB(guTexCreateColorMipMap, 0) \
    STUB(guTexDownloadMipMap, 12) \
    STUB(guTexDownloadMipMapLevel, 12) \
    STUB(guTexGetCurrentMipMap, 4) \
    STUB(guTexGetMipMapInfo, 4) \
    STUB(guTexMemQueryAvail, 4) \
    STUB(guTexMemReset, 0) \
    STUB(guTexSource, 4)
// clang-format on
