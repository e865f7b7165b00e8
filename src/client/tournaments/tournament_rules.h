#pragma once

#include "client/tournaments/tournament_settings.h"

using ShownSettings = BySetting<bool>;

// Makes the settings agree with each other and with the place, after any change of either: each
// menu has one of its entries, or NoChoice if it has none. Tells which of them the player sees.
// The hidden ones keep their values, and still count.
ShownSettings ValidateSettings(TournamentSettings& settings, const TournamentPlace& place);
