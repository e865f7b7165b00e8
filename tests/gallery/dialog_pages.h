#pragma once

class GUIObject;

// Gallery pages of what asks the player something.

void FillWithDialogs(GUIObject& page);
void FillWithMenus(GUIObject& page);
