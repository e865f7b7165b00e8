#include "client/settings/preference_effects.h"

#include "client/collection/collection_window.h"
#include "client/decks/constructed_editor.h"
#include "client/decks/game_editor.h"
#include "client/main_window.h"
#include "client/window_messages.h"
#include "gui/default_fonts.h"
#include "gui/fonts.h"
#include "gui/gui_object.h"
#include "gui/redraw.h"
#include "gui/toolkit_sounds.h"
#include "preferences/backgrounds.h"
#include "preferences/preferences.h"

namespace {

void RefreshDeckEditors()
{
    if (MainWindow->ConstructedDeckEditor)
        MainWindow->ConstructedDeckEditor->RefreshPanels();
    for (GameEditorWindow* editor : MainWindow->DraftEditors)
        editor->RefreshPanels();
}

} // namespace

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

void ChangeCardTexts(const GUIMessage&)
{
    if (CollectionWindow* const collection = MainWindow->Collection) {
        collection->BuildFilterList();
        collection->LayoutChildren();
    }
    RefreshDeckEditors();
    Need_Redraw = true;
}

void ResizeAllDeckEditorCards(const GUIMessage&)
{
    RefreshDeckEditors();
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
