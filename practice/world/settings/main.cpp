#include "base/log.h"
#include "preferences/pref_vars.h"
#include "preferences/preferences.h"

// Writes the preferences that a player begins with: write_preferences FILE

int main(int, char** arguments)
{
    LogEnabled = false;
    GlobalPrefVar preferences;
    preferences.BackgroundName = "scale01.png";

    // Cards in a duel shrink by themselves where these sizes don't fit.
    preferences.HandCardSize = preferences.MyCardSize = preferences.OthersCardSize = 4;
    preferences.DeckEditorCardSize = 2;
    preferences.OthersLandArrangement = PrefVars::Diagonal;
    preferences.MyTurnStops = preferences.OthersTurnStops = 0; // the practice game asks by itself

    preferences.ShadeKeywords = 1;
    preferences.HelpDelay = 4; // or the note would come at once, over the table
    return preferences.WritePrefsToDisk(arguments[1]) ? 0 : 1;
}
