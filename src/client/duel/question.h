#pragma once

#include <cstdint>
#include <string>

// What the player of a duel is asked. Plain data.

enum class PromptMode {
    Idle,         // nothing; there may still be a text
    ServerPrompt, // the server waits for an answer
    Targeting,    // an action wants targets
    ExtraMana,    // or colours of mana
    ReplayControls,
};

// The answers that a question allows. An answer goes to the server as its bit.
enum PromptFlag : uint32_t {
    PromptOkay = 0x1,
    PromptCancel = 0x2,
    PromptYes = 0x4,
    PromptNo = 0x8,
    PromptAnyMana = 0x3F0,     // each kind has its ManaBit
    PromptRightButton = 0x400, // in an answer, beside a kind of mana
    PromptPile = 0x2000,       // the value is 1 or 2
    PromptNumber = 0x4000,     // from Minimum to Maximum
    PromptCreatureType = 0x8000,
    PromptDamageOkay = 0x20000,       // combat damage is divided
    PromptHotKey = 0x40000,           // F4, where there is an OK
    PromptOnlyManaInPool = 0x80000,   // narrows the kinds of mana
    PromptPlayer = 0x100000,          // in an answer, with a seat
    PromptOkayToAll = 0x800000,       // is answered as PromptCancel
    PromptStartAtMaximum = 0x1000000, // of the number

    // The name of a card. The value is its card id.
    PromptBasicLandName = 0x800,
    PromptLandName = 0x1000, // the basic ones are listed first
    PromptNonbasicName = 0x10000,
    PromptNonlandName = 0x200000,
    PromptNontokenName = 0x400000,
    PromptAnyName = 0x611800,
};

// Of a kind of mana, as ManaAmounts counts them.
constexpr uint32_t ManaBit(int kind)
{
    return kind == 0 ? 0x200 : 0x8u << kind;
}

// What GUIObjectType says of the other parts of a status panel.
enum PanelItem { GraveyardItem = 0x406, FaceItem = 0x407 };

struct Question {
    PromptMode Mode = PromptMode::Idle;
    uint32_t Flags = 0;
    uint8_t Minimum = 0, Maximum = 0;
    std::string Text;
};
