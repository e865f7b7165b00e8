#include "devices/direct3d/d3d_texture_memory.h"

#include "base/fail.h"
#include "base/log.h"
#include "devices/direct3d/d3d_states.h"
#include "devices/texture_victims.h"

#include <bit>
#include <cstring>

namespace {

constexpr int large_side = 256;
constexpr size_t least_memory_for_large_levels = 4 << 20;
constexpr int least_pitch = 8;
constexpr DDCOLORKEY colorkey = {0, 0};

// Down to a side of 1.
int LevelsOf(int side)
{
    return std::bit_width(unsigned(side));
}

int SideAt(int side, int level)
{
    return std::max(side >> level, 1);
}

size_t TexelsOfLevels(int width, int height, int levels)
{
    return MipMapHeader{.Width = width, .Height = height, .Levels = levels}.PixelCount();
}

const DDPIXELFORMAT& TexturePixelFormat(MemoryPixelFormat format)
{
    return format == MemoryPixelFormat::Rgb565     ? PixelFormat565
           : format == MemoryPixelFormat::Rgb555   ? PixelFormat555
           : format == MemoryPixelFormat::Palette8 ? PixelFormatPal8
                                                   : PixelFormat4444;
}

DDSURFACEDESC DescriptionOf(const SurfaceShape& shape, uint32_t memory)
{
    return D3DHardware::TextureDescription(
        shape.Width, shape.Height, shape.Levels, TexturePixelFormat(shape.Format), memory);
}

std::array<uint16_t, 256>
MapPalToHighColor(const std::array<PALETTEENTRY, 256>& entries, MemoryPixelFormat format)
{
    const auto pack = format == MemoryPixelFormat::Rgb565 ? Format565::Pack : Format555::Pack;
    std::array<uint16_t, 256> colours;
    std::ranges::transform(entries, colours.begin(), [&](const PALETTEENTRY& entry) {
        return pack(entry.Red, entry.Green, entry.Blue);
    });
    return colours;
}

void CheckCreation(const TextureMap& texture, HRESULT result)
{
    CheckResult(result, "couldn't create dest texture surface:" + texture.PathName + "!");
}

// Null after the last.
void GoToNextLevel(IDirectDrawSurface*& level)
{
    IDirectDrawSurface* next;
    level->GetAttachedSurface(DDSCAPS_TEXTURE | DDSCAPS_MIPMAP, &next);
    std::exchange(level, next)->Release();
}

} // namespace

DirectXTexture& DirectXTexture::Behind(TextureMap& texture)
{
    return texture.Alias ? Behind(*texture.Alias) : static_cast<DirectXTexture&>(texture);
}

void DirectXTexture::PullIntoTextureMemory(int)
{
    LRUStamp = CurLRUCtr;
    if (!Surface)
        PullIntoMainMemory();        // which brings a forgotten texture all the way
    if (!Surface && !Pixels.empty()) // an alias has none, nor may one that is still being set up
        memory_.Place(*this);
}

void DirectXTexture::ReleaseSurface()
{
    CheckResult(ReleaseAndClear(Surface), "Release1 fail");
    const HRESULT references = ReleaseAndClear(D3DTexture);
    CheckResult(references, "Release2 fail");
    if (references != 0)
        Log("lpdxtexture: %s ref count = %d???", PathName.c_str(), references);
}

PixelFile D3DTextureMemory::ChooseFormat(DirectXTexture& texture, const MipMapHeader& header) const
{
    const bool has_alpha = header.Flags & MipMapHeader::Transparent;
    const bool wants_high_colour =
        !has_alpha && (force_high_color_ || hardware_.MustConvertPal8ToHighColor);
    PixelFile file;
    if (has_alpha && hardware_.D3DCapFlags.AlphaTextures) {
        texture.MemFormat = MemoryPixelFormat::Argb4444;
        file = PixelFile::Argb4444;
    } else if (wants_high_colour || texture.Attributes & TextureFromImage) { // it has no indices
        texture.MemFormat = hardware_.HighColorFormat();
        file = PixelFile::Rgb565;
    } else {
        texture.MemFormat = MemoryPixelFormat::Palette8;
        texture.Flags |= TexturePaletted;
        file = !has_alpha && header.Flags & MipMapHeader::HasLp8 ? PixelFile::Lp8 : PixelFile::Rp8;
    }
    if (has_alpha)
        texture.Flags |= TextureHasAlpha;
    texture.MemRequired = header.PixelCount() * BytesPerPixel(texture.MemFormat);

    texture.SkipTopLevel = hardware_.TexMemAfterScreenBuffers < least_memory_for_large_levels &&
                           header.Width == large_side && header.Height == large_side &&
                           header.Levels > 1 && file != PixelFile::Argb4444;
    const int levels = std::min(LevelsOf(std::max(header.Width, header.Height)), header.Levels);
    texture.MipLevels = levels - texture.SkipTopLevel;
    return file;
}

void D3DTextureMemory::LoadPalette(int number, const uint8_t* colours)
{
    const MemoryPixelFormat high_colour = hardware_.HighColorFormat();
    if (number < 0 || number >= D3DHardware::PaletteCount)
        return;
    std::array<PALETTEENTRY, 256> entries;
    for (PALETTEENTRY& entry : entries) {
        entry = {colours[0], colours[1], colours[2], D3DHardware::PaletteEntryFlags};
        colours += 3;
    }
    high_colour_palettes_[number != 0] = MapPalToHighColor(entries, high_colour);
    CheckResult(
        hardware_.lpDXPalettes[number]->SetEntries(0, 0, entries),
        "SetEntries in LoadPalette failed 256");
}

bool D3DTextureMemory::IsMadeSquare(const TextureMap& texture) const
{
    return hardware_.MustConvertToSquareTexture && texture.Width != texture.Height;
}

SurfaceShape D3DTextureMemory::ShapeOf(const DirectXTexture& texture) const
{
    using enum MemoryPixelFormat;
    MemoryPixelFormat format = texture.MemFormat;
    if (format != Rgb565 && format != Rgb555 && format != Palette8 && format != Argb4444)
        Fail("Invalid texture format for %s", texture.Name.c_str());
    if (format == Palette8 && hardware_.MustConvertPal8ToHighColor)
        format = hardware_.HighColorFormat();

    int width = texture.Width, height = texture.Height;
    if (texture.SkipTopLevel || IsMadeSquare(texture))
        width = height = std::max(width, height) / 2;
    return {width, height, std::min(LevelsOf(std::min(width, height)), texture.MipLevels), format};
}

void D3DTextureMemory::Place(DirectXTexture& texture)
{
    texture.Shape = ShapeOf(texture);
    bool has_palette = false;
    if (CreateSurface(texture) < 0) {
        has_palette = TakeSurfaceOfFriend(texture); // friends have the same
        if (!texture.Surface) {
            PurgeTextureMemory();
            CheckCreation(texture, CreateSurface(texture));
        }
    }
    if (texture.Shape.Format == MemoryPixelFormat::Palette8 && !has_palette)
        CheckResult(
            texture.Surface->SetPalette(hardware_.lpDXPalettes[texture.PaletteNumber]),
            "setting texture palette failed");
    CheckResult(texture.Surface->QueryInterface(&texture.D3DTexture), "query Texture failed");
    Upload(texture);
    texture.Upload = ++uploads_;
}

// It fails for want of memory only.
HRESULT D3DTextureMemory::CreateSurface(DirectXTexture& texture)
{
    const SurfaceShape& shape = texture.Shape;
    const size_t size =
        TexelsOfLevels(shape.Width, shape.Height, texture.MipLevels) * BytesPerPixel(shape.Format);
    if (size >= smallest_failed_allocation_)
        return DDERR_OUTOFVIDEOMEMORY;
    const HRESULT result = hardware_.lpDDrawDev2->CreateSurface(
        DescriptionOf(shape, D3DHardware::DriverMemoryCaps), &texture.Surface);
    if (IsOutOfMemory(result))
        smallest_failed_allocation_ = size;
    else if (result == DDERR_NOMIPMAPS)
        Fail("Video card or driver doesn't support mipmapping!");
    else
        CheckCreation(texture, result);
    return result;
}

bool D3DTextureMemory::TakeSurfaceOfFriend(DirectXTexture& texture) const
{
    DirectXTexture* const victim = FindVictim<DirectXTexture>([&](const DirectXTexture& other) {
        return other.Surface && other.Shape == texture.Shape && other.Width == texture.Width &&
               other.Height == texture.Height && other.PaletteNumber == texture.PaletteNumber;
    });
    if (!victim)
        return false;
    texture.Surface = std::exchange(victim->Surface, nullptr);
    ReleaseAndClear(victim->D3DTexture);
    return true;
}

void D3DTextureMemory::PurgeTextureMemory()
{
    DXSetTextureHandle(hardware_.lpD3DDevice2, NoTextureHandle);
    for (DirectXTexture* texture : TexturesOfDevice<DirectXTexture>())
        texture->ReleaseSurface();
    smallest_failed_allocation_ = NoFailedAllocation;
}

// By way of a surface in main memory, level by level.
void D3DTextureMemory::Upload(DirectXTexture& texture) const
{
    IDirectDrawSurface *staging, *target = texture.Surface;
    CheckResult(
        hardware_.lpDDrawDev2->CreateSurface(
            DescriptionOf(texture.Shape, DDSCAPS_SYSTEMMEMORY), &staging),
        "couldn't create " + texture.Name + " mainmem surface!");
    target->AddRef();
    const int levels = hardware_.D3DCapFlags.MipmappingOff ? 1 : texture.Shape.Levels;
    for (int level = 0; level < levels && staging && target; ++level) {
        UploadLevel(texture, level, staging, target);
        GoToNextLevel(staging);
        GoToNextLevel(target);
    }
    ReleaseAndClear(staging);
    ReleaseAndClear(target);
}

void D3DTextureMemory::UploadLevel(
    const DirectXTexture& texture, int level, IDirectDrawSurface* staging,
    IDirectDrawSurface* target) const
{
    IDirectDrawSurface3* lender;
    CheckResult(staging->QueryInterface(&lender), "query Surface3 failed");
    DDSURFACEDESC description;
    CheckResult(
        staging->GetSurfaceDesc(&description), "couldn't get " + texture.Name + " txtsurfdesc!");

    const MemoryPixelFormat format = texture.Shape.Format;
    description.Flags = DDSD_WIDTH | DDSD_HEIGHT | DDSD_PITCH | DDSD_LPSURFACE | DDSD_PIXELFORMAT;
    description.Caps = 0;
    description.Pitch = std::max(description.Width * BytesPerPixel(format), least_pitch);
    Bytes texels = TexelsOfLevel(texture, level, description.Pitch);
    description.Surface = texels.data();
    CheckResult(
        lender->SetSurfaceDesc(description),
        "couldn't SET " + texture.PathName + " mainmem surface!");

    if (format == MemoryPixelFormat::Palette8) {
        CheckResult(
            staging->SetPalette(hardware_.lpDXPalettes[texture.PaletteNumber]),
            "setting mainmem palette failed");
        if (texture.Flags & TextureHasAlpha)
            CheckResult(staging->SetColorKey(DDCKEY_SRCBLT, colorkey), "couldn't set color key!");
    }
    const bool has_alpha = format == MemoryPixelFormat::Argb4444;
    const std::string kind = has_alpha                               ? "ARGB444"
                             : format == MemoryPixelFormat::Palette8 ? "PAL8"
                                                                     : "RGB565";
    CheckResult(
        target->Blt(staging, has_alpha ? DDBLT_WAIT | DDBLT_ALPHASRC : DDBLT_WAIT),
        kind + " failed to blit victims surface from main mem to hardware mem");
    lender->Release();
}

// In the size and format of the surface's level.
Bytes D3DTextureMemory::TexelsOfLevel(const DirectXTexture& texture, int level, int pitch) const
{
    const int from_level = level + texture.SkipTopLevel;
    const int from_width = SideAt(texture.Width, from_level);
    const int from_height = SideAt(texture.Height, from_level);
    const int from_size = BytesPerPixel(texture.MemFormat);
    const uint8_t* const from =
        &texture.Pixels[TexelsOfLevels(texture.Width, texture.Height, from_level) * from_size];

    const SurfaceShape& shape = texture.Shape;
    const int width = SideAt(shape.Width, level), height = SideAt(shape.Height, level);
    const int size = BytesPerPixel(shape.Format);
    const auto& high_colours = high_colour_palettes_[texture.PaletteNumber != 0];

    Bytes texels(size_t(pitch) * height, from[0]);
    for (int y = 0; y < height; ++y) {
        const uint8_t* const row = from + size_t(y * from_height / height) * from_width * from_size;
        for (int x = 0; x < width; ++x) {
            const uint8_t* const texel = row + x * from_width / width * from_size;
            uint8_t* const to = &texels[size_t(y) * pitch + x * size];
            if (size == from_size)
                std::memcpy(to, texel, size);
            else
                std::memcpy(to, &high_colours[*texel], sizeof(uint16_t));
        }
    }
    return texels;
}
