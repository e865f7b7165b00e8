#pragma once

#include "base/archive.h"
#include "gfx/pixel_formats.h"
#include "gfx/run_length.h"

#include <array>
#include <optional>
#include <string>
#include <string_view>

// Textures: the named pictures that CurGfxDevice->LoadTexture gives. Main thread only.
//
// A texture stays until the device goes, so windows may keep pointers to it; its pixels come and go
// with the texture cache. It is looked for in the skin folder and then at its own path: as a
// picture of runs (.rle), as a precomputed one (.mip) or as an image file. `notgahook` hears of a
// missing picture; if it returns, a placeholder stands in until ReloadMissingTexture.

class TrueColorBitmap;
struct TextureControl;
enum class PixelFile : uint8_t;

constexpr size_t LongestTextureName = 12; // without its folder

// How a texture is shown, as the texture control file says.
struct TextureLook {
    bool AddMode = false; // its colours are added to those of the page
    bool AltAlpha = false;
    uint32_t Tint = ~0u; // ARGB
    int ScrollU = 0, ScrollV = 0, Rotate = 0;
    int PulsePeriod = 0;
    float PulseLow = 0, PulseHigh = 1;
    int AnimClock = 0; // an index of AnimTextureClocks
};

// Where a texture's pulse, scroll and rotation stand. Devices for scenes move them on once a page.
struct TextureMotion {
    std::optional<uint32_t> LastUpdateFrame;
    float PulseIntensity = 1;
    float ScrollOffsetU = 0, ScrollOffsetV = 0; // as parts of the texture
    float RotateCos = 1, RotateSin = 0;
};

// Bits of TextureMap::Flags: those of the control file that mean something here, and the texture's
// own from 0x2000 to 0x8000.
constexpr uint32_t TextureClampsU = 0x1, TextureClampsV = 0x2;
constexpr uint32_t TextureUnlit = 0x4;
constexpr uint32_t TextureKept = 0x10; // in the cache, and likewise TextureOneMip
constexpr uint32_t TextureStopsAtLastFrame = 0x20;
constexpr uint32_t TextureNeedsAlpha = 0x40;
constexpr uint32_t TextureHighColor = 0x80;
constexpr uint32_t TexturePaletted = 0x100;
constexpr uint32_t TextureOneMip = 0x200;
constexpr uint32_t TextureFullMip = 0x400;
constexpr uint32_t TextureColorCycles = 0x800;
constexpr uint32_t TextureHasAlpha = 0x2000;
constexpr uint32_t TextureMoves = 0x4000;
constexpr uint32_t TexturePulses = 0x8000;
constexpr uint32_t TextureFiftyFifty = 0x20000; // half of it and half of the page
constexpr uint32_t TextureModulated = 0x80000;

// Bits of TextureMap::Attributes
constexpr uint32_t TextureTransparent = 0x1; // the key colour or alpha counts
constexpr uint32_t TextureMoving = 0x2;
constexpr uint32_t TextureFromImage = 0x80;
constexpr uint32_t TexturePlaceholder = 0x100; // the picture is missing
constexpr uint32_t TextureDownloadTried = 0x400;
constexpr uint32_t TextureOfServer = 0x800;    // it may be missing wherever it lies
constexpr uint32_t TextureOfPlayer = 0x1000;   // likewise, but no server is asked for it
constexpr uint32_t TextureIncomplete = 0x2000; // its alias or a frame is missing

class TextureMap : public TextureLook, public TextureMotion, public PictureMargins {
public:
    TextureMap* Next = nullptr;
    std::string Name; // the last part of its path, in capitals; empty for one to render into
    std::string OrigPathName; // the path that it was first asked for
    std::string PathName;     // where its picture is read from: there or in the skin folder

    int Width = 0, Height = 0;
    MemoryPixelFormat MemFormat = MemoryPixelFormat::None;
    Bytes Pixels; // rows from the top, then smaller copies; empty while they are not in memory
    size_t MemRequired = 0; // by a precomputed picture of this format
    int MipLevels = 1;

    static constexpr uint8_t NoPalette = 0xFF;
    PixelFile PixelFileCode{}; // the kind of file that has such pixels
    uint8_t PaletteNumber = NoPalette;

    // For devices with texture memory of their own: they count each use of a texture.
    static inline uint32_t CurLRUCtr = 0;
    uint32_t LRUStamp = 0; // the count at its last use

    uint32_t Flags = 0, Attributes = 0;

    TextureMap* Alias = nullptr; // whose picture it shows
    TextureMap* NextAnimFrame = nullptr;
    int AnimTotalTime = 0; // on the first frame; 0 without animation
    int AnimEndTime = 0;   // of this frame

    explicit TextureMap(std::string_view path);
    TextureMap(int width, int height, MemoryPixelFormat format); // to render into
    virtual ~TextureMap() = default;

    // Makes sure that the size is known and the pixels are in memory.
    void PullIntoMainMemory();

    // The same for the device's own memory, if it has some.
    virtual void PullIntoTextureMemory(int /*texture_unit*/) {}

    // Drops everything, so that the texture is looked for anew.
    void Forget();

    // The frame that shows now, of an animated texture.
    TextureMap& CurrentFrame();

    // The texture whose picture it shows, itself or its alias. The pixels are in memory until the
    // next texture is pulled in.
    TextureMap& Picture();

    // What texture coordinates from 0 to 1 are multiplied by for polygons. Their textures have
    // sides that are powers of two.
    virtual void GetTextureMapScales(float& u, float& v) const;

    bool IsTransparentPixel(int x, int y);

    // For any other no file is read.
    bool HasSoundName() const { return !Name.empty() && Name.size() <= LongestTextureName; }

protected:
    virtual void LeaveTextureMemory() {} // the copy there is out of date

private:
    void InitTexture();
    std::optional<std::string> SkinPath() const; // if the skin folder has this texture
    void ApplyTCInfo(const TextureControl& control);
    void TakeAlias(const std::string& name);
    bool LeadsBack(const TextureMap* next, TextureMap* TextureMap::*link) const;
    void AddFrames(const TextureControl& control);

    void ReadPicture();
    void NotePixelFile(PixelFile file);
    bool TakeRuns();
    bool TakePrecomputed();
    bool TakeImageFile();
    void TakeImage(const TrueColorBitmap& image);
    void TakePixels(Bytes pixels);
    void TakePlaceholder();

    // Where to look before the folders: nowhere for a picture from the skin folder.
    const ArchiveList& Archives(const ArchiveList& archives) const;
    bool IsOfRuns() const { return Name.find(".RLE") != Name.npos; }

    enum class State { Unknown, BeingSetUp, Known };
    State state_ = State::Unknown;
};

// What LoadTexture has given for this name before, or null.
TextureMap* FindTexture(std::string_view name);

extern TextureMap* FrozenTexture; // if set, devices for scenes draw it in place of any other

extern std::array<int, 6> AnimTextureClocks; // they choose the frames of animated textures

// Called for a texture whose picture is missing. At first it ends the program.
extern void (*notgahook)(TextureMap* texture);

// All that a hook has to do in a program that downloads nothing: pictures that players may lack are
// logged once and get their placeholder, and any other ends the program.
void AcceptMissingTexture(TextureMap* texture);

extern ArchiveList TexturePig; // precomputed textures
extern ArchiveList RLEPig;     // pictures of runs
void LoadTexturePig();
