#include "cards/play_formats.h"
#include "client/games/deck_numbers.h"
#include "client/lobby/room_state.h"
#include "client/tournaments/tournament_request.h"
#include "client/tournaments/tournament_rules.h"
#include "preferences/preferences.h"
#include "session/game_types.h"

#include <gmock/gmock.h>

#include <map>
#include <set>

using enum Setting;
using testing::ElementsAre;

namespace {

constexpr uint32_t manager = 0x20, sets_prices = 0x10000;
constexpr int constructed = 4, sealed = 1, booster = 3, rochester = 0x23;
constexpr int from_65_players = 8; // a size

using Choices = std::vector<std::pair<Setting, int>>;
using SettingSet = std::set<Setting>;
using Texts = std::vector<std::string>;

SettingSet operator+(SettingSet some, const SettingSet& more)
{
    some.insert(more.begin(), more.end());
    return some;
}

struct TournamentSettingsTest : testing::Test {
    TournamentSettingsTest()
    {
        legalformats = {
            {"Open", constructed, 1}, {"Town", constructed, 2}, {"Not here", sealed, 7},
            {"Boxes", sealed, 3},     {"Packs", booster, 4},    {"Cards up", rochester, 5},
        };
        setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
        tzset();
    }

    void Choose(const Choices& choices)
    {
        Shown = ValidateSettings(Settings, Place);
        for (const auto& [setting, value] : choices) {
            Settings.Values[setting] = value;
            Shown = ValidateSettings(Settings, Place);
        }
    }

    Texts TextsOf(Setting menu) const
    {
        Texts texts;
        for (const SettingEntry& entry : EntriesOf(menu, Settings, Place))
            texts.push_back(entry.Text);
        return texts;
    }

    Bytes Request() const { return CreateTournamentPacket(Settings, Place, {}).Written(); }

    RoomHead Room = {
        .Capabilities = 0x1FF,
        .MinPlayers = 2,
        .MaxPlayers = 256,
        .GameTypes = {0x44, 0x84, 0xC1, 0x103, 0x163},
    };
    TournamentPlace Place = {Room};
    TournamentSettings Settings;
    ShownSettings Shown;
};

TEST_F(TournamentSettingsTest, TheRulesSayWhatIsShownAndSent)
{
    const SettingSet basic = {Type, Product, Description};
    const SettingSet rounds = basic + SettingSet{RoundCount, RoundPeriod, RoundLength, RoundPause};
    const SettingSet usual = rounds + SettingSet{Structure};
    const SettingSet managed = {Size, StartingTime, KValue, MinRating, MaxRating, Qualifier};
    const SettingSet large = usual + managed + SettingSet{Playoffs};
    const SettingSet league = {Product,   Size,      StartingTime, RoundLength,     LeagueWeeks,
                               MinRating, MaxRating, Description,  DaysBetweenPacks};

    // What the defaults send: the bytes from 12 to 63.
    // clang-format off
    const Bytes plain = {
        0x44, 0, 0, 0,  0x40, 1, 0, 0,  8, 0, 0, 0,  8, 0, 0, 0,  0, 0, 0, 0,
        0x44, 0, 0, 0,  0x44, 0, 0, 0,  0, 0, 0, 0,
        0, 127, 0, 60, 0, 0, 30, 0x0C, 4, 232, 16, 0, 1, 0,  0, 0,  0xFF, 0xFF,  0, 0};
    using Changes = std::map<size_t, uint8_t>;
    const auto all_of_type = [](uint32_t code, Changes more = {}) {
        for (const size_t offset : {12, 32, 36})
            more.insert({{offset, uint8_t(code)}, {offset + 1, uint8_t(code >> 8)}});
        return more;
    };
    const struct {
        const char* Name;
        uint32_t Account, RoomFlags, Mask;
        Choices Chosen;
        SettingSet Shown;
        Changes Sent;
        bool NeedsDeck = false;
    } cases[] = {
        {"a player has no sizes", 0, 1, 0x1FF, {{Size, 1}},
         usual + SettingSet{MinPlayers, MaxPlayers, Deck}, {}, true},
        {"Max follows Min, and 24 have playoffs", 0, 1, 0x1FF, {{MinPlayers, 24}, {Playoffs, booster}},
         usual + SettingSet{MinPlayers, MaxPlayers, Playoffs, Deck},
         {{20, 24}, {24, 24}, {32, 0x03}, {33, 1}}, true},
        {"a player's draft", 0, 3, 0x1FF, {{Type, booster}, {PickTime, 448}, {DeckTime, 5}},
         usual + SettingSet{DeckTime, PickTime}, all_of_type(0x103, {{16, 0xC0}, {50, 5}})},
        {"a player in a league room", 0, 0x201, 0x1FF, {{Product, 2}, {RoundLength, 90}},
         usual + SettingSet{MinPlayers, MaxPlayers, Deck}, all_of_type(0x84, {{47, 50}}), true},
        {"a manager brings no deck", manager, 1, 0x1FF,
         {{KValue, 48}, {RoundPeriod, 4}, {RoundCount, 3}, {RoundPause, 15}},
         large, {{20, 17}, {24, 32}, {44, 1}, {45, 3}, {46, 15}, {54, 48}}},
        {"but in an events room", manager, 3, 0x1FF, {},
         usual + SettingSet{Queue, Deck}, {{20, 17}, {24, 32}}, true},
        {"unless players queue", manager | sets_prices, 3, 0x1FF, {{Queue, 1}, {RequireProduct, 0}},
         usual + SettingSet{Queue, RequireProduct, Deck}, {{20, 17}, {24, 32}, {51, 0x09}}},
        {"half a cut", manager | sets_prices, 1, 0x1FF, {{Size, from_65_players}, {CutTo, 32}},
         large + SettingSet{CutTo, RoundsBeforeCut, RequireProduct}, {{20, 65}, {24, 128}, {28, 32}}},
        {"a cut to the same", manager, 1, 0x1FF,
         {{Size, from_65_players}, {CutTo, 32}, {RoundsBeforeCut, 4}},
         large + SettingSet{CutTo, RoundsBeforeCut, TypeAfterCut},
         {{20, 65}, {24, 128}, {28, 32}, {48, 4}}},
        {"a cut to sealed", manager, 1, 0x1FF,
         {{Size, from_65_players}, {CutTo, 40}, {RoundsBeforeCut, 5}, {TypeAfterCut, sealed}},
         large + SettingSet{CutTo, RoundsBeforeCut, TypeAfterCut, ProductAfterCut},
         {{20, 65}, {24, 128}, {28, 40}, {36, 0xC1}, {48, 5}}},
        {"a hidden cut still travels", manager, 1, 0x1FF,
         {{Size, from_65_players}, {CutTo, 32}, {Structure, 1}},
         large, {{20, 65}, {24, 128}, {28, 32}, {49, 1}}},
        {"64 have no cut", manager, 1, 0x1FF, {{Size, 0}, {MinPlayers, 64}},
         large + SettingSet{MinPlayers, MaxPlayers}, {{20, 64}, {24, 64}}},
        {"teams always have playoffs, but no boosters", manager, 1, 0x1FF,
         {{Type, sealed}, {Size, 1}, {Playoffs, booster}, {Teams, 1}},
         large + SettingSet{DeckTime, Teams}, all_of_type(0xC1, {{20, 9}, {24, 16}, {51, 0x1C}})},
        {"limited playoffs keep the product", manager, 1, 0x1FF,
         {{Type, sealed}, {Playoffs, rochester}},
         large + SettingSet{DeckTime, Teams}, all_of_type(0xC1, {{20, 17}, {24, 32}, {32, 0xE3}})},
        {"a booster draft has no teams", manager, 1, 0x1FF,
         {{Type, rochester}, {Size, 1}, {Teams, 1}, {Type, booster}},
         usual + managed + SettingSet{DeckTime, PickTime}, all_of_type(0x103, {{20, 9}, {24, 16}})},
        {"teams in an events room", manager, 3, 0x1FF, {{Type, rochester}, {Teams, 1}},
         usual + SettingSet{DeckTime, PickTime, Queue, Teams},
         all_of_type(0x163, {{20, 17}, {24, 32}, {51, 0x1C}})},
        {"a league is sealed, also in its product", manager, 0x201, 0x1FF,
         {{RoundLength, 90}, {LeagueWeeks, 24}, {DaysBetweenPacks, 175}},
         league, all_of_type(0xC1, {{20, 17}, {24, 32}, {47, 90}, {52, 24}, {53, 175}})},
        {"a room that offers nothing", 0, 1, 0, {{Type, booster}},
         basic + SettingSet{MinPlayers, MaxPlayers}, all_of_type(0x103)},
    };
    // clang-format on
    for (const auto& [name, account, flags, mask, chosen, shown, sent, needs_deck] : cases) {
        SCOPED_TRACE(name);
        Place.AccountFlags = account;
        Room.Flags = flags;
        Room.Capabilities = mask;
        Settings = {};
        Choose(chosen);
        for (const SettingRow& row : SettingRows)
            EXPECT_EQ(Shown[row.ID], shown.contains(row.ID))
                << int(row.ID) << row.Label << row.Unit;
        Bytes expected = plain;
        for (const auto& [offset, byte] : sent)
            expected[offset - 12] = byte;
        const Bytes request = Request();
        EXPECT_EQ(Bytes(request.begin() + 12, request.begin() + 64), expected);
        EXPECT_EQ(NeedsCreatorsDeck(Settings, Place), needs_deck);
    }
}

TEST_F(TournamentSettingsTest, EachCapabilityHasItsSettings)
{
    const SettingSet by_bit[] = {
        {RoundLength},
        {RoundPause},
        {DeckTime},
        {PickTime},
        {StartingTime, Month, Day, Hour},
        {RoundCount, RoundPeriod},
        {Structure},
        {Playoffs},
        {CutTo, RoundsBeforeCut, TypeAfterCut, ProductAfterCut},
    };
    Place.AccountFlags = manager;
    Choose({{Type, booster}, {Size, from_65_players}, {StartingTime, 0}});
    Choose({{CutTo, 32}, {RoundsBeforeCut, 4}, {TypeAfterCut, sealed}});
    for (size_t bit = 0; bit < std::size(by_bit); ++bit) {
        Room.Capabilities = 0x1FF & ~(1 << bit);
        const ShownSettings left = ValidateSettings(Settings, Place);
        SettingSet gone;
        for (const SettingRow& row : SettingRows)
            if (Shown[row.ID] != left[row.ID])
                gone.insert(row.ID);
        EXPECT_EQ(gone, by_bit[bit]) << bit;
    }
}

TEST_F(TournamentSettingsTest, MenusOfferWhatRoomAndAccountAllow)
{
    Room.MaxPlayers = 64;
    Room.GameTypes = {0xC1};
    Choose({});
    EXPECT_THAT(TextsOf(Type), ElementsAre("Sealed"));
    EXPECT_THAT(TextsOf(Product), ElementsAre("Boxes"));
    EXPECT_THAT(TextsOf(MinPlayers), ElementsAre("2", "3", "4", "6", "8", "12", "16", "24", "32"));
    EXPECT_EQ(TextsOf(Size).size(), 3u);

    Place.AccountFlags = manager;
    Room.MinPlayers = 24;
    EXPECT_THAT(TextsOf(MaxPlayers), ElementsAre("32", "48", "64"));
    EXPECT_EQ(TextsOf(Size).at(1), "Min 33, Max 64, 6 rounds");
}

TEST_F(TournamentSettingsTest, TheDateMenusLeadToTheRightStart)
{
    constexpr int64_t hour = 3600, day = 24 * hour;
    constexpr int64_t new_year = 1'830'294'000; // of 2028, a leap year, on the player's clock
    constexpr int64_t evening = new_year - 3 * hour + 600;
    // clang-format off
    const struct {
        const char* Name;
        int64_t Now;
        int ZoneDiff;
        Choices Chosen;
        const char *FirstDay, *LastDay, *FirstHour;
        int64_t Start;
    } cases[] = {
        {"the next hour", evening, 0, {}, "31", "31", "10 pm", new_year - 2 * hour},
        {"at 23 o'clock", new_year - 600, 0, {}, "31", "31", "", new_year},
        {"in the next year", evening, 0, {{Month, 1}, {Day, 2}, {Hour, 12}},
         "1", "31", "12 am", new_year + day + 12 * hour},
        {"on its leap day", evening, 0, {{Month, 2}, {Day, 29}, {Hour, 0}},
         "1", "29", "12 am", new_year + 59 * day},
        {"a day that the month lacks", evening, 0, {{Month, 2}},
         "1", "29", "12 am", new_year + 31 * day + 22 * hour},
        {"in summer time", evening, 0, {{Month, 3}, {Day, 31}, {Hour, 12}},
         "1", "31", "12 am", new_year + 90 * day + 11 * hour},
        {"the server's clock is ahead", evening + 5 * hour, 5, {},
         "31", "31", "10 pm", new_year + 3 * hour},
    };
    // clang-format on
    Place.AccountFlags = manager;
    for (const auto& [name, now, zone_diff, chosen, first_day, last_day, first_hour, start] :
         cases) {
        SCOPED_TRACE(name);
        Place.ServerTime = now;
        Place.TimeZoneDiff = zone_diff;
        Settings = {};
        Choose({{StartingTime, 0}});
        Choose(chosen);
        EXPECT_THAT(TextsOf(Month), ElementsAre("Dec.", "Jan.", "Feb.", "March"));
        EXPECT_EQ(TextsOf(Day).at(0), first_day);
        EXPECT_EQ(TextsOf(Day).back(), last_day);
        EXPECT_EQ(TextsOf(Hour).empty() ? "" : TextsOf(Hour).front(), first_hour);
        EXPECT_EQ(ByteReader(Request()).At(40).U32(), start);
    }
}

TEST_F(TournamentSettingsTest, FieldsPreferencesAndDeckEndTheRequest)
{
    Choose({});
    Settings.Texts[MinRating] = " 1600 or so";
    Settings.Texts[MaxRating] = "any";
    Settings.Texts[Qualifier] = "70000";
    Settings.Texts[Description] = std::string(48, 'd');
    GlobalPrefs.BackgroundName = "a_very_long_name.png";
    GlobalPrefs.MyTurnStops = 0x11;
    GlobalPrefs.OthersTurnStops = 0x22;
    GlobalPrefs.AutoYields = 0x33;
    DeckNumbers deck;
    deck.Main = {0x0102, 0};
    deck.Sideboard = {4};

    // clang-format off
    Bytes expected = {0x40, 6,  0, 0,  0, 0,  0x70, 0x11, 1, 0};
    expected.insert(expected.end(), 48, 'd');
    expected.insert(expected.end(), {
        0, 0, 0, 0,  2, 0, 0, 0,  1, 0, 0, 0,
        'a', '_', 'v', 'e', 'r', 'y', '_', 'l', 'o', 'n', 'g', '_', 0, 0, 0, 0,
        0x11, 0, 0, 0,  0x22, 0, 0, 0,  0x33, 0, 0, 0,  2, 1, 0, 0,  0, 0, 0, 0,  4, 0, 0, 0});
    // clang-format on
    const Bytes request = CreateTournamentPacket(Settings, Place, deck).Written();
    EXPECT_EQ(Bytes(request.begin() + 58, request.end()), expected);
    EXPECT_EQ(Request().size(), 156u);
}

} // namespace
