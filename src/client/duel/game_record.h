#pragma once

// A picture of the screen after each state of a duel, for those who ask for it on the command line:
// scn0001.tga and so on, in the player's folder. Main thread only.

enum class GameRecord { Off, Armed, PictureIsDue };
extern GameRecord GameRecordMode;

void NoteStateForGameRecord();

// In each pass of the main loop, when the screen has been drawn.
void SaveGameRecordPicture();
