#include "gfx/textures.h"

#include "base/fail.h"
#include "base/files.h"
#include "base/linked_lists.h"
#include "base/log.h"
#include "base/text_edit.h"
#include "gfx/gfx_device.h"
#include "gfx/texture_cache.h"
#include "gfx/texture_control.h"
#include "gfx/true_color_bitmap.h"

#include <algorithm>

TextureMap* FrozenTexture = nullptr;
std::array<int, 6> AnimTextureClocks{};

void (*notgahook)(TextureMap* texture) = [](TextureMap* texture) {
    Fail("Missing TGA file %s", texture->PathName.c_str());
};

namespace {

// Servers name the pictures of these folders, so a player may lack them.
bool MayBeMissing(std::string_view path)
{
    const std::string lower = LowerCase(std::string(path));
    return std::ranges::any_of(
        std::array{"cardsets", "cardpics", "roombms", "symbols", "main", "icons", "damage"},
        [&](const char* folder) { return lower.find(folder) != lower.npos; });
}

std::string_view NameInPath(std::string_view path)
{
    return path.substr(path.find_last_of("\\/:") + 1);
}

} // namespace

void AcceptMissingTexture(TextureMap* texture)
{
    const std::string path = LowerCase(texture->PathName);
    if (!MayBeMissing(path) && !(texture->Attributes & TextureOfServer))
        Fail("Missing .tga %s", path.c_str());
    if (!(texture->Attributes & TextureDownloadTried))
        Log("missing picture %s", path.c_str());
    texture->Attributes |= TextureDownloadTried;
}

TextureMap* GfxDevice::LoadTexture(std::string_view name)
{
    TextureMap* texture = FindTexture(name);
    if (!texture)
        texture = AddTexture(name);
    texture->PullIntoMainMemory();
    return texture;
}

TextureMap* GfxDevice::LoadTextureIfThere(std::string_view name)
{
    return LoadTextureIfThere(name, TextureOfServer);
}

TextureMap* GfxDevice::LoadPlayersTexture(std::string_view name)
{
    return LoadTextureIfThere(name, TextureOfPlayer);
}

TextureMap* GfxDevice::LoadTextureIfThere(std::string_view name, uint32_t whose)
{
    if (!FindTexture(name)) {
        const size_t length = NameInPath(name).size();
        if (length == 0 || length > LongestTextureName)
            return nullptr;
        AddTexture(name)->Attributes |= whose;
    }
    TextureMap* const texture = LoadTexture(name);
    return texture->Attributes & TexturePlaceholder ? nullptr : texture;
}

TextureMap* GfxDevice::AddTexture(std::string_view name)
{
    TextureMap* const texture = MakeTexture(ProcessFilename(name)).release();
    AddToHead(TextureList, texture);
    TexturesByName[texture->Name] = texture;
    return texture;
}

std::unique_ptr<TextureMap> GfxDevice::MakeTexture(std::string_view path)
{
    return std::make_unique<TextureMap>(path);
}

TextureMap::TextureMap(std::string_view path)
    : Name(NameInPath(path)), OrigPathName(path), PathName(path)
{
    if (HasSoundName())
        return;
    if (Name.empty() || !MayBeMissing(path))
        Fail(
            "strlen too long in TextureMap::SetName %s %s %d - please copy current game.log file "
            "and email it to support@valdrin.example.",
            OrigPathName.c_str(), Name.c_str(), int(Name.size()));
    Log("the name of picture %s is too long", OrigPathName.c_str());
    Attributes |= TextureDownloadTried;
}

TextureMap::TextureMap(int width, int height, MemoryPixelFormat format)
    : Width(width), Height(height), MemFormat(format),
      MemRequired(size_t(width) * height * BytesPerPixel(format)), state_(State::Known)
{
    Pixels.resize(MemRequired);
}

TextureMap* FindTexture(std::string_view name)
{
    const auto found = TexturesByName.find(ProcessFilename(NameInPath(name)));
    return found == TexturesByName.end() ? nullptr : found->second;
}

void TextureMap::PullIntoMainMemory()
{
    if (state_ == State::Unknown)
        InitTexture();
    else if (state_ == State::BeingSetUp)
        return; // it is among its own aliases or frames
    else if (Alias)
        Alias->PullIntoMainMemory();
    else if (Pixels.empty())
        ReadPicture();
}

void TextureMap::Forget()
{
    if (Name.empty())
        return; // its picture stands nowhere else
    LeaveTextureMemory();
    Pixels = Bytes();
    state_ = State::Unknown;
}

void TextureMap::InitTexture()
{
    state_ = State::BeingSetUp;
    Attributes &= TextureDownloadTried | TextureOfServer | TextureOfPlayer;
    Alias = NextAnimFrame = nullptr;
    AnimTotalTime = 0;
    static_cast<TextureLook&>(*this) = {};
    static_cast<TextureMotion&>(*this) = {};
    static_cast<PictureMargins&>(*this) = {};
    LRUStamp = ++CurLRUCtr;

    PathName = SkinPath().value_or(OrigPathName);

    static const TextureControl nothing;
    const TextureControl* found = FindTControl(Name);
    const TextureControl& control = found ? *found : nothing;
    Flags = control.Flags;
    if (!control.AliasName.empty() && !IsOfRuns())
        TakeAlias(control.AliasName);
    ApplyTCInfo(control);
    if (!Alias)
        ReadPicture();
    AddFrames(control);
    state_ = State::Known;
    if (!Alias && GfxDevice::CurTextureLoadMode == TextureLoadMode::IntoTextureMemory)
        PullIntoTextureMemory(0);
}

std::optional<std::string> TextureMap::SkinPath() const
{
    const std::string path = GfxDevice::SkinDirName + "/" + Name;
    const bool has_skin = !GfxDevice::SkinDirName.empty();
    if (has_skin && (FindFile(path) || (!IsOfRuns() && FindFile(WithExtension(path, ".png")))))
        return path;
    return {};
}

void TextureMap::ApplyTCInfo(const TextureControl& control)
{
    AnimClock = control.AnimClock;
    AddMode = control.AddMode;
    AltAlpha = control.AltAlpha;
    Tint = control.Tint;
    Flags |= control.Flags & TextureStopsAtLastFrame;
    if (control.PulsePeriod) {
        Flags |= TexturePulses;
        PulsePeriod = control.PulsePeriod;
        PulseLow = control.PulseLow;
        PulseHigh = control.PulseHigh;
    }
    if (control.ScrollU || control.ScrollV || control.Rotate) {
        Flags |= TextureMoves;
        Attributes |= TextureMoving;
        ScrollU = control.ScrollU;
        ScrollV = control.ScrollV;
        Rotate = control.Rotate;
    }
}

bool TextureMap::LeadsBack(const TextureMap* next, TextureMap* TextureMap::*link) const
{
    const TextureMap* texture = next;
    while (texture && texture != this && texture->state_ != State::BeingSetUp)
        texture = texture->*link;
    if (texture)
        Log("texture %s leads back to itself by %s", texture->Name.c_str(), next->Name.c_str());
    return texture;
}

// A missing alias lends its placeholder: such a texture seldom has a picture of its own.
void TextureMap::TakeAlias(const std::string& name)
{
    Attributes |= TextureOfServer;
    CurGfxDevice->LoadTextureIfThere(name);
    TextureMap* const alias = FindTexture(name);
    if (!alias || LeadsBack(alias, &TextureMap::Alias))
        return;
    Alias = alias;
    Width = alias->Width;
    Height = alias->Height;
    MemFormat = alias->MemFormat;
    Flags = alias->Flags;
    Attributes = alias->Attributes;
    if (Attributes & TexturePlaceholder)
        Attributes |= TextureIncomplete;
    static_cast<TextureLook&>(*this) = *alias;
}

void TextureMap::AddFrames(const TextureControl& control)
{
    if (control.Frames.empty())
        return;
    AnimTotalTime = AnimEndTime = control.FrameTime;
    TextureMap* last = this;
    for (const auto& [name, time] : control.Frames) {
        TextureMap* const frame = CurGfxDevice->LoadTextureIfThere(name);
        if (!frame)
            Attributes |= TextureIncomplete;
        if (!frame || last->LeadsBack(frame, &TextureMap::NextAnimFrame))
            continue;
        last->NextAnimFrame = frame;
        last = frame;
        frame->AnimEndTime = AnimTotalTime += time;
    }
}

TextureMap& TextureMap::CurrentFrame()
{
    TextureMap* frame = this;
    if (AnimTotalTime) {
        const uint32_t clock = AnimTextureClocks[AnimClock], total = AnimTotalTime;
        const bool stops = Flags & TextureStopsAtLastFrame;
        const uint32_t time = stops ? std::min(clock, total - 1) : clock % total;
        while (frame->NextAnimFrame && time >= uint32_t(frame->AnimEndTime))
            frame = frame->NextAnimFrame;
    }
    return *frame;
}

TextureMap& TextureMap::Picture()
{
    TextureMap* texture = this;
    while (texture->Alias)
        texture = texture->Alias;
    texture->PullIntoMainMemory();
    return *texture;
}

void TextureMap::GetTextureMapScales(float& u, float& v) const
{
    const float row = float(Width * BytesPerPixel(MemFormat));
    u = row * 256;
    v = row * Height;
}

bool TextureMap::IsTransparentPixel(int x, int y)
{
    if (Alias)
        return Alias->IsTransparentPixel(x, y);
    PullIntoMainMemory();
    if (x < 0 || y < 0 || x >= Width || y >= Height)
        return true;
    const size_t index = size_t(y) * Width + x;
    const auto* pixels16 = reinterpret_cast<const uint16_t*>(Pixels.data());
    switch (MemFormat) {
    case MemoryPixelFormat::Rgb565:
        return pixels16[index] == Format565::Key;
    case MemoryPixelFormat::Rgb555:
        return pixels16[index] == Format555::Key;
    case MemoryPixelFormat::Rgb888:
        return reinterpret_cast<const uint32_t*>(Pixels.data())[index] == Format888::Key;
    case MemoryPixelFormat::Argb4444:
        return pixels16[index] < 0x1000;
    case MemoryPixelFormat::Rle4444:
    case MemoryPixelFormat::Rle565: {
        ByteReader runs(Pixels);
        std::vector<uint16_t> row(Width);
        for (int rows = 0; rows <= y && ReadRow(runs, row); ++rows)
            ;
        return MemFormat == MemoryPixelFormat::Rle565 ? row[x] == Format565::Key : row[x] < 0x1000;
    }
    default:
        return false;
    }
}
