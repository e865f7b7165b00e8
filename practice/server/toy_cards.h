#pragma once

#include "practice/server/toy_targets.h"

#include <span>
#include <vector>

// What the cards do in the toy game. It reads no printed text: a row here and the card's text in
// the practice world are kept alike by hand, and most abilities of creatures do nothing.

namespace practice {

enum ToyCard {
    AnyOtherCard = 0,
    QueueWarden = 1001,
    SealOfApproval = 1002,
    RegistrarOfWonders = 1003,
    Lamplighter = 1004,
    GullWithAPlan = 1005,
    BailiffOfTheDeep = 1009,
    KilnApprentice = 1013,
    FoundryDragon = 1015,
    GoatOfCivicPride = 1016,
    MunicipalHedge = 1017,
    Plains = 1025,
    Island = 1026,
    Swamp = 1027,
    Mountain = 1028,
    Forest = 1029,

    // Those that ask something.
    InterestAccrues = 1011,
    GrassOnTheAgenda = 1018,
    BrassUsher = 1021,
    BottomlessTipJar = 1024,
    CustomsHouse = 1030,
    ZoningDispute = 2001,
    TemporaryLabel = 2008,
    PettyCash = 2012,
    SignHereAndHere = 2016,
    SignHere = 2017, // its halves
    AndHere = 2018,

    // Those that aim, or move in a way of their own.
    FinalNotice = 1010,
    RetiredGhost = 1012,
    UnscheduledFireworks = 1014,
    PaperclipOfHolding = 1020,
    StampOfUndo = 1023,
    PosthumousPromotion = 2005,
    Ballast = 2006,
    TheOriginalStapler = 2013,
    MossOnTheSteps = 2015,
    Pigeon = 2021,
};

// One thing that a card can do in its controller's main stage. Playing a land, attacking and
// blocking need no row.
struct ToyAction {
    enum Use {
        Cast,     // from the hand, for one mana; it is done when the spell leaves the stack
        Tap,      // in play; it is done at once
        Activate, // in play, for nothing; an ability goes on the stack
        Discard,  // from the hand, for nothing; it is done at once
    };

    ToyCard Card;
    Use How;
    const char* Text;
    void (*Does)(ToyGame& game, ToyThing& card);
    Asked (*Asks)(ToyGame& game) = nullptr; // for targets or extra mana
    bool IsHidden = false;                  // from players who have asked for that
};

std::span<const ToyAction> ToyActions();

// What a card without a row does, so that every deck can be played. Null for the others.
const ToyAction* PlainActionOf(const ToyThing& card);

// The first cards of a deck, in the order of drawing.
std::vector<int> PlayersCards();
std::vector<int> OpponentsCards();

// Against a player with a deck of his own: creatures, and lands for them. The built-in opponent
// always takes the first target, so he has no cards that aim.
std::vector<int> OpponentsDeck();

} // namespace practice
