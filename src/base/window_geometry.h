#pragma once

// Size and place of the main window's client area. Main thread only.

// What the window is made with.
extern int MainWindowWidth, MainWindowHeight;
extern int MainWindowLeft, MainWindowTop;

// The player's own, kept in win.cfg from one run to the next.
extern int CustomWindowWidth, CustomWindowHeight;
extern int CustomWindowLeft, CustomWindowTop;

// Set while the window follows them. The end of the program then stores what the player has made
// of the window, else the numbers that were read.
extern bool CustomWindowApplied;

// Set by a program that keeps win.cfg.
extern bool Update_wincfg;

void ReadCustomWindow();

// Takes size and place over from the window, if it has the player's own.
void NoteCustomWindow();

// Gives the window its custom size and place, as far as the screen has room for it and its frame,
// and lets the player change both.
void ApplyCustomWindow();

void WriteCustomWindow();
