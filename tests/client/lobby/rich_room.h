#pragma once

#include "client/lobby/room_state.h"
#include "client/lobby/room_text_code.h"
#include "practice/server/room_pictures.h"

// A room with something of everything, of the practice world's pictures.
inline RoomState RichRoom(uint16_t number = 200)
{
    RoomState state;
    state.Head = {"Everything",
                  "webhelp/main.htm",
                  number,
                  practice::BoardFloor,
                  RoomOpenChat,
                  0x1FF,
                  2,
                  8,
                  {4, 0x44, 0x7C3}};
    state.Pictures = {
        {.Item = {.Action = ActionJoin, .X = 100, .Y = 60, .First = 4, .Second = 1, .ID = 16},
         .Base = TableNumber(2),
         .Kind = PictureOfTable,
         .HelpText = "Since @(t1700000000)"},
        {.Item = {.Flags = PictureDetail1, .X = -26, .Y = 5, .ID = uint64_t(16) << 32 | 901},
         .Base = 11,
         .Kind = PictureOfPerson,
         .Frames = {{0, 60000}, {1, 8}}},
        {.Item = {.X = 300, .Y = 60, .ID = 77}, .Base = practice::Fern.Number, .WaitsFor = 16},
    };
    state.Texts = {
        {{.Flags = TextCentred | TextAbove, .ID = uint64_t(16) << 32 | 901}, "@WMaribel"},
        {{.Action = ActionLink, .X = 300, .Y = 20, .Link = "file:webhelp/main.htm"}, "@YRead me"},
    };
    state.Buttons = {{{.Action = ActionNewGame}, "New Game"}};
    state.Tables = {
        {{.X = 60, .Y = 10, .First = 60, .Second = 50}, "Notice", {{{}, "Mind the step"}}},
        {{},
         "Game&Opened  &Who",
         {{{.Action = ActionJoin, .First = 4, .ID = 16}, "Tea&@(t1700000000)&Maribel"},
          {{.Action = ActionWatch, .ID = 24}, "Coffee&&Torvald"}}},
    };
    return state;
}

// The code of a file with count[b] = 1 + 37 b mod 11, in which many counts are equal.
inline RoomTextCode UnevenCode()
{
    ByteCounts counts;
    for (uint32_t byte = 0; byte < 256; ++byte)
        counts[byte] = 1 + 37 * byte % 11;
    return OrFail(RoomTextCode::FromFile(CountsFile(counts)));
}
