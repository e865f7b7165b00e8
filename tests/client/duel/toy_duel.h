#pragma once

#include "client/duel/test_duel.h"

// For tests and stations that play the toy game with a hand of their choice.

PlayerOptions Holding(std::initializer_list<practice::ToyCard> cards);

// The first card with this id in a zone that is no link copy; or null.
ValdrinCardWindow* CardIn(int card_id, ZoneKind kind, int seat = 0);
ValdrinCardWindow* InHand(int card_id);
ValdrinCardWindow* Theirs(int card_id); // in play

// Says OK to all else.
void GoOnUntilAsked(Player& player, std::string_view text);

// Each of these ends where the player may play a card. The first signs him in.
void BeginToyGame(Player& player);
void Resolve(Player& player);
void GoToNextTurn(Player& player);
