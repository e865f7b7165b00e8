#pragma once

// Repainting what has changed. Whoever changes something asks for its area; once in each pass of
// the main loop the tree is drawn again, clipped to these areas. Main thread only.

// Repaint the whole screen next time.
extern bool Need_Redraw;

// Asks for a rectangle of the screen; both corners are part of it.
void RedrawRegionAbs(int x1, int y1, int x2, int y2);

bool SomethingToRedraw();

// Repaints what was asked for and shows it. False when there was nothing.
bool GUIRedrawWindows();

// Outlines each area that is repainted, to see that no more is than has changed.
extern bool ShowRedrawnRegions;
