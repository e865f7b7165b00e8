#include "client/lobby/canvas_pictures.h"

#include "base/random_numbers.h"
#include "base/ticks.h"
#include "client/games/table_seats.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"

#include <algorithm>

namespace {

constexpr uint32_t overlay_step = OverlayNumber(0, 1);
constexpr float longest_rest = 1 << 30; // ticks: the cycle must stay an int

TextureMap* LoadPicture(uint32_t number)
{
    return CurGfxDevice->LoadTexture(RoomPictureName(int(number)));
}

// Games count in eights, tournaments have the top bit.
uint32_t TableKey(uint32_t id)
{
    return id & 0x80000000 ? id : id & ~7u;
}

using PictureList = std::list<CanvasPicture>;

// A person is drawn after his table, and before those who sit in front of him. Nothing when the
// table isn't there.
std::optional<PictureList::iterator> PlaceOfPerson(PictureList& shown, const RoomItem& person)
{
    if (person.HighID() == 0)
        return shown.end();
    const auto table = std::ranges::find_if(shown, [&](const CanvasPicture& picture) {
        return picture.Kind == PictureOfTable &&
               TableKey(picture.Item.LowID()) == TableKey(person.HighID());
    });
    if (table == shown.end())
        return std::nullopt;
    return std::find_if(std::next(table), shown.end(), [&](const CanvasPicture& other) {
        const bool in_front = other.Item.X < person.X && other.Item.Y > person.Y;
        return other.Kind == PictureOfTable || (other.Kind == PictureOfPerson && in_front);
    });
}

} // namespace

CanvasPicture::CanvasPicture(BitmapItem item)
    : BitmapItem(std::move(item)), loaded_(std::max<size_t>(Frames.size(), 1))
{
    StartClock();
}

void CanvasPicture::StartClock()
{
    cycle_ = 0;
    for (const AnimFrame& frame : Frames)
        cycle_ += frame.Duration;
    start_ = GetTimerCount();
    if (Item.Flags & PictureRandomPhase && cycle_ > 0)
        start_ -= RangeRand(int(cycle_));
}

void CanvasPicture::StretchRest(float factor)
{
    if (!Frames.empty())
        Frames[0].Duration = uint32_t(std::min(float(Frames[0].Duration) * factor, longest_rest));
    StartClock();
}

CanvasPicture::Layers CanvasPicture::Textures(size_t frame) const
{
    Layers& loaded = loaded_[frame];
    if (!loaded[0]) {
        const uint32_t number = PictureNumber(frame);
        loaded[0] = LoadPicture(number);
        if (Kind == PictureOfPerson && Item.Flags & PictureDetail2)
            loaded[1] = LoadPicture(number + 2 * overlay_step);
        if (Kind == PictureOfPerson && Item.Flags & PictureDetail1)
            loaded[2] = LoadPicture(number + overlay_step);
    }
    Layers layers = loaded;
    for (TextureMap*& layer : layers)
        if (layer && layer->Attributes & TexturePlaceholder)
            layer = nullptr;
    if (!layers[0] && frame > 0)
        layers[0] = Texture();
    return layers;
}

void CanvasPicture::Draw(int x, int y) const
{
    for (TextureMap* layer : Textures(Frame))
        if (layer)
            CurGfxDevice->CopyTMap(x, y, layer);
}

std::optional<ScreenRectangle> CanvasPicture::DrawnArea(int x, int y) const
{
    std::optional<ScreenRectangle> area;
    for (const TextureMap* layer : Textures(Frame)) {
        if (!layer)
            continue;
        const ScreenRectangle inner = {
            x + layer->LeftMargin, y + layer->TopMargin, x + layer->Width - layer->RightMargin,
            y + layer->Height - layer->BottomMargin};
        const ScreenRectangle rest = area.value_or(inner);
        area = {
            std::min(rest.x1, inner.x1), std::min(rest.y1, inner.y1), std::max(rest.x2, inner.x2),
            std::max(rest.y2, inner.y2)};
    }
    return area;
}

CanvasPicture::Step CanvasPicture::StepAt(uint32_t now) const
{
    const bool once = Item.Flags & PicturePlaysOnce;
    if (cycle_ == 0 || (Frames.size() == 1 && !once))
        return {};
    const uint32_t elapsed = now - start_;
    if (once && (elapsed > cycle_ || (Item.Flags & PictureRandomPhase && Frame == 0)))
        return {.Ended = true};

    uint32_t time = once ? std::min(elapsed, cycle_ - 1) : elapsed % cycle_;
    size_t frame = 0;
    while (time >= Frames[frame].Duration)
        time -= Frames[frame++].Duration;
    return {.Frame = frame, .TicksLeft = Frames[frame].Duration - time};
}

void CanvasPictures::Add(BitmapItem item)
{
    // It takes the place of those with its id that wait, and waits for what they did.
    uint64_t inherited = 0;
    const size_t replaced = Waiting.remove_if([&](const CanvasPicture& waiting) {
        const bool same = waiting.Item.ID == item.Item.ID;
        if (same && waiting.WaitsFor)
            inherited = waiting.WaitsFor;
        return same;
    });
    if (!item.WaitsFor)
        item.WaitsFor = inherited;
    const auto is_awaited = [&](const CanvasPicture& shown) {
        return shown.Item.ID == item.WaitsFor;
    };
    const bool waits = replaced > 0 || (item.WaitsFor && std::ranges::any_of(Shown, is_awaited));
    (waits ? Waiting : Shown).emplace_back(std::move(item));
}

CanvasPicture* CanvasPictures::ShowSuccessorOf(uint64_t id)
{
    const auto next = std::ranges::find_if(Waiting, [&](const CanvasPicture& waiting) {
        return waiting.Item.ID == id || waiting.WaitsFor == id;
    });
    if (next == Waiting.end())
        return nullptr;
    const auto place =
        next->Kind == PictureOfPerson ? PlaceOfPerson(Shown, next->Item) : Shown.end();
    if (!place) {
        Waiting.erase(next);
        return nullptr;
    }
    Shown.splice(*place, Waiting, next);
    return &*next;
}

void CanvasPictures::AdjustAvatarIdleTimes()
{
    const auto first = std::ranges::find(Shown, PictureOfPerson, &CanvasPicture::Kind);
    if (first == Shown.end() || first->Frames.empty() || first->Frames[0].Duration == 0)
        return;
    uint64_t moving = 0;
    for (size_t i = 1; i < first->Frames.size(); ++i)
        moving += first->Frames[i].Duration;
    const uint64_t people = std::ranges::count(Shown, PictureOfPerson, &CanvasPicture::Kind);

    constexpr float most_moving_at_once = 8;
    const float factor = float(people * moving / first->Frames[0].Duration) / most_moving_at_once;
    if (factor <= 1)
        return;
    for (CanvasPicture& picture : Shown)
        if (picture.Kind == PictureOfPerson)
            picture.StretchRest(factor);
}
