#pragma once

#include "base/bytes.h"
#include "client/tournaments/tournament_settings.h"

struct DeckNumbers;

// What the login server is told of a new tournament or league. The settings must be valid
// (tournament_rules.h).

// Whether its creator plays in it at once, with a deck of his own.
bool NeedsCreatorsDeck(const TournamentSettings& settings, const TournamentPlace& place);

// With the player's present preferences.
ByteWriter CreateTournamentPacket(
    const TournamentSettings& settings, const TournamentPlace& place, const DeckNumbers& deck);
