#include "client/update/missing_pictures.h"

#include "base/log.h"
#include "base/text_edit.h"
#include "client/update/download_window.h"
#include "client/update/patcher.h"
#include "client/update/updates.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"
#include "gui/redraw.h"

#include <algorithm>
#include <array>

namespace {

// A game server may name any texture: that must not replace a deck or any other file.
bool IsPictureFile(const std::string& name)
{
    constexpr std::array extensions = {".png", ".tga", ".jpg", ".tif", ".qrt", ".rle"};
    return std::ranges::any_of(
        extensions, [&](const char* extension) { return name.ends_with(extension); });
}

void QueuePicture(TextureMap* texture, bool was_tried)
{
    const std::string name = LowerCase(texture->PathName);
    if (!texture->HasSoundName() || !IsPictureFile(name))
        return; // no such file would ever be read for it
    Log(was_tried ? "already tried to download setting NPM %s" : "download set NPM %s",
        name.c_str());
    DownloadQueue* const queue = SessionDownloads();
    if (!queue)
        return;
    const auto reload = [texture] {
        CurGfxDevice->ReloadMissingTexture(texture);
        Need_Redraw = true;
    };
    const DownloadRequest request = {name, reload, DownloadAlways, ListedDigest(name)};
    if (was_tried)
        queue->AppendDownload(request, DownloadRetryTicks);
    else
        queue->AddNewDownload(request);
}

} // namespace

void DownloadMissingTGA(TextureMap* texture)
{
    const bool was_tried = texture->Attributes & TextureDownloadTried;
    AcceptMissingTexture(texture);
    QueuePicture(texture, was_tried);
}

void DownloadPicturesMissedSoFar()
{
    constexpr uint32_t missed = TextureDownloadTried | TexturePlaceholder;
    for (TextureMap* texture = GfxDevice::TextureList; texture; texture = texture->Next)
        if ((texture->Attributes & missed) == missed && !texture->Alias)
            QueuePicture(texture, false);
}
