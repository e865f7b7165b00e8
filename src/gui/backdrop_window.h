#pragma once

#include "gui/gui_object.h"

// A panel that is filled with a texture or a colour. With FlagRaisedBevel it has a raised edge,
// with a ShadowDepth it casts a shadow.
class GUIBackdropWindow : public GUIObject {
public:
    GUIBackdropWindow(TextureMap* texture, int x, int y); // as large as the texture
    GUIBackdropWindow(int x, int y, int w, int h, int red, int green, int blue);

    TextureMap* Texture = nullptr; // null for the colour
    Colour FillColour = {255, 255, 255};

    void Draw(int x, int y) override;

protected:
    ~GUIBackdropWindow() override = default;

private:
    void Fill(int x, int y);
};

// An invisible container.
class GUIGroupWindow : public GUIObject {
public:
    GUIGroupWindow(int x, int y, int w, int h) : GUIObject(x, y, w, h) { Flags = FlagTransparent; }

protected:
    ~GUIGroupWindow() override = default;
};
