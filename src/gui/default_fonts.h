#pragma once

class Font2;

// The toolkit's fonts, which the program makes before the first window.
extern Font2* DefaultGUIObjFont; // of an object that has none of its own
extern Font2* BalloonHelpFont;
extern Font2* WindowTitleBarFont;
extern Font2* DefaultSimpleDialogButtonFont;
extern Font2* DefaultStringInputFont; // of text fields
extern Font2* MedFont;                // of buttons
