#include "client/tournaments/tournament_rules.h"

#include "session/game_types.h"
#include "session/login_session.h"
#include "session/room_head.h"

#include <algorithm>

using enum Setting;

namespace {

constexpr int most_players_without_playoffs = 23, most_players_without_cut = 64;

// One pass through the rules. Their order matters: a later one wins.
class Rules {
public:
    Rules(TournamentSettings& settings, const TournamentPlace& place)
        : settings_(settings), place_(place)
    {
    }

    ShownSettings Apply()
    {
        Begin();
        FitMenus();
        OpenUpOutsideEventsRooms();
        FollowType();
        KeepSizesForManagers();
        FollowSize();
        HidePlayoffsOfSmallEvents();
        OfferCut();
        HideProductOfSameType();
        FollowStartingTime();
        FollowCapabilities();
        HideExtras();
        OfferExtras();
        OfferLeague();
        KeepPricesForThoseWhoSetThem();
        return shown_;
    }

private:
    using Some = std::initializer_list<Setting>;

    void Show(Some settings, bool shown = true)
    {
        for (const Setting setting : settings)
            shown_[setting] = shown;
    }
    void Hide(Some settings) { Show(settings, false); }

    // If the menu has it.
    void Select(Setting menu, int value)
    {
        if (std::ranges::count(EntriesOf(menu, settings_, place_), value, &SettingEntry::Value))
            settings_.Values[menu] = value;
    }

    void Begin()
    {
        for (const SettingRow& row : SettingRows)
            shown_[row.ID] = row.Kind == SettingRow::Menu;
        Show({Description, Deck});
        if (place_.ListsEvents())
            Hide({MinPlayers, MaxPlayers, KValue});
        if (!place_.IsManager())
            Hide({StartingTime});
    }

    void FitMenus()
    {
        for (const SettingRow& row : SettingRows) {
            if (row.Kind != SettingRow::Menu)
                continue;
            const SettingEntries entries = EntriesOf(row.ID, settings_, place_);
            int& value = settings_.Values[row.ID];
            if (!std::ranges::count(entries, value, &SettingEntry::Value))
                value = entries.empty() ? NoChoice : entries.front().Value;
        }
        settings_.Year = place_.YearOf(settings_[Month]);
    }

    void OpenUpOutsideEventsRooms()
    {
        if (place_.ListsEvents())
            return;
        Show({MinPlayers, MaxPlayers, Description, Playoffs});
        if (place_.IsManager())
            Show({StartingTime, Month, Day, Hour});
    }

    void FollowType()
    {
        switch (settings_[Type]) {
        case GameTypeSealed:
            Show({DeckTime, Structure, MinPlayers, MaxPlayers, RoundsBeforeCut, CutTo, Playoffs});
            Hide({PickTime, Deck});
            break;
        case GameTypeBoosterDraft:
        case GameTypeRochesterDraft:
            Show({DeckTime, PickTime, Playoffs});
            Hide({Deck});
            break;
        case GameTypeConstructed:
            settings_.Values[Teams] = false;
            Hide({DeckTime, PickTime});
            Show({Structure, MinPlayers, MaxPlayers, RoundsBeforeCut, CutTo, Playoffs});
            Show({Deck}, !place_.IsManager() || place_.ListsEvents());
            break;
        }
    }

    void KeepSizesForManagers()
    {
        if (!place_.IsManager())
            Select(Size, CustomSize);
        Show({Size}, place_.IsManager());
    }

    void FollowSize()
    {
        const bool is_custom = settings_[Size] == CustomSize;
        Show({MinPlayers, MaxPlayers}, is_custom);
        if (is_custom && settings_[MinPlayers] > settings_[MaxPlayers])
            Select(MaxPlayers, settings_[MinPlayers]);
    }

    void HidePlayoffsOfSmallEvents()
    {
        if (PlayersOf(settings_).Max <= most_players_without_playoffs && !settings_[Teams])
            Hide({Playoffs});
    }

    void OfferCut()
    {
        const bool may_cut = shown_[Structure] && settings_[Structure] == Swiss &&
                             PlayersOf(settings_).Min > most_players_without_cut;
        const bool cuts =
            settings_[RoundsBeforeCut] != NotApplicable && settings_[CutTo] != NotApplicable;
        Show({RoundsBeforeCut, CutTo}, may_cut);
        Show({TypeAfterCut, ProductAfterCut}, may_cut && cuts);
    }

    void HideProductOfSameType()
    {
        if (settings_[TypeAfterCut] == SameType)
            Hide({ProductAfterCut});
    }

    void FollowStartingTime()
    {
        Show({Month, Day, Hour}, settings_[StartingTime] != AsSoonAsPossible);
    }

    void FollowCapabilities()
    {
        for (const SettingRow& row : SettingRows)
            if (row.Capability & ~place_.Room.Capabilities)
                Hide({row.ID});
    }

    void HideExtras()
    {
        Hide(
            {ExtraTickets, PrizeMultiplier, MinRating, MaxRating, Qualifier, RequireTickets,
             Teams});
    }

    void OfferExtras()
    {
        if (place_.ListsEvents()) {
            Hide({Size, MinPlayers, MaxPlayers, Playoffs, StartingTime, Month, Day, Hour, KValue});
            if (place_.IsManager()) {
                Show({RequireProduct, Queue});
                OfferTeams();
            }
        } else if (place_.IsManager() && !place_.MakesLeague()) {
            Show({RequireProduct, KValue, MinRating, MaxRating, Qualifier});
            OfferTeams();
            Hide({Queue});
        } else {
            Hide({RequireProduct, KValue, Queue});
        }
    }

    void OfferTeams()
    {
        if (settings_[Type] == GameTypeSealed || settings_[Type] == GameTypeRochesterDraft)
            Show({Teams});
        else
            settings_.Values[Teams] = false;
    }

    void OfferLeague()
    {
        Show({DaysBetweenPacks, LeagueWeeks}, place_.MakesLeague());
        if (!place_.MakesLeague())
            return;
        Select(Type, GameTypeSealed);
        Hide({Type, RoundPause, RoundCount, RoundPeriod, Structure, DeckTime, PickTime, Playoffs});
        Hide({CutTo, RoundsBeforeCut, TypeAfterCut, ProductAfterCut, Queue});
        Show({MinRating, MaxRating, RequireProduct});
    }

    void KeepPricesForThoseWhoSetThem()
    {
        if (!(place_.AccountFlags & AccountSetsEventPrices))
            Hide({RequireProduct, PrizeMultiplier, RequireTickets, ExtraTickets});
    }

    TournamentSettings& settings_;
    const TournamentPlace& place_;
    ShownSettings shown_;
};

} // namespace

// Late rules change Type and Teams, which the menus and the early rules must then follow.
ShownSettings ValidateSettings(TournamentSettings& settings, const TournamentPlace& place)
{
    Rules(settings, place).Apply();
    return Rules(settings, place).Apply();
}
