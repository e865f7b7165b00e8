#include "practice/server/room_plans.h"

#include "cards/play_formats.h"
#include "client/games/avatar_room.h"
#include "gfx/text_markup.h"
#include "gui/columnar_text_box.h"
#include "practice/server/residents.h"
#include "practice/server/room_furniture.h"
#include "session/game_types.h"

#include <algorithm>

namespace practice {

namespace {

struct Room;

struct Contents {
    const practice::Room& Room;
    std::span<const RoomPerson> People;
    std::span<const RoomGame> Games;
};

void FurnishHall(RoomState& state, const Contents& contents);
void FurnishWithGames(RoomState& state, const Contents& contents);
void FurnishWithClans(RoomState& state, const Contents& contents);
void FurnishWithWays(RoomState& state, const Contents& contents);

struct Button {
    RoomAction Action;
    const char* Label;
};

struct Room {
    uint16_t Number;
    const char *Name, *About, *HelpPage;
    RoomAdvice Advice;
    uint32_t Flags = RoomOpenChat;
    int Background = FloorNumber;
    RoomPicture Signpost = HallSignpost; // that leads here
    void (*Furnish)(RoomState& state, const Contents& contents) = FurnishWithWays;
    std::vector<Button> Buttons = {}; // a free table does what the first one does
    uint32_t Capabilities = 0;
    uint16_t MaxPlayers = 2;
    std::vector<int> GameTypes = {}; // all formats of these type ids are played
};

// The hall has a signpost to each of the others.
const Room rooms[] = {
    {
        .Number = HallRoom,
        .Name = "The Hall",
        .About = "Where everybody meets",
        .HelpPage = "webhelp/main.htm",
        .Advice = {&Residents[0], "Back in the hall! The signposts lead to the other rooms."},
        .Flags = RoomOpenChat | RoomStretched,
        .Background = HallBackground,
        .Furnish = FurnishHall,
    },
    {
        .Number = GamesRoom,
        .Name = "Games",
        .About = "Open a game, join one or watch",
        .HelpPage = "webhelp/games_room.htm",
        .Advice =
            {&Residents[1],
             "Take the chair at my table and we play. @RNew Game@K opens a table of your own."},
        .Flags = RoomOpenChat | RoomStretched,
        .Background = Tavern,
        .Signpost = GamesSignpost,
        .Furnish = FurnishWithGames,
        .Buttons = {{ActionNewGame, "New Game"}},
        .MaxPlayers = 4,
        .GameTypes = {GameTypeConstructed, GameTypeSealed},
    },
    {
        .Number = EventsRoom,
        .Name = "Drafts",
        .About = "Open packs together and play with what you pick",
        .HelpPage = "webhelp/events_room.htm",
        .Advice =
            {&Residents[6],
             "Take a free chair and we draft. @RNew Event@K sets up another, and we come."},
        .Flags = RoomOpenChat | RoomListsEvents | RoomStretched,
        .Background = BlueGallery,
        .Signpost = EventsSignpost,
        .Furnish = FurnishWithGames,
        .Buttons = {{ActionNewTournament, "New Event"}},
        .Capabilities = 0x1FF,
        .MaxPlayers = 8,
        .GameTypes =
            {GameTypeConstructed, GameTypeSealed, GameTypeBoosterDraft, GameTypeRochesterDraft},
    },
    {
        .Number = ClansRoom,
        .Name = "Clans",
        .About = "See who sticks together, or found a clan",
        .HelpPage = "webhelp/clans_room.htm",
        .Advice =
            {&Residents[3],
             "@RNew Clan@K founds one. To join one, say \"clan\" to any of us in private."},
        .Flags = RoomOpenChat | RoomSmallChat,
        .Background = BoardFloor,
        .Signpost = ClansSignpost,
        .Furnish = FurnishWithClans,
        .Buttons = {{ActionNewClan, "New Clan"}, {ActionClanMessage, "Message"}},
    },
    {
        .Number = LeaguesRoom,
        .Name = "Leagues",
        .About = "One pool of cards, for many weeks",
        .HelpPage = "webhelp/events_room.htm",
        .Advice =
            {&Residents[2],
             "Click the league that is on to watch a game. @RNew League@K sets up another."},
        .Flags = RoomOpenChat | RoomOfLeagues | RoomStretched,
        .Background = Library,
        .Signpost = LeaguesSignpost,
        .Furnish = FurnishWithGames,
        .Buttons = {{ActionNewTournament, "New League"}},
        .Capabilities = 0x1FF,
        .MaxPlayers = 256,
        .GameTypes = {GameTypeSealed},
    },
    {
        .Number = TournamentsRoom,
        .Name = "Tourneys",
        .About = "Large tournaments, at a set hour",
        .HelpPage = "webhelp/events_room.htm",
        .Advice =
            {&Residents[4],
             "Click the tournament to watch a game. @RNew Event@K sets up another, and we come."},
        .Flags = RoomOpenChat | RoomStretched,
        .Background = RedGallery,
        .Signpost = TournamentsSignpost,
        .Furnish = FurnishWithGames,
        .Buttons = {{ActionNewTournament, "New Event"}},
        .Capabilities = 0x1FF,
        .MaxPlayers = 256,
        .GameTypes =
            {GameTypeConstructed, GameTypeSealed, GameTypeBoosterDraft, GameTypeRochesterDraft},
    },
};

const Room any_other_room = {
    .Number = 0,
    .Name = "A Back Room",
    .About = "",
    .HelpPage = "webhelp/main.htm",
    .Advice = {&Residents[5], "Nothing happens here. The list shows the way out."},
};

const Room& FindRoom(uint16_t number)
{
    const Room* const found = std::ranges::find(rooms, number, &Room::Number);
    return found == std::end(rooms) ? any_other_room : *found;
}

Signpost SignpostTo(const Room& room)
{
    return {room.Signpost, room.Number, room.Name, room.About};
}

// All of the hall, with the clear margins of its pictures, lies within 330 pixels to each side and
// 165 above and below the middle: the smallest window then needs no scroll bars.
void FurnishHall(RoomState& state, const Contents& contents)
{
    constexpr int column = 292, first_row = -55, between_rows = 98;
    constexpr size_t rows = 3;
    constexpr std::pair<Spot, RoomPicture> tables[] = {
        {{-231, -107}, RedRug}, {{37, -107}, BlueRug}};
    constexpr size_t seats = 4;

    for (const auto& [origin, rug] : tables)
        AddThing(state, rug, {origin.X + RugX, origin.Y + RugY});
    AddThing(state, Candelabra, {0, -25});
    std::vector<Signpost> signposts = {
        {TutorialSignpost, TutorialID, "Tutorial", "Learn how a duel is played", ActionWatch}};
    for (size_t i = 1; i < std::size(rooms); ++i)
        signposts.push_back(SignpostTo(rooms[i]));
    for (size_t i = 0; i < signposts.size(); ++i)
        AddSignpost(
            state, signposts[i],
            {i < rows ? -column : column, first_row + between_rows * int(i % rows)});
    std::span<const RoomPerson> people = contents.People;
    uint32_t id = 0;
    for (const auto& [origin, rug] : tables) {
        AddTable(state, {.Item = {.ID = id += 8}, .Seats = seats, .People = people}, origin);
        people = people.subspan(std::min(people.size(), seats));
    }
    AddThing(state, Fern, {190, 156});
    AddThing(state, SleepingCat, {-25, 135}).HelpText =
        "The cat has no rating, and no need of one.";
}

std::string NamesOf(const RoomGame& game)
{
    std::string names;
    for (const RoomPerson& player : game.Players)
        if (player.ID)
            names += (names.empty() ? "" : ", ") + MarkupOf(player.Name);
    return names;
}

SpreadSheetEntryItem RowOf(const RoomGame& game)
{
    const auto players = std::ranges::count_if(game.Players, &RoomPerson::ID);
    const std::string seats = game.Seats ? SPrintF("%d of %d", players, game.Seats) : "";
    const std::string time = game.Time ? SPrintF("@(t%d)", int64_t(game.Time)) : "";
    return {
        {.Action = game.Action, .First = game.Type, .ID = game.ID},
        SPrintF(
            "%s&%s&%s&%s&%s&%s", CellText(MarkupOf(game.Title)), WhichGameType(int(game.Type)),
            game.Status, seats, time, CellText(NamesOf(game))),
    };
}

// Of a table's place, with the way around it.
int WidthOf(const Table& table)
{
    return 125 + 58 * std::max(table.Seats / 2, 1);
}

int HeightOf(const Table& table)
{
    return 170 + 34 * std::max(table.Seats / 2, 1);
}

Table TableOf(const RoomGame& game)
{
    // A tournament's id is negative in all its 64 bits. To watch, a picture names the game first.
    const RoomItem item = {
        .Action = game.Action,
        .First = game.Action == ActionJoin ? game.Type : game.ID,
        .ID = uint64_t(int64_t(int32_t(game.ID))),
    };
    const std::string help = SPrintF(
        "%s\n%s\nClick to %s", MarkupOf(game.Title), WhichGameType(int(game.Type)),
        game.Action == ActionJoin ? "join" : "watch");
    return {item, help, TableKindOf(game.Type), game.Seats, game.Players, MarkupOf(game.Title)};
}

// In one row across the middle of the room, between a few things: a second row would scroll the
// first up the wall. Three tables for two fit the smallest window.
void AddTables(RoomState& state, std::span<const Table> tables)
{
    constexpr Spot origin_in_place = {70, -235}; // from the lower left corner of a table's place

    const int bottom = HeightOf(std::ranges::max(tables, {}, HeightOf)) / 2;
    int half_width = 0;
    for (const Table& table : tables)
        half_width += WidthOf(table) / 2;
    int left = -half_width;
    for (const Table& table : tables) {
        AddTable(state, table, {left + origin_in_place.X, bottom + origin_in_place.Y});
        left += WidthOf(table);
    }
    AddSignpost(state, SignpostTo(rooms[0]), {-half_width - 15, 50});
    AddThing(state, Candelabra, {-half_width - 15, -45});
    AddThing(state, Barrels, {-half_width, 147});
    AddThing(state, Fern, {half_width + 20, -40});
}

void FurnishWithGames(RoomState& state, const Contents& contents)
{
    SpreadSheetHeaderItem& list = state.Tables.emplace_back();
    list.Titles = "Name    &Type    &Status    &Seats    &Time    &Players";
    std::vector<Table> tables;
    const auto add_free_table = [&] {
        const Button& button = contents.Room.Buttons.front();
        constexpr uint32_t first_id = 8; // no game has this id or the next few
        const RoomItem item = {.Action = button.Action, .ID = first_id + tables.size()};
        tables.push_back({.Item = item, .Help = button.Label, .Caption = "Free table"});
    };
    add_free_table();
    for (const RoomGame& game : contents.Games) {
        list.Rows.push_back(RowOf(game));
        if (game.Seats > 0)
            tables.push_back(TableOf(game));
    }
    constexpr size_t fewest_tables = 3;
    while (tables.size() < fewest_tables)
        add_free_table();
    AddTables(state, tables);
}

void FurnishWithClans(RoomState& state, const Contents& contents)
{
    constexpr struct {
        const char* Name;
        const Resident& Captain;
        int Members;
        const char* Motto;
    } clans[] = {
        {"The Lamplighters", Residents[0], 14, "Last to leave, first to blame the wick"},
        {"Low Tide Society", Residents[2], 9, "We are there when nothing else is"},
        {"Order of the Late Fee", Residents[3], 23, "Better never than early"},
        {"Hedge Fund", Residents[6], 6, "Steady growth"},
    };
    SpreadSheetHeaderItem& list = state.Tables.emplace_back();
    list.Titles = "Clan    &Captain    &Members    &Motto";
    for (const auto& [name, captain, members, motto] : clans)
        list.Rows.push_back(
            {{.ID = 2000 + list.Rows.size()},
             SPrintF("%s&%s&%d&%s", name, captain.Name, members, motto)});
    for (const RoomGame& clan : contents.Games)
        list.Rows.push_back(
            {{.ID = 2000 + list.Rows.size()},
             SPrintF(
                 "%s&%s&%d&%s", CellText(clan.Title), CellText(MarkupOf(clan.Players.front().Name)),
                 clan.Players.size(), clan.Status)});
}

void FurnishWithWays(RoomState& state, const Contents&)
{
    SpreadSheetHeaderItem& list = state.Tables.emplace_back();
    list.Titles = "Room    &What happens there";
    for (const Room& room : rooms)
        list.Rows.push_back(
            {{.Action = ActionGoTo, .ID = room.Number}, SPrintF("%s&%s", room.Name, room.About)});
}

} // namespace

RoomAdvice AdviceIn(uint16_t room)
{
    return FindRoom(room).Advice;
}

RoomState
PlanRoom(uint16_t number, std::span<const RoomPerson> people, std::span<const RoomGame> games)
{
    const Room& room = FindRoom(number);
    RoomState state;
    state.Head = {
        .Title = room.Name,
        .HelpPage = room.HelpPage,
        .Number = number,
        .Background = uint32_t(room.Background),
        .Flags = room.Flags,
        .Capabilities = room.Capabilities,
        .MinPlayers = 2,
        .MaxPlayers = room.MaxPlayers,
    };
    for (const int type : room.GameTypes)
        for (const LegalityFormat* format : FormatsMatchingType(type))
            state.Head.GameTypes.push_back(uint16_t(GameTypeCode(type, format->ENUMERATION)));
    for (const auto& [action, label] : room.Buttons)
        state.Buttons.push_back({{.Action = action}, label});
    room.Furnish(state, {room, people, games});
    return state;
}

} // namespace practice
