#pragma once

struct GUIMessage;

// What makes changed preferences count. Most windows read GlobalPrefs as they draw; these need
// more. Main thread only.

void UseInterfaceSoundPreference();
void UseSpreadsheetFontPreference();

// What the main window does at the settings' messages (client/window_messages.h), besides what
// subjects do with their own windows.
void RedrawCards(const GUIMessage&);
void ChangeBackground(const GUIMessage& next_or_previous);
void ChangeSpreadsheetFont(const GUIMessage&);
