#include "client/tournaments/tournament_settings.h"

#include "base/localised_text.h"
#include "base/text_format.h"
#include "cards/play_formats.h"
#include "session/game_types.h"
#include "session/login_session.h"
#include "session/room_head.h"

#include <algorithm>
#include <ranges>

using enum Setting;

namespace {

using Settings = const TournamentSettings&;
using Place = const TournamentPlace&;

// A room's capabilities: the settings that it shows.
enum Offers : uint32_t {
    OffersRoundLength = 0x001,
    OffersRoundPause = 0x002,
    OffersDeckTime = 0x004,
    OffersPickTime = 0x008,
    OffersStartingTime = 0x010,
    OffersSchedule = 0x020,
    OffersStructure = 0x040,
    OffersPlayoffs = 0x080,
    OffersCut = 0x100,
};

constexpr int most_players_without_manager = 32;

constexpr struct {
    PlayerRange Players;
    const char* Name;
} NPlayersRange[] = {
    {{0, 0}, "Custom"},
    {{9, 16}, "Min 9, Max 16, 4 rounds"},
    {{17, 32}, "Min 17, Max 32, 5 rounds"},
    {{17, 128}, "Min 17, Max 128, 5 to 7 rounds"},
    {{17, 226}, "Min 17, Max 226, 5 to 8 rounds"},
    {{33, 64}, "Min 33, Max 64, 6 rounds"},
    {{33, 128}, "Min 33, Max 128, 6 to 7 rounds"},
    {{33, 226}, "Min 33, Max 226, 6 to 8 rounds"},
    {{65, 128}, "Min 65, Max 128, 7 rounds"},
    {{129, 226}, "Min 129, Max 226, 8 rounds"},
    {{227, 409}, "Min 227, Max 409, 9 rounds"},
    {{410, 1024}, "Min, 410, Max 1024, > 9 rounds"},
    {{1024, 4096}, "Min 1024, Max 4096, Tallmoot"},
};

constexpr const char* MonthNames[] = {
    "Jan.", "Feb.", "March", "April", "May",  "June",
    "July", "Aug.", "Sept.", "Oct.",  "Nov.", "Dec.",
};

SettingEntries Numbers(int first, int last, int step = 1, SettingEntries before = {})
{
    for (int number = first; number <= last; number += step)
        before.push_back({std::to_string(number), number});
    return before;
}

// So many of something, from two on. Each is worth a unit.
SettingEntries Amounts(SettingEntries before, const char* format, int most, int unit = 1)
{
    for (int amount = 2; amount <= most; ++amount)
        before.push_back({SPrintF(GetFormat(format), amount), amount * unit});
    return before;
}

SettingEntries ListTypes(Settings, Place place)
{
    const auto type_of = [](uint16_t code) { return code & 0x3F; };
    SettingEntries entries;
    for (const auto& [name, type] : GameTypes)
        if (std::ranges::count(place.Room.GameTypes, type, type_of))
            entries.push_back({GetString(name), type});
    return entries;
}

SettingEntries ListTypesAfterCut(Settings, Place)
{
    SettingEntries entries = {{GetString("Same"), SameType}};
    for (const auto& [name, type] : GameTypes | std::views::drop(1))
        entries.push_back({GetString(name), type});
    return entries;
}

SettingEntries FormatsOf(int type, const RoomHead& room)
{
    constexpr size_t most_formats = 25;
    const std::vector<const LegalityFormat*> formats = FormatsMatchingType(type);
    SettingEntries entries;
    for (const LegalityFormat* format : formats | std::views::take(most_formats))
        if (std::ranges::count(room.GameTypes, GameTypeCode(type, format->ENUMERATION)))
            entries.push_back({format->NAME, format->ENUMERATION});
    return entries;
}

SettingEntries Translated(SettingEntries entries)
{
    for (SettingEntry& entry : entries)
        entry.Text = GetString(entry.Text);
    return entries;
}

SettingEntries ListProducts(Settings settings, Place place)
{
    return Translated(FormatsOf(settings[Type], place.Room));
}

SettingEntries ListProductsAfterCut(Settings settings, Place place)
{
    return FormatsOf(settings[TypeAfterCut], place.Room);
}

SettingEntries ListSizes(Settings, Place place)
{
    SettingEntries entries;
    for (int size = 0; size < std::ssize(NPlayersRange); ++size) {
        const auto& [players, name] = NPlayersRange[size];
        if (!place.IsManager() && players.Max > most_players_without_manager)
            break;
        if (size == CustomSize || players.Min >= place.Room.MinPlayers)
            entries.push_back({GetString(name), size});
    }
    return entries;
}

// The powers of two, and what lies halfway between them.
SettingEntries ListPlayerCounts(Settings, Place place)
{
    const int least = place.Room.MinPlayers, room_for = place.Room.MaxPlayers;
    const int most =
        place.IsManager() ? room_for : std::min(room_for, most_players_without_manager);
    SettingEntries entries;
    for (int count = 2; count <= most; count *= 2) {
        if (const int between = count - count / 4; between > least && between < count)
            entries.push_back({std::to_string(between), between});
        if (count >= least)
            entries.push_back({std::to_string(count), count});
    }
    return entries;
}

SettingEntries ListMonths(Settings, Place place)
{
    constexpr int offered = 4;
    SettingEntries entries;
    for (int ahead = 0; ahead < offered; ++ahead) {
        const int month = (place.Now().tm_mon + ahead) % 12;
        entries.push_back({MonthNames[month], month + 1});
    }
    return entries;
}

SettingEntries ListDays(Settings settings, Place place)
{
    const std::tm now = place.Now();
    const int month = settings[Month];
    const int first = month == now.tm_mon + 1 ? now.tm_mday : 1;
    return Numbers(first, MaxDayInMonth(month, place.YearOf(month)));
}

SettingEntries ListHours(Settings settings, Place place)
{
    const std::tm now = place.Now();
    const bool is_today = settings[Month] == now.tm_mon + 1 && settings[Day] == now.tm_mday;
    SettingEntries entries;
    for (int hour = is_today ? now.tm_hour + 1 : 0; hour < 24; ++hour) {
        const std::string on_dial = std::to_string((hour + 11) % 12 + 1);
        entries.push_back({SPrintF(GetFormat(hour < 12 ? "%s am" : "%s pm"), on_dial), hour});
    }
    return entries;
}

constexpr int unlimited_rounds = 127;

SettingEntries ListRoundCounts(Settings, Place)
{
    SettingEntries entries = Numbers(1, 24);
    entries.push_back({"Unlimited", unlimited_rounds});
    return entries;
}

SettingEntries ListRoundLengths(Settings, Place place)
{
    SettingEntries entries = {{"50 min", 50}, {"60 min", 60}, {"70 min", 70}};
    if (place.MakesLeague())
        entries.push_back({"90 min", 90});
    return Translated(entries);
}

SettingEntries ListCuts(Settings, Place)
{
    return Numbers(32, 192, 8, {{GetString("N/A"), NotApplicable}});
}

SettingEntries ListRoundsBeforeCut(Settings, Place)
{
    return Numbers(4, 11, 1, {{GetString("N/A"), NotApplicable}});
}

SettingEntries ListPlayoffs(Settings settings, Place)
{
    SettingEntries entries = {{"Same", SameType}};
    if (!settings[Teams])
        entries.push_back({"Booster draft", GameTypeBoosterDraft});
    entries.push_back({"Rochester draft", GameTypeRochesterDraft});
    return Translated(entries);
}

SettingEntries ListLeagueWeeks(Settings, Place)
{
    SettingEntries entries = {{"1 week", 1}};
    for (const int weeks : {2, 3, 4, 6, 8, 10, 12, 14, 16, 18, 20, 22, 24})
        entries.push_back({SPrintF("%d weeks", weeks), weeks});
    return Translated(entries);
}

SettingEntries ListDaysBetweenPacks(Settings, Place place)
{
    constexpr int week = 7;
    const SettingEntry never = {"N/A", 1000};
    if (!place.MakesLeague())
        return {never};
    return Amounts({never, {SPrintF(GetFormat("[%d] week"), 1), week}}, "[%d] weeks", 25, week);
}

SettingEntries ListKValues(Settings, Place)
{
    return Numbers(16, 48, 8);
}

SettingEntries ListExtraTickets(Settings, Place)
{
    const SettingEntry one = {SPrintF(GetFormat("[%d] ticket"), 1), 1};
    return Amounts({{GetString("None"), 0}, one}, "[%d] tickets", 10);
}

SettingEntries ListPrizeMultipliers(Settings, Place)
{
    return Amounts(Translated({{"0 X", 0}, {"None", 1}}), "[%d] X", 10);
}

} // namespace

// clang-format off
const std::array<SettingRow, SettingCount> SettingRows = {{
    {.ID = Type, .Label = "@ZType", .MakeEntries = ListTypes, .Default = GameTypeConstructed},
    {.ID = Product, .Label = "@ZProduct used", .MakeEntries = ListProducts},
    {.ID = Size, .Label = "@ZTournament Size", .MakeEntries = ListSizes, .Default = 2},
    {.ID = MinPlayers, .Label = "@YMin", .MakeEntries = ListPlayerCounts, .Default = 8, .Width = 65},
    {.ID = MaxPlayers, .Label = "@YMax", .MakeEntries = ListPlayerCounts, .Default = 8,
     .SharesLine = true, .Left = 150, .Width = 65},

    {.ID = StartingTime, .Label = "Starting time",
     .Entries = {{"As soon as possible", AsSoonAsPossible}, {"Specify", 0}},
     .Capability = OffersStartingTime},
    {.ID = Month, .Label = "Month / Day / Hour", .MakeEntries = ListMonths,
     .Capability = OffersStartingTime, .Width = 73},
    {.ID = Day, .MakeEntries = ListDays,
     .Capability = OffersStartingTime, .SharesLine = true, .Left = 88, .Width = 45},
    {.ID = Hour, .MakeEntries = ListHours,
     .Capability = OffersStartingTime, .SharesLine = true, .Left = 148, .Width = 67},

    {.ID = RoundCount, .Label = "Round schedule", .MakeEntries = ListRoundCounts,
     .Default = unlimited_rounds, .Capability = OffersSchedule, .Offset = 45, .Size = 1},
    {.ID = RoundPeriod, .Entries = {{"Max per day", MaxPerDay}, {"Max per week", 4}},
     .Capability = OffersSchedule, .SharesLine = true, .Width = 115},
    {.ID = RoundLength, .Label = "Round length", .MakeEntries = ListRoundLengths,
     .Default = 60, .Capability = OffersRoundLength, .Offset = 47, .Size = 1},
    {.ID = RoundPause, .Label = "Start each round",
     .Entries = {{"As soon as possible", 0}, {"After 5 min", 5}, {"After 10 min", 10},
                 {"After 15 min", 15}, {"After 30 min", 30}, {"After 1 hour", 60}},
     .Capability = OffersRoundPause, .Offset = 46, .Size = 1},
    {.ID = Structure, .Label = "Structure",
     .Entries = {{"Swiss", Swiss}, {"Single elimination", 1}},
     .Capability = OffersStructure, .Offset = 49, .Size = 1},

    {.ID = CutTo, .Label = "Cut to", .Unit = "Players", .MakeEntries = ListCuts,
     .Capability = OffersCut, .Width = 55, .Offset = 28, .Size = 4},
    {.ID = RoundsBeforeCut, .Label = "After", .Unit = "Rounds", .MakeEntries = ListRoundsBeforeCut,
     .Capability = OffersCut, .Width = 55, .Offset = 48, .Size = 1},
    {.ID = TypeAfterCut, .Label = "Type after cut", .MakeEntries = ListTypesAfterCut,
     .Capability = OffersCut},
    {.ID = ProductAfterCut, .Label = "Product used after cut", .MakeEntries = ListProductsAfterCut,
     .Capability = OffersCut},

    {.ID = DeckTime, .Label = "Deck construction time limit",
     .Entries = {{"1 min", 1}, {"5 min", 5}, {"10 min", 10}, {"15 min", 15},
                 {"20 min", 20}, {"30 min", 30}, {"45 min", 45}, {"60 min", 60}},
     .Default = 30, .Capability = OffersDeckTime, .Offset = 50, .Size = 1},
    {.ID = PickTime, .Label = "Draft pick time limit",
     .Entries = {{"No time limit", 0}, {"Slow", 448}, {"Normal", 320}, {"Fast", 52}},
     .Default = 320, .Capability = OffersPickTime, .Offset = 16, .Size = 4},
    {.ID = Playoffs, .Label = "Playoffs", .MakeEntries = ListPlayoffs, .Capability = OffersPlayoffs},

    {.ID = LeagueWeeks, .Label = "League duration", .MakeEntries = ListLeagueWeeks,
     .Default = 4, .MenuLines = 6, .Offset = 52, .Size = 1},
    {.ID = DaysBetweenPacks, .Label = "Days between packs", .MakeEntries = ListDaysBetweenPacks,
     .Width = 80, .MenuLines = 6, .Offset = 53, .Size = 1},

    {.ID = KValue, .Label = "K-Value", .MakeEntries = ListKValues,
     .Width = 80, .Offset = 54, .Size = 1},
    {.ID = ExtraTickets, .Label = "Extra Tickets", .MakeEntries = ListExtraTickets,
     .Width = 80, .Offset = 55, .Size = 1},
    {.ID = PrizeMultiplier, .Label = "Prize Multiplier", .MakeEntries = ListPrizeMultipliers,
     .Default = 1, .Width = 80, .Offset = 56, .Size = 1},

    {.ID = MinRating, .Kind = SettingRow::Field, .Label = "Min rating",
     .Default = 0, .Width = 70, .Offset = 58, .Size = 2},
    {.ID = MaxRating, .Kind = SettingRow::Field, .Label = "Max rating",
     .Default = 0xFFFF, .SharesLine = true, .Left = 150, .Width = 70, .Offset = 60, .Size = 2},
    {.ID = Qualifier, .Kind = SettingRow::Field, .Label = "Qualifier for tournament #",
     .Default = 0, .Width = 100, .Offset = 64, .Size = 4},

    {.ID = Queue, .Kind = SettingRow::CheckBox, .Unit = "Que players",
     .Default = false, .Bit = 0x01},
    {.ID = RequireProduct, .Kind = SettingRow::CheckBox, .Unit = "Require Product",
     .Default = true, .Bit = 0x04},
    {.ID = RequireTickets, .Kind = SettingRow::CheckBox, .Unit = "Require Tickets",
     .Default = true, .Bit = 0x08},
    {.ID = Teams, .Kind = SettingRow::CheckBox, .Unit = "Teams",
     .Default = false, .Bit = 0x10},

    {.ID = Description, .Kind = SettingRow::Field, .Label = "Description"},
    {.ID = Deck, .Kind = SettingRow::DeckChooser},
}};
// clang-format on

TournamentSettings::TournamentSettings()
{
    for (const SettingRow& row : SettingRows)
        Values[row.ID] = row.Default;
}

bool TournamentPlace::IsManager() const
{
    return AccountFlags & AccountManagesEvents;
}

bool TournamentPlace::ListsEvents() const
{
    return Room.Flags & RoomListsEvents;
}

bool TournamentPlace::MakesLeague() const
{
    return IsManager() && Room.Flags & RoomOfLeagues;
}

std::tm TournamentPlace::Now() const
{
    const std::time_t time = ServerTime - int64_t(TimeZoneDiff) * 3600;
    return *std::localtime(&time);
}

int TournamentPlace::YearOf(int month) const
{
    const std::tm now = Now();
    return now.tm_year + (month < now.tm_mon + 1);
}

SettingEntries EntriesOf(Setting menu, Settings settings, Place place)
{
    const SettingRow& row = SettingRows[size_t(menu)];
    return row.MakeEntries ? row.MakeEntries(settings, place) : Translated(row.Entries);
}

PlayerRange PlayersOf(Settings settings)
{
    if (settings[Size] == CustomSize)
        return {settings[MinPlayers], settings[MaxPlayers]};
    return NPlayersRange[settings[Size]].Players;
}

int MaxDayInMonth(int month, int year)
{
    constexpr int days_in[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
    if (month < 1 || month > 12)
        return 0;
    return days_in[month - 1] + (month == 2 && year % 4 == 0);
}
