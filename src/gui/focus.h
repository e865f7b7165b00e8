#pragma once

#include "gui/gui_object.h"

// Who gets the keyboard, and which window must be answered first. Main thread only.
//
// A window that the player opens gets the keyboard. One that opens by itself doesn't take it from
// him while he is typing, and then gets it by a click. What he types goes where the caret is, also
// beside a window that must be answered.

// Whether the player is in the middle of a line (GUIStringGadget::IsBeingTyped). Never while a
// click or a key of his is handled: what opens then is what he wants.
bool PlayerIsTyping();

// Whether the field with the keyboard got a key in the last so many seconds.
bool PlayerHasTyped(int seconds);

// For a window that opens: its field gets the keyboard, if the rule above lets it.
void OfferKeyboard(GUIObject* field);

// When something has been hidden: a field in there loses the keyboard.
void TakeKeyboardFromHidden();

// From now on until the window is destroyed, nothing else can be done. Of several the newest comes
// first and is `Modal`. Its field, or nobody, has the keyboard meanwhile; whoever had it before
// gets it back.
void MakeModal(GUIObject* window, GUIObject* field = nullptr);

// The window needs no answer any more, though it stays.
void EndModal(const GUIObject* window);

// Gives the keyboard to the modal window, if another has it.
void OfferKeyboardToModal();

// At each tick: the modal window's field gets the keyboard once the player has entered the line
// that he was typing when it opened, and no key has come for a second.
void OfferKeyboardAfterLine();
