#include "gallery/panels.h"

#include "gfx/font2.h"
#include "gfx/gfx_device.h"

GUIBackdropWindow* AddPanel(GUIObject& page, const char* texture, int x, int y, int w, int h)
{
    auto* const panel = new GUIBackdropWindow(CurGfxDevice->LoadTexture(texture), x, y);
    panel->Width = w;
    panel->Height = h;
    panel->ShadowDepth = 4;
    panel->Flags |= FlagRaisedBevel;
    page.AddChild(panel);
    return panel;
}

Caption::Caption(int x, int y, std::string text) : GUIObject(x, y, 0, 0)
{
    Title = std::move(text);
}

void Caption::Draw(int x, int y)
{
    TextFont().Print(x + X, y + Y, "@Z" + Title);
}
