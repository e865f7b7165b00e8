#include "client/duel/game_results.h"

#include "base/localised_text.h"
#include "base/text_format.h"
#include "gfx/text_markup.h"

#include <algorithm>
#include <vector>

namespace {

enum EndKind { Crashed = 1, Adjourned = 2 };
constexpr uint8_t won = 2;

std::string NamesOf(const std::vector<int>& winners, const Seating& seats)
{
    std::string names;
    for (size_t left = winners.size(); const int seat : winners) {
        StrAppend(names, MarkupOf(seats.Names[seat]));
        if (--left > 1)
            StrAppend(names, ", ");
        else if (left == 1)
            StrAppend(names, GetString(winners.size() > 2 ? ", and " : " and "));
    }
    return names;
}

} // namespace

GameResults ReadGameResults(ByteView packet, const Seating& seats, int turn)
{
    ByteReader reader(packet);
    const int game_id = reader.At(12).I32();
    const int end_kind = reader.At(20).U8();
    if (end_kind == Adjourned)
        return {.WasAdjourned = true, .Text = GetString("The game was adjourned.")};
    std::vector<int> winners;
    for (int seat = 0; seat < seats.NSeats; ++seat)
        if (reader.U8() == won)
            winners.push_back(seat);

    // The only player of a game can win it; when several all do, nobody has.
    const bool is_draw =
        winners.size() != 1 && (winners.empty() || std::ssize(winners) == seats.NSeats);
    GameResults results;
    const auto add = [&](std::string_view words) { StrAppend(results.Text, words); };
    if (winners.empty())
        add(GetString("No winner."));
    else if (!is_draw)
        add(NamesOf(winners, seats));
    if (is_draw)
        add(GetString("The game is a draw."));
    else
        add(GetString(winners.size() == 1 ? " is the winner!" : " are the winners!"));

    if (end_kind == Crashed) {
        add(SPrintF(
            GetFormat("The game has crashed, please report this bug and reference game number: %d"),
            game_id));
    } else {
        add(GetString(" The game ended on turn "));
        add(std::to_string(std::max(turn, 1)) + ".");
    }

    if (!winners.empty()) {
        const bool has_won = !is_draw && std::ranges::count(winners, seats.LocalSeat);
        results.Sound = has_won ? "sounds/win.wav" : "sounds/lose.wav";
    }
    return results;
}
