#include "gallery/drawing_pages.h"

#include "gfx/gfx_device.h"
#include "gfx/textures.h"

#include <cmath>
#include <numbers>
#include <vector>

namespace {

constexpr int gap = 20;

void ClearPage()
{
    CurGfxDevice->ClearScreen(46, 52, 60);
}

// To see through what is drawn on them.
void DrawStripes(int x, int y, int width, int height)
{
    CurGfxDevice->ClearRegion(196, 170, 120, x, y, x + width - 1, y + height - 1);
    for (int i = 0; i + 8 <= width; i += 16)
        CurGfxDevice->ClearRegion(112, 92, 64, x + i, y, x + i + 7, y + height - 1);
}

// Light and dark edges; a well is lit from below.
void DrawBevel(int x, int y, int width, int height, int edge, bool is_well)
{
    const auto upper = is_well ? &GfxDevice::DarkenRect25Percent : &GfxDevice::LightenRect;
    const auto lower = is_well ? &GfxDevice::LightenRect : &GfxDevice::DarkenRect25Percent;
    (CurGfxDevice->*upper)(x, y, width, edge);
    (CurGfxDevice->*upper)(x, y + edge, edge, height - edge);
    (CurGfxDevice->*lower)(x + edge, y + height - edge, width - edge, edge);
    (CurGfxDevice->*lower)(x + width - edge, y + edge, edge, height - 2 * edge);
}

} // namespace

void DrawPhotographs()
{
    ClearPage();
    TextureMap* photograph = nullptr;
    int x = gap;
    for (const char* name :
         {"pictures/photopng.png", "pictures/photojpg.jpg", "pictures/phototif.tif",
          "pictures/phototga.tga"}) {
        photograph = CurGfxDevice->LoadTexture(name);
        CurGfxDevice->CopyTMap(x, gap, photograph);
        x += photograph->Width + gap;
    }
    const int y = gap + photograph->Height + gap;
    CurGfxDevice->TmapBlit(
        gap, GfxDevice::Width - gap - 1, y, GfxDevice::Height - gap - 1, photograph);
}

void DrawCopies()
{
    ClearPage();
    DrawStripes(0, GfxDevice::Height / 2, GfxDevice::Width, GfxDevice::Height / 2);
    TextureMap* photograph = CurGfxDevice->LoadTexture("pictures/photopng.png");
    TextureMap* badge = CurGfxDevice->LoadTexture("pictures/badge.png");
    const int width = photograph->Width, height = photograph->Height;

    // As it is, stretched and squeezed
    int x = gap, y = gap;
    CurGfxDevice->CopyTMap(x, y, photograph);
    x += width + gap;
    CurGfxDevice->TmapBlit(x, x + 299, y, y + 149, photograph);
    x += 300 + gap;
    CurGfxDevice->TmapBlit(x, x + 49, y, y + 119, photograph);
    x += 50 + gap;
    CurGfxDevice->TmapBlit(x, x + 49, y, y + 49, badge);

    // With nothing around it, turned both ways, blended, and both
    x = gap;
    y = GfxDevice::Height / 2 + gap;
    CurGfxDevice->CopyTMap(x, y, badge);
    x += badge->Width + gap;
    CurGfxDevice->CopyTMapRot90(x, y, height, width, photograph, false);
    x += height + gap;
    CurGfxDevice->CopyTMapRot90(x, y, height, width, photograph, true);
    x += height + gap;
    CurGfxDevice->CopyTMapTrans7525(x, y, width, height, photograph);
    x += width + gap;
    CurGfxDevice->CopyTMapRot90Trans7525(x, y, height, width, photograph);
}

void DrawRunLengthPicture()
{
    ClearPage();
    DrawStripes(gap, gap, GfxDevice::Width - 2 * gap, GfxDevice::Height - 2 * gap);
    TextureMap* badge = CurGfxDevice->LoadTexture("pictures/badgerle.rle");

    // Some pass the edges of the clip rectangle.
    CurGfxDevice->SetClippingRegion(
        gap, gap, GfxDevice::Width - gap - 1, GfxDevice::Height - gap - 1);
    for (int y = 0; y < GfxDevice::Height; y += badge->Height + gap)
        for (int x = 0; x < GfxDevice::Width; x += badge->Width + gap)
            CurGfxDevice->CopyTMap(x, y, badge);
    CurGfxDevice->InitClippingRegion();
}

void DrawBoxes()
{
    ClearPage();
    int x = gap;
    for (const int edge : {1, 2, 4}) {
        for (const bool is_well : {false, true}) {
            CurGfxDevice->ClearRegion(96, 106, 118, x, gap, x + 79, gap + 59);
            DrawBevel(x, gap, 80, 60, edge, is_well);
            x += 80 + gap;
        }
    }

    // The photograph under all shades, and under one in the shape of a badge
    TextureMap* photograph = CurGfxDevice->LoadTexture("pictures/photopng.png");
    const int y = gap + 60 + gap;
    const int width = GfxDevice::Width - 2 * gap, height = GfxDevice::Height - y - gap;
    CurGfxDevice->TmapBlit(gap, gap + width - 1, y, y + height - 1, photograph);
    CurGfxDevice->DarkenRect(gap, y, width / 5, height);
    CurGfxDevice->DarkenRect25Percent(gap + width / 5, y, width / 5, height);
    CurGfxDevice->LightenRect(gap + 3 * width / 5, y, width / 5, height);
    CurGfxDevice->DarkenRectWithTransparency(
        gap + 4 * width / 5, gap + width - 1, y, y + width / 5,
        CurGfxDevice->LoadTexture("pictures/badge.png"));
}

void DrawPie()
{
    ClearPage();
    const struct {
        double part;
        int red, green, blue;
    } slices[] = {
        {0.32, 198, 84, 62},  {0.08, 236, 196, 92},  {0.25, 92, 140, 84},
        {0.15, 70, 112, 160}, {0.20, 150, 100, 160},
    };
    TextureMap* white = CurGfxDevice->LoadTexture("pictures/white.png");
    const float centre_x = GfxDevice::Width / 2, centre_y = GfxDevice::Height / 2;
    const float radius = centre_y - gap;
    double begin = 0;
    for (const auto& [part, red, green, blue] : slices) {
        std::vector<VertexT> corners{{centre_x, centre_y, 1, 0, 0}};
        for (int i = 0; i <= 24; ++i) {
            const double angle = 2 * std::numbers::pi * (begin + part * i / 24);
            corners.push_back(
                {centre_x + radius * float(std::sin(angle)),
                 centre_y - radius * float(std::cos(angle)), 1, 0, 0});
        }
        CurGfxDevice->SetTextureMode(white, 0x80, nullptr);
        CurGfxDevice->SetConstColorVal(red, green, blue);
        CurGfxDevice->TmapLEPoly(corners.data(), int(corners.size()));
        begin += part;
    }
}
