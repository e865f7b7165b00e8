#include "client/games/table_status.h"

#include "base/text.h"

GameTableStatus ReadGameTableStatus(ByteView packet)
{
    constexpr size_t name_size = 30;
    constexpr uint8_t first_mark = 0x80, second_mark = 0x40;

    ByteReader reader(packet);
    GameTableStatus status;
    status.GameID = reader.At(12).U32();
    status.HostID = reader.U32();
    status.Type = reader.U32();
    const size_t count = reader.U16();
    status.PlayFormat = reader.U8();
    status.IsTournamentQueue = reader.U8() != 0;
    status.RoomStyle = reader.U8();
    while (status.Players.size() < count) {
        const std::string name(FitText(reader.Text(), name_size).Text);
        const uint8_t seat = reader.U8(), avatar = reader.U8(), marks = reader.U8();
        if (!reader.Ok())
            break;
        status.Players.push_back(
            {name, seat, avatar, bool(marks & first_mark), bool(marks & second_mark)});
    }
    return status;
}
