#pragma once

#include "gui/simple_dialog.h"

// The boxes in which the client tells or asks the player something. They open over all windows and
// go with the session. The answer of a box without a target takes the road of the main window's
// messages (shell/message_routes.cpp). Main thread only.

// Without a title of its own it is called "Message Window".
GUISimpleDialogBox* OpenBox(SimpleDialog dialog);

// Something cannot be done. The one button sends the message, unless it only closes the box.
void ShowWarningBox(
    const std::string& text, int code = DialogOnlyCloses, intptr_t p1 = 0, intptr_t p2 = 0);

// News that the player must not miss, with a chime. OK only closes it, unless it has a message.
GUISimpleDialogBox* Announce(SimpleDialog news);

// A question that calls the player with a sound, also from another program. No only closes it,
// unless it has a message.
GUISimpleDialogBox* CallAndAsk(SimpleDialog question, const char* sound = "sounds/challeng.wav");

// Whether he means what he has just done. No is as above.
GUISimpleDialogBox* AskToConfirm(SimpleDialog question);
