#pragma once

#include "gui/gui_object.h"

// Who gets the keyboard, and which window must be answered first. Main thread only.
//
// A field is the player's own once he has clicked into it, opened it or written in it, until he
// clicks elsewhere. What he opens gets the keyboard; what opens by itself takes it from no field of
// his, except that a room's empty line gives way to another chat and, after a pause, to a modal
// window. When a window goes, he is back where he was before. Beside a modal window his field still
// takes letters, as does another that he clicks into, but only a chat's line takes Enter.

// For a window that opens: its field, or nobody yet, gets the keyboard, if the rule lets it; behind
// a modal window only when that has gone. A hidden field never gets it.
void OfferKeyboard(GUIObject* field);

// What he types goes to a field when nothing else has the keyboard. The field is his once he has
// written there.
void LendKeyboard(GUIObject* field);

// The player has clicked into a field, or typed what is meant for it.
void ClaimKeyboard(GUIObject* field);

// He has answered by key what he could have clicked: the next that opens may have the keyboard,
// unless he is in the middle of a line.
void ReleaseKeyboard();

// Who had the keyboard in a window when he was there last, or null.
GUIObject* LastOwnerIn(const GUIObject* window);

// The player is at something now that takes no keys, unless another has the keyboard.
void NotePlace(GUIObject* place);

// A tab has taken the place of another, if there was one. The player is there now or, while
// something else has the keyboard, as soon as he would be back in the other.
void NoteTab(GUIObject* shown, const GUIObject* hidden);

// A window has been closed, put away or only moved: he is back where he was before, unless
// something else has the keyboard now.
void ReturnKeyboard();

// For a table, tab or list of names that opens: he may have clicked for it. So for ten seconds
// after a click it may take the keyboard from a field in which he has begun nothing.
void ReleaseKeyboardAfterClick();

// When something has been hidden: a field in there loses the keyboard.
void TakeKeyboardFromHidden();

// From now on until the window is destroyed, nothing else can be done. Of several the newest comes
// first and is `Modal`. When it goes, whoever had the keyboard before gets it back.
void MakeModal(GUIObject* window, GUIObject* field = nullptr);

// The window needs no answer any more, though it stays.
void EndModal(const GUIObject* window);

// Gives the keyboard to the modal window, if another has it.
void OfferKeyboardToModal();

// The player has clicked beside the modal window. When that was into a line, he goes on there, or
// another would read what he types. From then on letters go where they would without that window.
// A click elsewhere in a window is for its line, too, when he would write in a room's or a duel's.
void ClaimLineBesideModal(GUIObject* pressed);
bool HasLeftModal();

// For a window that opens by itself: it moves aside if it hides the line that has the keyboard. The
// player would not see what he types, nor to whom. True if it has moved.
bool MoveOffKeyboard(GUIObject& window);

// At each tick: a room's empty line gives way to a modal window's field when the player has done
// nothing there for three seconds and has had one to see the window, unless he has clicked into a
// line since. Everybody would read his answer.
void OfferKeyboardAfterPause();

// For what opens by itself: whether a key went into a window in the last three seconds, and
// whether the player has clicked since his last key or otherwise finished what he typed.
bool PlayerTypesIn(const GUIObject* window);
bool PlayerHasFinishedTyping();

// What he does, as the event routing sees it. After a click nobody has the keyboard until something
// takes it, except that a password keeps it.
void NoteKeyFor(GUIObject* window);
void FinishTyping();
void LeaveKeyboard(GUIObject* place);
