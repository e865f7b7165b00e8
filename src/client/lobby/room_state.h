#pragma once

#include "base/bytes.h"
#include "base/result.h"
#include "session/room_head.h"

#include <string>
#include <vector>

class RoomTextCode;

// What the server says of a room, as plain data: a head, then the pictures, texts, tables and
// buttons that the room shows.

enum RoomContentType : uint8_t {
    ROOMCONTENT_BITMAP = 1,
    ROOMCONTENT_TEXT,
    ROOMCONTENT_SPREADSHEET_HEADER,
    ROOMCONTENT_SPREADSHEET_ENTRY,
    ROOMCONTENT_BUTTON,
};

enum RoomItemFlag : uint32_t {
    ItemCentredOnCanvas = 0x10, // its place counts from the middle of the canvas
    ItemForManagers = 0x40,

    // Texts: where they stand to their place or, when they are tied, to their picture
    TextCentred = 0x1,
    TextAtBottom = 0x2, // its place is its bottom; it hangs under its picture
    TextAtMiddle = 0x800,
    TextAbove = 0x1000,
    TextToTheRight = 0x2000,
    TextToTheLeft = 0x4000,

    PictureRandomPhase = 0x4,
    PicturePlaysOnce = 0x8,
    PictureDetail1 = 0x200, // the two overlays of a person
    PictureDetail2 = 0x400,

    ButtonForParticipants = 0x80,
    ButtonForOthers = 0x100,
};

// What a click on a picture, a text or a button does, and what kind a row is.
enum RoomAction : uint8_t {
    ActionNone = 0,
    ActionNewGame = 1,
    ActionJoin = 2,  // the game of its id; First is the game's type, Second the join flag
    ActionWatch = 3, // the game that First names, or a row's id
    ActionGoTo = 4,  // the room that First names, or a row's id
    ActionNewTournament = 5,
    ActionNewEvent = 7, // a button that does the same
    ActionDrop = 8,
    ActionItemCommand = 9,     // a picture or text whose id the server wants to hear
    ActionEventCommand10 = 10, // three buttons whose meaning only the server knows
    ActionEventCommand11 = 11,
    ActionEventCommand12 = 12,
    ActionNewClan = 13,
    ActionClanMessage = 14,
    ActionLink = 15,
    ActionLonePlayer = 16, // rows of team tables: a player who can be invited, and a team
    ActionTeam = 17,
    ActionReplay = 18,
    ActionDeleteClan = 19,
};

// What every item begins with.
struct RoomItem {
    uint32_t Flags = 0; // RoomItemFlag
    uint8_t Action = ActionNone;
    int16_t X = 0, Y = 0;
    uint32_t First = 0, Second = 0; // the values of its action; of a row First is the type
    uint64_t ID = 0;
    std::string Link;

    uint32_t LowID() const { return uint32_t(ID); }
    uint32_t HighID() const { return uint32_t(ID >> 32); }
};

enum PictureKind : uint8_t {
    PictureOfTable = 1,  // its id is that of the game
    PictureOfPerson = 3, // the low word of its id is the user's, the high one his table's
};

struct AnimFrame {
    uint8_t Offset = 0;    // from the picture's base number
    uint32_t Duration = 0; // in ticks
};

struct BitmapItem {
    RoomItem Item;
    uint32_t Base = 0; // of a person in hundreds
    uint8_t Kind = 0;  // PictureKind, or anything else for furniture
    std::vector<AnimFrame> Frames;
    uint64_t WaitsFor = 0; // the id of a picture that plays once before it is shown
    std::string HelpText;  // with embedded commands

    // Frame 0 also when there is none.
    uint32_t PictureNumber(size_t frame) const;
};

// A text with an id is tied to the picture with that id.
struct TextItem {
    RoomItem Item;
    std::string Text;
};

struct SpreadSheetEntryItem {
    RoomItem Item;
    std::string Cells; // with an & between them, and embedded commands
};

// A table with a place lies on the background, and First and Second are its size there. First also
// marks a table of teams.
struct SpreadSheetHeaderItem {
    RoomItem Item;
    std::string Titles; // with an & between them
    std::vector<SpreadSheetEntryItem> Rows;

    bool LiesOnPicture() const { return Item.X != 0 || Item.Y != 0; }
};

struct RoomButtonItem {
    RoomItem Item;
    std::string Label;
};

struct RoomState {
    RoomHead Head;
    std::vector<BitmapItem> Pictures;
    std::vector<TextItem> Texts;
    std::vector<SpreadSheetHeaderItem> Tables;
    std::vector<RoomButtonItem> Buttons;
};

// Of a state that is still coming it gives the whole items, but for the buttons.
Result<RoomState> ReadRoomState(ByteView bytes, bool partial, const RoomTextCode& code);
