#pragma once

// The cards of the toy game that ask their player something, or show him something (toy_cards.h).

namespace practice {

class ToyGame;
struct ToyThing;

void AddManaOfAColour(ToyGame& game, ToyThing& spell);
void EnterAndLookAtTopCard(ToyGame& game, ToyThing& creature);
void EnterWithCounters(ToyGame& game, ToyThing& card);
void EnterAndNameACard(ToyGame& game, ToyThing& card);
void EnterAndNameALand(ToyGame& game, ToyThing& card);
void EnterAndNameACreatureType(ToyGame& game, ToyThing& card);
void ChooseAPileOfLands(ToyGame& game, ToyThing& spell);
void ChargeInterest(ToyGame& game, ToyThing& spell);
void GainThreeLife(ToyGame& game, ToyThing& spell);
void LetOpponentReveal(ToyGame& game, ToyThing& spell);

} // namespace practice
