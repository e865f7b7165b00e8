#pragma once

#include <array>
#include <cstdint>
#include <ctime>
#include <string>
#include <vector>

struct RoomHead;

// What can be set for a new tournament or league, and what is set: plain data. The rules that tie
// the settings together are in tournament_rules.h. Main thread only.

// From the top of the window down. A menu's entries depend only on settings before it, and on
// Teams.
// clang-format off
enum class Setting {
    Type, Product, Size, MinPlayers, MaxPlayers,
    StartingTime, Month, Day, Hour, RoundCount, RoundPeriod, RoundLength, RoundPause,
    Structure, CutTo, RoundsBeforeCut, TypeAfterCut, ProductAfterCut,
    DeckTime, PickTime, Playoffs, LeagueWeeks, DaysBetweenPacks,
    KValue, ExtraTickets, PrizeMultiplier, MinRating, MaxRating, Qualifier,
    Queue, RequireProduct, RequireTickets, Teams,
    Description, Deck,
};
// clang-format on
constexpr size_t SettingCount = size_t(Setting::Deck) + 1;

template <class Value>
struct BySetting {
    Value& operator[](Setting setting) { return All[size_t(setting)]; }
    const Value& operator[](Setting setting) const { return All[size_t(setting)]; }

    std::array<Value, SettingCount> All{};
};

// Values of menus that mean something to the client.
constexpr int NoChoice = -1; // the first entry, as soon as there is one
constexpr int CustomSize = 0, AsSoonAsPossible = 1, MaxPerDay = 2, Swiss = 0;
constexpr int NotApplicable = 0, SameType = 0;

struct TournamentSettings {
    TournamentSettings(); // the defaults

    // Of a menu without entries 0.
    int operator[](Setting setting) const
    {
        return Values[setting] == NoChoice ? 0 : Values[setting];
    }

    BySetting<int> Values;        // of menus and check boxes
    BySetting<std::string> Texts; // of fields
    int Year = 0;                 // of the start, from 1900 on
};

// Where, by whom and when the event is set up.
struct TournamentPlace {
    const RoomHead& Room;
    uint32_t AccountFlags = 0;
    int64_t ServerTime = 0;
    int TimeZoneDiff = 0; // session/server_clock.h

    bool IsManager() const;
    bool ListsEvents() const;
    bool MakesLeague() const;
    std::tm Now() const;         // as the player's clock has it
    int YearOf(int month) const; // the next time that it is this month, from 1900 on
};

struct SettingEntry {
    std::string Text;
    int Value;
};
using SettingEntries = std::vector<SettingEntry>;

struct SettingRow {
    enum Control { Menu, Field, CheckBox, DeckChooser };

    Setting ID;
    Control Kind = Menu;
    const char *Label = "", *Unit = ""; // before and behind the control

    SettingEntries Entries = {}; // in English, or else
    SettingEntries (*MakeEntries)(const TournamentSettings&, const TournamentPlace&) = nullptr;
    int Default = NoChoice;  // of a field: what travels when it is empty
    uint32_t Capability = 0; // that the room must have to show it

    bool SharesLine = false;   // with the one before
    int Left = 0, Width = 215; // in the window's column
    int MenuLines = 10;

    // In the request, for what travels as it is. A check box is this bit of its byte.
    size_t Offset = 0, Size = 0;
    uint8_t Bit = 0;
};
extern const std::array<SettingRow, SettingCount> SettingRows; // in the order of Setting

// As the player reads them.
SettingEntries
EntriesOf(Setting menu, const TournamentSettings& settings, const TournamentPlace& place);

struct PlayerRange {
    int Min, Max;
};
PlayerRange PlayersOf(const TournamentSettings& settings);

// The month is from 1 to 12, the year counts from 1900. Any other month has no days.
int MaxDayInMonth(int month, int year);
