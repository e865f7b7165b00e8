#pragma once

#include "gui/gui_object.h"

// Brings the events of the main window to the objects. Main thread only, but for
// WakeUpGUIMessageHandler.
//
// A key is a character of the program's code page, with Enter as 10, or a special key: GUIKey +
// its scan code (platform/os_events.h) + GUIKeyShift and GUIKeyCtrl as they are held, and with Alt
// GUIKey + GUIKeyAlt + the scan code. The modifiers of a key are these same bits; those of the
// mouse are MouseShift and MouseCtrl.

constexpr unsigned GUIKeyAlt = 0x100, GUIKeyCtrl = 0x200, GUIKeyShift = 0x400, GUIKey = 0x1000;
constexpr unsigned MouseShift = 4, MouseCtrl = 8;

// Special keys that controls know.
enum GUISpecialKey : unsigned {
    GUIKeyEscape = GUIKey + 0x01,
    GUIKeyHome = GUIKey + 0xC7,
    GUIKeyUp = GUIKey + 0xC8,
    GUIKeyPageUp = GUIKey + 0xC9,
    GUIKeyLeft = GUIKey + 0xCB,
    GUIKeyRight = GUIKey + 0xCD,
    GUIKeyEnd = GUIKey + 0xCF,
    GUIKeyDown = GUIKey + 0xD0,
    GUIKeyPageDown = GUIKey + 0xD1,
    GUIKeyInsert = GUIKey + 0xD2,
    GUIKeyDelete = GUIKey + 0xD3,
};

// Call once, when the first object stands in GUIObjList.
void SetupGUIObjEventHandler();

// Handles the events that wait. When there are none and nothing is to be redrawn, waits for one,
// unless told not to.
void GUIDoEvents(bool no_wait);

// Ends that wait, from any thread.
void WakeUpGUIMessageHandler();

void GUIDoMouseButtonEvent(int x, int y, ButtonEventType type, unsigned modifiers);
void GUIDoMouseMove(int x, int y, unsigned modifiers);
void GUIHandleKey(unsigned key, unsigned modifiers);

// Whether a click or a key of the player is being handled: what opens now is his own doing.
bool HandlesPlayersInput();

// Gives the keyboard to the NextTabObject of its owner. False when there is none.
bool GUIPassKeyboardOn();

// The deepest object at a place on the screen, without `exclude` and what is in it.
GUIObject* GUIObjectUnderCursor(int x, int y, GUIObject* start, const GUIObject* exclude);

// Where the pointer was last.
extern int CurMouseX, CurMouseY;

// Brings the main window to the front.
void GUIActivateWindow();
