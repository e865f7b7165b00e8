#include "gui/redraw.h"

#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"
#include "gui/balloon_help.h"
#include "gui/gui_object.h"

#include <algorithm>
#include <utility>
#include <vector>

bool Need_Redraw = true;
bool ShowRedrawnRegions = false;
int NTexturesLoadedThisFrame = 0;

namespace {

constexpr size_t most_regions = 5;
constexpr int close = 5; // pixels
constexpr int loads_in_a_redraw = 3, loads_while_dragging = 1;

struct DamageRegion {
    int x1, y1, x2, y2;

    int Area() const { return (x2 - x1 + 1) * (y2 - y1 + 1); }

    int SquaredDistance(const DamageRegion& other) const
    {
        const int dx = (x1 + x2) / 2 - (other.x1 + other.x2) / 2;
        const int dy = (y1 + y2) / 2 - (other.y1 + other.y2) / 2;
        return dx * dx + dy * dy;
    }

    bool IsCloseTo(const DamageRegion& other) const
    {
        return x2 + close >= other.x1 && y2 + close >= other.y1 && x1 - close <= other.x2 &&
               y1 - close <= other.y2;
    }

    DamageRegion Around(const DamageRegion& other) const
    {
        return {
            std::min(x1, other.x1), std::min(y1, other.y1), std::max(x2, other.x2),
            std::max(y2, other.y2)};
    }
};

std::vector<DamageRegion> regions;

// The region that a new one is better merged with, or null.
DamageRegion* RegionToMergeWith(const DamageRegion& added)
{
    const auto near = std::ranges::find_if(
        regions, [&](const DamageRegion& region) { return region.IsCloseTo(added); });
    if (near != regions.end())
        return &*near;
    const auto nearest = std::ranges::min_element(
        regions, {}, [&](const DamageRegion& region) { return region.SquaredDistance(added); });
    if (nearest == regions.end())
        return nullptr;
    const int both = nearest->Area() + added.Area();
    const bool cheap = nearest->Around(added).Area() - both < both;
    return cheap || regions.size() == most_regions ? &*nearest : nullptr;
}

void DrawEverything()
{
    const KeepDestroyed keep;
    for (GUIObject* object : EachTopLevelObject())
        object->Draw(0, 0);
    if (!MouseOwner)
        DrawBalloonHelp();
}

void OutlineRegion(const DamageRegion& region)
{
    const auto Line = [](int x1, int y1, int x2, int y2) {
        CurGfxDevice->ClearRegion(255, 0, 255, x1, y1, x2, y2);
    };
    Line(region.x1, region.y1, region.x2, region.y1);
    Line(region.x1, region.y2, region.x2, region.y2);
    Line(region.x1, region.y1, region.x1, region.y2);
    Line(region.x2, region.y1, region.x2, region.y2);
}

} // namespace

void RedrawRegionAbs(int x1, int y1, int x2, int y2)
{
    if (x1 > x2 || y1 > y2)
        return;
    const int right = GfxDevice::Width - 1, bottom = GfxDevice::Height - 1;
    const DamageRegion added = {
        std::clamp(x1, 0, right), std::clamp(y1, 0, bottom), std::clamp(x2, 0, right),
        std::clamp(y2, 0, bottom)};
    if (DamageRegion* region = RegionToMergeWith(added))
        *region = region->Around(added);
    else
        regions.push_back(added);
}

bool SomethingToRedraw()
{
    return Need_Redraw || !regions.empty();
}

bool GUIRedrawWindows()
{
    NTexturesLoadedThisFrame = 0;
    if (!SomethingToRedraw())
        return false;
    ForgetSavedColours();
    if (std::exchange(Need_Redraw, false)) {
        DrawEverything();
        CurGfxDevice->PageSwap();
        return true;
    }
    for (const DamageRegion& region : std::exchange(regions, {})) {
        const int x2 = std::min(region.x2, GfxDevice::Width - 1);
        const int y2 = std::min(region.y2, GfxDevice::Height - 1);
        CurGfxDevice->SetClippingRegion(region.x1, region.y1, x2, y2);
        DrawEverything();
        if (ShowRedrawnRegions)
            OutlineRegion({region.x1, region.y1, x2, y2});
        CurGfxDevice->CopyInvisibleRegionToVisible(
            region.x1, region.y1, x2 - region.x1 + 1, y2 - region.y1 + 1);
        CurGfxDevice->InitClippingRegion();
    }
    return true;
}

TextureMap* LoadTextureQueued(std::string_view name)
{
    const TextureMap* known = FindTexture(name);
    while (known && known->Alias)
        known = known->Alias;
    if (!known || known->Pixels.empty()) {
        if (NTexturesLoadedThisFrame >= (MouseOwner ? loads_while_dragging : loads_in_a_redraw))
            return nullptr;
        ++NTexturesLoadedThisFrame;
    }
    return CurGfxDevice->LoadTexture(name);
}
