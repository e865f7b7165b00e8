#pragma once

struct GUIMessage;

// What RouteMainWindowMessage (client/main_window.h) does in the program.
bool RouteToSubjects(const GUIMessage& message);
