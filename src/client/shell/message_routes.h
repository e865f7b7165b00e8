#pragma once

struct GUIMessage;

// Brings a message that the main or the outer window got (client/window_messages.h) to its subject.
// False when none wants it.
bool RouteMainWindowMessage(const GUIMessage& message);
