#pragma once

class GUIObject;

// Controls to try out.
void FillWithButtons(GUIObject& page);
