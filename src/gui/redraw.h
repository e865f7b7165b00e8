#pragma once

#include <string_view>

class TextureMap;

// Repainting what has changed. Whoever changes something asks for its area; once in each pass of
// the main loop the tree is drawn again, clipped to these areas. Main thread only.

// Repaint the whole screen next time.
extern bool Need_Redraw;

// Asks for a rectangle of the screen; both corners are part of it.
void RedrawRegionAbs(int x1, int y1, int x2, int y2);

bool SomethingToRedraw();

// Repaints what was asked for and shows it. False when there was nothing.
bool GUIRedrawWindows();

// Reading a picture takes time, so each redraw reads only a few of those that are asked for here.
// Null for one that has to wait: ask for another redraw.
TextureMap* LoadTextureQueued(std::string_view name);
extern int NTexturesLoadedThisFrame;

// Outlines each area that is repainted, to see that no more is than has changed.
extern bool ShowRedrawnRegions;
