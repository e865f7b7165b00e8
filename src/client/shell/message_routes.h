#pragma once

struct GUIMessage;

// Brings a message that the main window got (client/window_messages.h) to its subject. False when
// none wants it.
bool RouteMainWindowMessage(const GUIMessage& message);
