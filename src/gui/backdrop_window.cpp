#include "gui/backdrop_window.h"

#include "gfx/textures.h"
#include "gui/painting.h"
#include "gui/region.h"

#include <algorithm>

GUIBackdropWindow::GUIBackdropWindow(TextureMap* texture, int x, int y)
    : GUIObject(x, y, texture->Width, texture->Height), Texture(texture)
{
    if (texture->Attributes & TextureTransparent)
        Flags |= FlagTransparent;
}

GUIBackdropWindow::GUIBackdropWindow(int x, int y, int w, int h, int red, int green, int blue)
    : GUIObject(x, y, w, h), FillColour{uint8_t(red), uint8_t(green), uint8_t(blue)}
{
}

void GUIBackdropWindow::Draw(int x, int y)
{
    x += X;
    y += Y;

    // A large panel doesn't paint what large children will cover.
    RegionRectangleList area({x, y, x + Width - 1, y + Height - 1});
    if (Width > 200 && Height > 200) {
        for (const GUIObject* child : Children()) {
            if (child->Flags & (FlagDisabled | FlagTransparent) || child->Width <= 100 ||
                child->Height <= 100)
                continue;
            const int left = x + child->X - ScrollX, top = y + child->Y - ScrollY;
            area.SubtractRectangle({left, top, left + child->Width - 1, top + child->Height - 1});
        }
    }
    for (const ScreenRectangle& part : area.Rectangles()) {
        const NarrowClip clip(part.x1, part.y1, part.x2, part.y2);
        Fill(x, y);
    }

    if (Flags & FlagRaisedBevel) {
        CurGfxDevice->LightenRect(x, y, Width, 2);
        CurGfxDevice->LightenRect(x, y + 2, 2, Height - 2);
        CurGfxDevice->DarkenRect25Percent(x + Width - 2, y, 2, Height);
        CurGfxDevice->DarkenRect25Percent(x + 2, y + Height - 2, Width - 4, 2);
    }
    if (ShadowDepth > 0)
        DrawShadow(x, y, Width, Height, ShadowDepth);
    if (!(Flags & FlagHideChildren))
        DrawChildren(x - ScrollX, y - ScrollY);
}

void GUIBackdropWindow::Fill(int x, int y)
{
    if (!Texture) {
        CurGfxDevice->ClearRegion(
            FillColour.Red, FillColour.Green, FillColour.Blue, x, y, x + Width - 1, y + Height - 1);
    } else if (Flags & FlagStretchTexture) {
        Height = std::max(Height, 1);
        CurGfxDevice->TmapBlit(x, x + Width - 1, y, y + Height, Texture);
    } else {
        TileTexture(Texture, x - ScrollX, y - ScrollY, x + Width - 1, y + Height - 1);
    }
}
