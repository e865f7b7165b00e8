#pragma once

// Keys by their place on the keyboard, for a program that wants them one by one; windows get
// theirs from the toolkit. Scan codes are those of platform/os_events.h. Main thread only.

// An extended key code is a character, or a scan code with RawKey for a key without one, and
// tells which other keys were down.
enum ExtendedKey { AltDown = 0x100, CtrlDown = 0x200, ShiftDown = 0x400, RawKey = 0x1000 };

// By scan code: whether the key is down. Only the reader below writes it.
extern bool KeyState[256];

int ScanCodeToExtendedKey(int scan_code);

void InitKeyboardHandler();
void CleanupKeyboardHandler();

// The oldest key pressed and not yet asked for, as an extended key code, or 0.
int GetKey();
