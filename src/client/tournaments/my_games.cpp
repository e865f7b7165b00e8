#include "client/tournaments/my_games.h"

#include "base/files.h"
#include "base/log.h"
#include "client/duel/duels.h"
#include "client/main_window.h"
#include "client/tournaments/game_list_window.h"
#include "net/packet_types.h"
#include "session/login_session.h"
#include "session/user_files.h"

#include <algorithm>

namespace {

struct GamesOfSession {
    std::optional<std::vector<GameInfo>> GameInfoArray; // from the reading of the file on
    bool IsRequested = false;
    bool IsReceived = false; // the server's list has replaced that of the file
} list;

std::string GamesFile()
{
    return "mygames." + FileNameOfUser(Session.MyName) + ".dat";
}

std::vector<GameInfo>& Games()
{
    if (!list.GameInfoArray)
        list.GameInfoArray = ReadGamesFile(ReadFileIfWhole(GamesFile()).value_or(Bytes()));
    return *list.GameInfoArray;
}

GameListWindow& Window()
{
    return *MainWindow->GameList;
}

} // namespace

const std::vector<GameInfo>& MyGames()
{
    return Games();
}

void RequestMyGames()
{
    if (std::exchange(list.IsRequested, true))
        Session.HandleDatagramToLoginServer(Packet(PacketGameListRefresh));
    else
        Session.HandleDatagramToLoginServer(
            Packet(PacketGameListRequest).Raw(CalcLocalGamesMD5(Games())));
}

void HandleGameListPart(ByteView packet)
{
    if (!Session.IsLoggedIn)
        return;
    if (!std::exchange(list.IsReceived, true))
        Games().clear();
    ByteReader reader(packet);
    const uint16_t announced = reader.At(12).U16();
    for (int left = reader.At(16).Count(announced, GameInfo::RecordSize); left > 0; --left) {
        const std::optional<GameInfo> game = ReadGameRecord(reader);
        if (game && game->HasOpponents() && !FindDuel(game->ID))
            Games().push_back(*game);
    }
    Window().ShowGames(GameListWindow::NewestFirst);
}

void HandleGameListComplete(ByteView)
{
    if (Session.IsLoggedIn)
        Window().ShowGames(GameListWindow::NewestFirst);
}

void HandleGameListChange(ByteView packet)
{
    ByteReader reader(packet);
    const std::optional<GameInfo> game = ReadGameRecord(reader.At(12));
    if (!game || !Session.IsLoggedIn)
        return;
    const auto known = std::ranges::find(Games(), game->ID, &GameInfo::ID);
    if (known == Games().end()) {
        Games().push_back(*game);
    } else {
        known->Completed = game->Completed;
        known->Results = game->Results;
    }
    Window().ShowGames(GameListWindow::AsSorted);
}

void HandleRatingsPacket(ByteView packet)
{
    if (Session.IsLoggedIn)
        Window().ShowRatings(ByteReader(packet).At(12).Text());
}

void WriteGamesList()
{
    if (list.GameInfoArray && !SaveFile(GamesFile(), WriteGamesFile(Games())))
        Log("Could not write %s", GamesFile().c_str());
}

void CloseGamesList()
{
    WriteGamesList();
    list = {};
}
