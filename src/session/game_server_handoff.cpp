#include "session/game_server_handoff.h"

std::optional<GameServerHandoffPacket> ReadHandoff(ByteView packet)
{
    ByteReader reader(packet);
    GameServerHandoffPacket handoff;
    handoff.Address = reader.At(12).Array<4>();
    handoff.Key = reader.Array<16>();
    handoff.GameID = reader.U32();
    handoff.TournamentID = reader.U32();
    handoff.Port = reader.U32();
    for (auto& seat : handoff.Seats)
        seat.UserID = reader.U32();
    for (auto& seat : handoff.Seats)
        seat.Name = reader.Text(handoff.NameSize);
    for (auto& seat : handoff.Seats)
        seat.Background = reader.Text(handoff.BackgroundSize);
    handoff.MatchFormat = reader.At(516).U32();
    handoff.GameType = reader.U32();
    handoff.Flags = reader.U32();
    for (auto& seat : handoff.Seats)
        seat.Avatar = reader.U16();
    handoff.NSeats = reader.U8();
    handoff.Seating = reader.U8();
    handoff.ScriptNumber = reader.At(548).U32();
    handoff.RoomPicture = reader.U8();
    return reader.Ok() ? std::optional(handoff) : std::nullopt;
}
