#include "gui/default_fonts.h"

Font2* DefaultGUIObjFont;
Font2* BalloonHelpFont;
Font2* WindowTitleBarFont;
Font2* DefaultSimpleDialogButtonFont;
Font2* DefaultStringInputFont;
Font2* MedFont;
