#pragma once

#include "client/duel/in_play_window.h"
#include "client/duel/play_window.h"
#include "client/duel/status_panel.h"
#include "client/player.h"
#include "net/packet_types.h"
#include "practice/server/serve_handoffs.h"
#include "practice/server/state_writer.h"
#include "practice/server/toy_cards.h"

// For tests, stations and benchmarks of duels.

using AttrValues = std::initializer_list<std::pair<uint32_t, int>>;

// A thing as a server sends it, owned and controlled by a seat.
AttrList SentThing(int id, int card, int zone, int seat, AttrValues more = {});

// The same with one action.
AttrList WithAction(AttrList thing, AttrValues action = {});

// The beginning of a state: every seat has this life, and the player is asked nothing or this.
practice::StateWriter PlainState(int life = 20, TurnStep step = {.Turn = 1, .Stage = StageMain});

TurnStep Asking(uint32_t flags, std::string text = "Well?");

// What follows a packet's header, as numbers of four bytes; and that of all that the server got.
using Numbers = std::vector<uint32_t>;
Numbers NumbersOf(const Bytes& packet);
std::vector<Numbers> Got(const Player& player, PacketKind type);

// A duel whose states the test makes. The player, who is signed in, has seat 0.
class TestDuel {
public:
    explicit TestDuel(Player& player, int seats = 2, uint32_t flags = 0);

    void Send(const ByteWriter& packet);
    void Send(const std::vector<Bytes>& packets);
    void Send(const practice::StateWriter& state);

    const std::shared_ptr<practice::GameLine> Line;
    bool WaitsForFlights = true; // Send lets time pass until all cards have landed

private:
    Player& player_;
    practice::StateSlotRing slots_;
};

// The next state doesn't show before that.
void LetCardsLand(Player& player);

// False when something has changed without asking to be drawn again. Not for a screen with a turned
// arrow: a polygon that is drawn in pieces rounds a few pixels differently.
bool ScreenIsUpToDate();

// The newest duel's window and its parts.
ValdrinPlayWindow& TheDuel();
const InvisibleWindow& TheOverlay();
PlayerStatusWindow* PanelOf(int seat);
Spot FaceOf(int seat);
Spot OwnArea();             // where no card lies, unless it is full
Spot OwnMana(int row);      // from the top: white, blue, black, red, green, colourless
Spot GraveyardOf(int seat); // on its panel
std::vector<ValdrinCardWindow*> CardsIn(ZoneKind kind, int seat = 0); // from the back to the front
ValdrinCardWindow* CardOfThing(int thing_id);                         // no link copy; or null

GUINumberGadget* FieldOf(int thing_or_seat); // on its card or face, where there must be one

void OpenGameMenu(Player& player);

// The front-most card of the player's with this card id that offers an action, or null.
ValdrinCardWindow* CardToClick(int card_id, ZoneKind kind);

// Goes on with a toy game as a straightforward player does: he plays what asks nothing, attacks and
// blocks with all, and else says OK or waits.
void PlayUntil(
    Player& player, const std::function<bool()>& holds, Caller caller = Caller::current());
