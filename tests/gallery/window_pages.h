#pragma once

class GUIObject;

void FillWithPanels(GUIObject& page);
void FillWithHelp(GUIObject& page);
