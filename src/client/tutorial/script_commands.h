#pragma once

#include "base/bytes.h"
#include "base/s_expression.h"
#include "preferences/pref_vars.h"

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <variant>
#include <vector>

// The commands of a tutorial's script, read into plain values. Scripts count positions from 1;
// here they count from 0.

// A part of the table that scripts have a name for.
struct ScriptArea {
    enum Kind { PanelItem, CardZone, PromptBar };

    std::string_view Name;
    Kind Type;
    int Seat;
    int ID; // of the item, or the zone's number
};

// One of the cards with a name in a zone.
struct NamedCard {
    std::string Name;
    int Zone = 0;
    int Seat = 0; // only the cards in play are told apart by it
    int Index = 0;
};

// What a script can wait for.
enum WaitBit : unsigned {
    WaitForClick = 0x01, // on a panel's item or the pop-up's OK
    WaitForCard = 0x02,  // with other bits it only keeps the cards locked
    WaitForSteps = 0x04,
    WaitForTurn = 0x08,
    WaitForStep = 0x10,
    WaitForButton = 0x20, // of the prompt bar, or an answer in the pop-up
    WaitForChat = 0x40,

    WaitForGame = WaitForSteps | WaitForTurn | WaitForStep | WaitForChat,
};

enum ScriptOption : unsigned {
    UpdatesSuppressed = 0x1,
    SoundsSuppressed = 0x2,
    OkayEndsTutorial = 0x4,
    FastForward = 0x8,
};

// What the player is to do.
struct AwaitedInput {
    enum Aim { Nothing, AtCard, AtPlayer, AtOpponent };

    unsigned WaitFor = 0;
    int ClickId = 0; // a panel's item, or the answer that a button of the prompt bar gives
    int Seat = 0;    // of that panel
    NamedCard Card;
    int MenuEntry = 0; // from 1; 0 when the card needs no menu
    Aim Drag = Nothing;
    NamedCard Target;
};

struct PopupContent {
    enum ModeBit { AtTheRight = 0x1, InOpponentsHalf = 0x2, PictureBeside = 0x4, Asks = 0x8 };

    std::string Text, Picture;
    std::optional<int> Mode; // else that of the last pop-up holds
    bool HasOkay = false;
    std::vector<std::string> Answers;
};

constexpr size_t MostPopupAnswers = 4;

struct PendingArrow {
    enum Variant { Plain, Red, AtCorner };
    static constexpr int WholeBar = -1;

    const ScriptArea* Area;
    Variant Look = Plain;
    NamedCard Card;        // in a zone
    int Button = WholeBar; // of the prompt bar
};

struct ScriptCommand {
    struct Failure {
        std::string Reason; // for the log; empty where there is nothing to say
        bool HidesPopup;
    };
    struct Nothing {
        const char* Remark; // for the log, or null
    };
    struct PlaySteps {
        int Count;
    };
    struct PlayUntilTurn {
        std::optional<int> Turn; // else the next
    };
    struct PlayUntilStep {
        int Step;
        std::optional<int> Player;
    };
    struct PlayUntilChat {
        std::string Text;
    };
    struct ShowPopup {
        PopupContent Content;
        bool EndsTutorial;
    };
    struct Query {
        PopupContent Question;
        int CorrectAnswer;
        PopupContent RightReply, WrongReply;
    };
    struct PlaySound {
        std::string File;
    };
    struct SetPrefs {
        std::string File;
    };
    struct ShowGraveyard {
        int Seat;
        bool Shown;
    };
    struct SetOption {
        ScriptOption Option;
        bool On;
    };

    using Effect = std::variant<
        Failure, Nothing, PlaySteps, PlayUntilTurn, PlayUntilStep, PlayUntilChat, ShowPopup, Query,
        AwaitedInput, PendingArrow, PlaySound, SetPrefs, ShowGraveyard, SetOption>;

    std::string Word; // as it was written
    Effect Does;
};

ScriptCommand ReadScriptCommand(const SExpr& command, int seats);

// What a tutorial uses in place of the player's preferences.
struct ScriptPrefs {
    std::string Background;
    int HandSize = 0;
    PrefVars Own, Opponents;
    uint32_t MyTurnStops = 0, OthersTurnStops = 0;
};

// A file without a background keeps the one before.
Result<ScriptPrefs>
ReadScriptPrefs(const std::string& name, ByteView content, const ScriptPrefs& before);
