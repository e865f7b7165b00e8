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
    preferences.HandCardSize = preferences.MyCardSize = preferences.OthersCardSize = 3;
    preferences.OthersLandArrangement = PrefVars::Diagonal;
    return preferences.WritePrefsToDisk(arguments[1]) ? 0 : 1;
}
