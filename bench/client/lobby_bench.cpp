#include "bench/client/bench_player.h"
#include "client/lobby/room_display.h"
#include "client/lobby/room_text_code.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "practice/server/room_pictures.h"
#include "practice/server/room_writer.h"

#include <benchmark/benchmark.h>

namespace {

constexpr uint16_t crowded_room = 200;

// 500 people with their names, and 2,000 rows of six cells.
RoomState CrowdedRoom()
{
    RoomState state = {
        {.Title = "Crowded", .Number = crowded_room, .Background = practice::BoardFloor}};
    for (uint32_t i = 0; i < 500; ++i) {
        const std::string name = SPrintF("Player %d", i);
        state.Pictures.push_back({
            .Item = {.X = int16_t(i % 25 * 90), .Y = int16_t(i / 25 * 110), .ID = 1000 + i},
            .Base = (1 + i % practice::AvatarCount) * 10 + i / 8 % 4,
            .Kind = PictureOfPerson,
            .Frames = {{0, 640}, {1, 8}, {2, 8}},
            .HelpText = name,
        });
        state.Texts.push_back({{.Flags = TextCentred | TextAbove, .ID = 1000 + i}, name});
    }
    SpreadSheetHeaderItem& table = state.Tables.emplace_back();
    table.Titles = "Name&Type&Status&Seats&Time&Players";
    for (uint32_t i = 0; i < 2000; ++i)
        table.Rows.push_back(
            {{.Action = ActionJoin, .First = 4, .ID = 8 * (i + 1)},
             SPrintF(
                 "Game %d&Constructed&Waiting&1 of 2&@(t%d)&Player %d", i * 769 % 2000,
                 1'700'000'000 + 60 * i, i)});
    return state;
}

// From the packets to windows that are ready to be drawn, with the table sorted by a column.
void RebuildRoom(benchmark::State& state)
{
    SignInAnew();
    const Bytes contents = practice::WriteRoomState(CrowdedRoom(), TheRoomTextCode());
    const std::vector<ByteWriter> updates[] = {
        practice::RoomPackets(contents, {crowded_room, 1}),
        practice::RoomPackets(contents, {crowded_room, 2}),
    };
    size_t turn = 0;
    const auto Rebuild = [&] {
        const KeepDestroyed keep;
        for (const ByteWriter& packet : updates[turn++ % 2])
            MainWindow->Room->SetDataFromPacket(packet.Written());
    };
    Rebuild();
    MainWindow->Room->Display->Tables.All().front()->SortBy(0, 1);
    for (auto _ : state)
        Rebuild();
}
BENCHMARK(RebuildRoom)->Unit(benchmark::kMillisecond);

} // namespace
