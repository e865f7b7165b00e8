#include "client/tournaments/tournament_request.h"

#include "cards/play_formats.h"
#include "client/games/game_requests.h"
#include "net/packet_types.h"
#include "session/game_types.h"

#include <cstdlib>

using enum Setting;

namespace {

uint32_t MainCode(const TournamentSettings& settings)
{
    return uint32_t(GameTypeCode(settings[Type], settings[Product]));
}

uint32_t CodeAfterCut(const TournamentSettings& settings)
{
    if (settings[TypeAfterCut] == SameType)
        return MainCode(settings);
    return uint32_t(GameTypeCode(settings[TypeAfterCut], settings[ProductAfterCut]));
}

uint32_t PlayoffsCode(const TournamentSettings& settings)
{
    const int type = settings[Playoffs];
    if (type == SameType)
        return MainCode(settings);
    if (settings[Type] & GameTypeLimited)
        return uint32_t(GameTypeCode(type, settings[Product]));
    const std::vector<const LegalityFormat*> formats = FormatsMatchingType(type);
    return uint32_t(GameTypeCode(type, formats.empty() ? 0 : formats.front()->ENUMERATION));
}

uint32_t StartTime(const TournamentSettings& settings, const TournamentPlace& place)
{
    if (settings[StartingTime] == AsSoonAsPossible)
        return 0;
    std::tm start{};
    start.tm_year = settings.Year;
    start.tm_mon = settings[Month] - 1;
    start.tm_mday = settings[Day];
    // In the day's last hour there is none to choose: midnight comes next.
    start.tm_hour = settings.Values[Hour] == NoChoice ? 24 : settings[Hour];
    start.tm_isdst = -1; // as it will be then
    return uint32_t(std::mktime(&start) + int64_t(place.TimeZoneDiff) * 3600);
}

uint32_t NumberOf(const SettingRow& row, const TournamentSettings& settings)
{
    if (row.Kind != SettingRow::Field)
        return uint32_t(settings[row.ID]);
    const std::string& text = settings.Texts[row.ID];
    return uint32_t(text.empty() ? row.Default : std::strtoll(text.c_str(), nullptr, 10));
}

} // namespace

bool NeedsCreatorsDeck(const TournamentSettings& settings, const TournamentPlace& place)
{
    const bool only_manages = place.IsManager() && !place.ListsEvents();
    return !(settings[Type] & GameTypeLimited) && !only_manages && !settings[Queue];
}

ByteWriter CreateTournamentPacket(
    const TournamentSettings& settings, const TournamentPlace& place, const DeckNumbers& deck)
{
    constexpr size_t description_size = 50, background_size = 13;

    ByteWriter packet = Packet(PacketCreateTournament);
    uint8_t options = 0;
    for (const SettingRow& row : SettingRows) {
        const uint32_t number = NumberOf(row, settings);
        for (size_t byte = 0; byte < row.Size; ++byte)
            packet.At(row.Offset + byte).U8(uint8_t(number >> 8 * byte));
        if (number)
            options |= row.Bit;
    }
    const PlayerRange players = PlayersOf(settings);
    packet.At(12).U32(MainCode(settings));
    packet.At(20).U32(uint32_t(players.Min)).U32(uint32_t(players.Max));
    packet.At(32).U32(PlayoffsCode(settings)).U32(CodeAfterCut(settings));
    packet.U32(StartTime(settings, place)).U8(settings[RoundPeriod] != MaxPerDay);
    packet.At(51).U8(options);
    packet.At(68).Text(settings.Texts[Description], description_size);
    WriteCountsAndPreferences(packet.At(120), deck, background_size);
    WriteDeckNumbers(packet.At(156), deck);
    return packet;
}
