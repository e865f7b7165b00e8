#include "client/settings/preference_effects.h"

#include "client/window_messages.h"
#include "gui/default_fonts.h"
#include "gui/fonts.h"
#include "gui/gui_object.h"
#include "gui/redraw.h"
#include "gui/toolkit_sounds.h"
#include "preferences/backgrounds.h"
#include "preferences/preferences.h"

void UseInterfaceSoundPreference()
{
    GlobalPrefs.InterfaceSounds ? GUIEnableSoundEffects() : GUIDisableSoundEffects();
}

void UseSpreadsheetFontPreference()
{
    DefaultSpreadsheetFont = GlobalPrefs.SmallSpreadsheetFont ? CardTextRenderingFonts[3] : nullptr;
}

void RedrawCards(const GUIMessage&)
{
    Need_Redraw = true;
}

void ChangeBackground(const GUIMessage& next_or_previous)
{
    const bool next = next_or_previous.Code == MessageNextBackground;
    StepBackground(next ? Direction::Next : Direction::Previous);
    Need_Redraw = true;
}

void ChangeSpreadsheetFont(const GUIMessage&)
{
    UseSpreadsheetFontPreference();
    LayOutScreen();
}
