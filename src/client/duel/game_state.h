#pragma once

#include "cards/attribute_lists.h"
#include "client/duel/state_store.h"

#include <memory>
#include <string>
#include <variant>
#include <vector>

// All that a game server says of a game at one moment. The client knows no rules: it shows this.
// Plain data; reading it looks cards up in the database, so main thread only.

// A state is a row of elements, each of which begins with its size and one of these.
enum StateElement : uint32_t {
    ElementPlayerStatus = 2,
    ElementTurnStep = 3,
    ElementMana = 4,
    ElementThing = 5,
    ElementAnimation = 6,
    ElementDamage = 7,
};

struct SeatStatus {
    int Life = 0;
    int DamageColour = 0; // COLOR_*, of what changed the life last
    int HandSize = 0, LibrarySize = 0, GraveyardSize = 0;
    std::string Background; // as that player calls it; empty for none
};

struct PlayerStatus {
    std::array<SeatStatus, MostSeats> Seats;
    int ActivePlayer = 0; // whose turn it is
};

// The stages of a turn.
enum TurnStage {
    StageUntap,
    StageUpkeep,
    StageDraw,
    StageMain,
    StageBeginCombat,
    StageAttackers,
    StageBlockers,
    StageCombatDamage,
    StageEndCombat,
    StageSecondMain,
    StageEndOfTurn,
    StageCleanup,
};

struct TurnStep {
    int Turn = 0;
    int Stage = StageUntap;
    uint32_t PromptFlags = 0; // what the player is asked (question.h); 0 for nothing
    uint8_t Minimum = 0, Maximum = 0;
    std::string Text;
};

// By kind: colourless, black, blue, green, red and white.
using ManaAmounts = std::array<int, 6>;

struct ManaPool {
    int Seat = 0;
    ManaAmounts Amounts{};
};

// A card, a token or an ability. Zones hold copies of it, which share its attributes.
struct ValdrinThing {
    static constexpr int NoHost = -1;

    int ThingId = 0;
    std::shared_ptr<const AttrList> Attributes; // those of its card, and over them the server's
    int FromZone = -1;                          // where it was before; -1 for nowhere to be seen

    // Of a copy in a zone:
    int Serial = 0;        // tells it from all others
    int HostId = NoHost;   // the thing that it stands beside
    int HostSerial = 0;    // and which copy of that
    bool LinkCopy = false; // it only shows what it targets or blocks; it is really elsewhere

    int Value(uint32_t attribute, int otherwise = 0) const
    {
        return GetAttrValue(attribute, otherwise, *Attributes);
    }
};

// Among the things of a GameState; null when it isn't there.
const ValdrinThing* FindThing(int thing_id, const std::vector<ValdrinThing>& things);

// What a thing targets, or the candidates in a list of an action: things and seats.
std::vector<int> TargetsIn(const AttrList& list);

// A moving picture over a seat's cards. It lasts as long as each state names it.
struct SeatAnimation {
    static constexpr uint32_t Loops = 0x1, Holds = 0x2; // the next packet waits for its last frame

    int ID = 0;
    std::string Texture;
    int Seat = 0;
    int FirstFrame = 0, LastFrame = 0;
    int FrameDelay = 0, TicksPerFrame = 1;
    uint32_t AnimFlags = 0;
    float PosX = 0, PosY = 0; // as parts of the area's size

    // Nothing before its delay is over.
    std::optional<int> FrameAfter(uint32_t ticks) const;
};

// One who may get some of a creature's combat damage.
struct DamagingInfo {
    int Recipient; // a seat or a thing
    int Amount, Minimum, Maximum;
};

struct DamageToAssign {
    static constexpr uint32_t Tramples = 0x2;

    int DamageSource = 0;
    uint32_t DamageFlags = 0;
    int DamageTotal = 0;
    std::vector<DamagingInfo> Damaging; // empty when there is nothing to assign
};

struct GameState {
    GameClocks Clocks;
    bool Waits = false; // a replay stops here until it is asked to go on

    std::vector<std::variant<PlayerStatus, TurnStep>> Progress; // in the server's order
    std::vector<ManaPool> Mana;
    std::vector<ValdrinThing> Things; // from the highest id down
    std::vector<SeatAnimation> Animations;
    DamageToAssign Damage;
};

// What concerns a seat that isn't there is logged and left out.
Result<GameState> ReadGameState(const StoredState& stored, int seats);
