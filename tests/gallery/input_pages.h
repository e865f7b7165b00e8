#pragma once

class GUIObject;

// Gallery pages of what players type into and drag.

void FillWithFields(GUIObject& page);
void FillWithScrolling(GUIObject& page);
