#pragma once

class GUIObject;

// Windows to move, resize, minimise, close and bring back, with tabs in one of them.
void FillWithDesktop(GUIObject& page);
