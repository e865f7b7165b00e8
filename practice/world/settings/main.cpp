#include "base/log.h"
#include "client/settings/preferences.h"

// Writes the preferences that a player begins with: write_preferences FILE

int main(int, char** arguments)
{
    LogEnabled = false;
    GlobalPrefVar preferences;
    preferences.BackgroundName = "scale01.png";
    return preferences.WritePrefsToDisk(arguments[1]) ? 0 : 1;
}
