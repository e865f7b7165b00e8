#pragma once

#include "client/duel/game_state.h"
#include "practice/server/toy_cards.h"

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

// A card game with few rules and without chance, enough to show all that a duel's table can. It
// knows no sockets. It goes from one state worth seeing to the next: by itself with Advance, or,
// while it waits for the player, with his answer.

namespace practice {

class StateWriter;

constexpr int Nowhere = 0; // the zone of a thing that is no more

// Of ManaAmounts, by the bit in an answer.
int KindOfMana(uint32_t answer);

struct ToyThing {
    int ID, Card;
    int Owner, Controller;
    int Zone = 0;            // ZONE_*, without a seat
    int FromZone = -1;       // as the client is told
    int Since = 0;           // counts the moves of all things: the lowest in a zone came first
    AttrList Marks;          // ATTR_TAPPED and the like; they go when it moves
    bool IsLookedAt = false; // in a library, by its controller
    ToyChoice Chosen = {};   // with its last action

    bool HasLethalDamage() const;
    int Printed(uint32_t attribute) const;
    int Get(uint32_t attribute) const { return GetAttrValue(attribute, 0, Marks); }
    void Set(uint32_t attribute, int value) { SetAttrValue(attribute, value, Marks); }
    void Clear(uint32_t attribute) { DeleteAttr(attribute, Marks); }
};

struct ToySeat {
    std::string Name, Background;
    int Life = 20, DamageColour = 0;
    ManaAmounts Mana{};
};

class ToyGame {
public:
    using Step = std::function<void()>;

    // Who decides for seat 0. The built-in opponent has all the others.
    enum class Player {
        Plays,
        IsReplayed, // he sees his hand and his questions, but the opponent answers them
        Watches,
    };

    // What it begins with. Decks are in the order of drawing. Without one, seat 0 has PlayersCards
    // and the others OpponentsCards. A player with a deck of his own gets a game that makes sense:
    // one card a turn, no questions without a choice, and an opponent who uses what he has.
    struct Setup {
        std::vector<int> Deck = {};      // of seat 0
        std::vector<int> FirstHand = {}; // in place of that deck's first cards
        std::vector<int> OpponentsDeck = {};
        int Life = ToySeat().Life;
        bool IsOld = false; // as in older recordings: a mulligan puts one card back on the library,
                            // and a second click on an attacker or blocker means nothing
    };

    // It stands at its first state.
    ToyGame(const std::vector<std::string>& names, Player player, const Setup& setup);
    ToyGame(const std::vector<std::string>& names, Player player) : ToyGame(names, player, Setup())
    {
    }

    void Advance();
    bool WaitsForPlayer() const
    {
        return question_ && question_->Seat == 0 && player_ == Player::Plays && !Winner();
    }
    int ThinkingSeat() const { return question_ ? question_->Seat : active_; }
    std::optional<int> Winner() const; // once the game is over

    // What the player isn't offered changes nothing.
    void Answer(uint32_t answer, uint32_t value);
    void Act(int thing_id, int action, ToyChoice choice = {});
    void AssignDamage(int recipient, int amount); // before his OK
    void Undo(); // the land that he has tapped last, if its mana is still there

    uint32_t OwnTurnStops = 0, OthersTurnStops = 0; // where he is asked in any case
    int Turn() const { return turn_; }
    bool ChoosesFighters() const { return stage_ == StageAttackers || stage_ == StageBlockers; }

    // As the player sees it.
    void Write(StateWriter& state);

    // For the cards.

    std::vector<ToySeat> Seats;
    std::vector<ByteWriter> Outbox;         // packets that go out before the next state
    std::optional<SeatAnimation> Animation; // of this state; set it after Show

    std::vector<ToyThing*> In(int zone, int seat); // the oldest first
    std::vector<ToyThing*> Creatures(int seat);
    ToyThing& Create(int card, int seat, int zone);
    void Move(ToyThing& thing, int zone);
    void Bury(ToyThing& thing); // with its auras
    void LoseLife(int seat, int amount, int colour = 0);
    void Wound(int target, int amount, const ToyThing& source); // a thing or a seat

    // A step that calls one of these two ends in a state; others are followed by the next at once.
    void Show(std::string text);
    void
    Ask(int seat, uint32_t flags, std::string text,
        std::function<void(uint32_t answer, uint32_t value)> then);
    void SetRange(uint8_t minimum, uint8_t maximum); // of the number that was just asked for
    void Next(Step step) { agenda_.push_front(std::move(step)); } // before all that is planned

private:
    struct Question {
        int Seat;
        uint32_t Flags;
        std::function<void(uint32_t answer, uint32_t value)> Then;
        Step AfterAction; // set when cards offer actions meanwhile
        uint8_t Minimum = 0, Maximum = 0;
    };
    struct Offer {
        enum Kind { Land, Spell, Ability, Activation, Discard, Attack, Block, TakeBack };
        Kind What;
        const char* Text;
        Step Take;
        int Half = 0;                   // of a split card, 1 or 2
        const ToyAction* Row = nullptr; // if it has one
    };
    struct Tapping {
        ToyThing* Land;
        ManaAmounts Gave;
    };

    void Deal(int seat, std::vector<int> cards, const std::vector<int>& first_hand);
    void Run();
    void AskForMulligan();
    void PlanTurn();
    void Untap();
    void Draw();
    void DrawCards(int seat, size_t count);
    void OfferActions(TurnStage stage, int seat, const std::string& text);
    bool HasChoice(int seat);
    bool HasStopAt(TurnStage stage) const; // set by the player, in this turn
    void StopAt(TurnStage stage);
    void AskToGoOn(int seat, std::string text);
    void AskForDamage();
    void DealDamage();
    void EndCombat();
    void PlaySecondMain();
    void BuryTheFallen();
    void EndTurn();

    std::vector<Offer> OffersOf(ToyThing& thing, int seat);
    std::vector<Offer> MainOffersOf(ToyThing& thing);
    std::optional<Offer> OfferFor(ToyThing& thing, const ToyAction& action);
    AttrList AskedBy(const Offer& offer);
    ToyThing* UntappedLand(int seat);
    void TapForMana(ToyThing& land, const ToyAction& action);
    void Pay(int seat, const Step& then); // unless he takes it back
    void Cast(ToyThing& spell, const ToyAction& action);
    void Activate(ToyThing& source, const ToyAction& action);
    void ShowOnStack(ToyThing& thing, std::string text);
    void Take(const Offer& offer);
    void Decide(uint32_t answer, uint32_t value);
    void LetOpponentChoose();
    bool IsChampion(const ToyThing& creature);
    bool OpponentWants(const Offer& offer, const ToyThing& thing);
    int NextLivingSeat() const;
    AttrList AttributesOf(ToyThing& thing, bool with_actions, int half = 0);

    const Player player_;
    const bool brings_deck_; // the player
    const bool is_old_;
    std::deque<ToyThing> things_; // by their ids
    int moves_ = 0;

    std::deque<Step> agenda_;
    std::optional<Question> question_;
    std::optional<std::string> text_; // of the state; nothing while steps run

    int turn_ = 0, active_ = 0;
    TurnStage stage_ = StageUntap;
    bool land_played_ = false, spell_cast_ = false;
    bool player_passes_ = false; // for the rest of the turn
    std::optional<TurnStage> player_asked_at_;
    std::optional<Tapping> last_tap_;
    std::vector<ToyThing*> attackers_, blockers_; // all blockers block the first attacker
    DamageToAssign damage_;                       // of that one, if the player has a say
};

} // namespace practice
