#include "practice/server/game_server.h"

#include "base/text_format.h"
#include "practice/server/practice_server.h"
#include "practice/server/serve_channels.h"
#include "practice/server/serve_records.h"

#include <algorithm>

using namespace std::chrono_literals;

namespace practice {

namespace {

constexpr int ticks_a_second = 64, time_for_a_game = 25 * 60 * ticks_a_second;
constexpr int no_seat = -1; // whose clock runs

std::vector<std::string> NamesAt(const GameServerHandoffPacket& table)
{
    std::vector<std::string> names;
    for (int seat = 0; seat < table.NSeats; ++seat)
        names.push_back(table.Seats[seat].Name);
    return names;
}

// Who brings his own cards may think that they do what they say.
std::string
AdviceFor(const GameServerHandoffPacket& table, ToyGame::Player player, const ToyGame::Setup& setup)
{
    if (player == ToyGame::Player::Plays && !setup.Deck.empty())
        return std::string(table.TournamentID ? "This is the event's only game. " : "") +
               "House rules: three Forests to begin with, one card a turn, any spell for one mana. "
               "Printed texts don't count: a right click on a card that can be played tells what "
               "it does here. Right-click the table for a menu.";
    const bool only_looks_on = player != ToyGame::Player::Plays && table.ScriptNumber == 0;
    return only_looks_on ? "To leave, right-click the table." : "";
}

std::vector<int> ReadNumbers(ByteReader& packet, uint32_t count)
{
    std::vector<int> numbers;
    for (int left = packet.Count(count, 4); left > 0; --left)
        numbers.push_back(packet.I32());
    return numbers;
}

// For the log; nothing without numbers.
std::string Listed(std::string title, const std::vector<int>& numbers)
{
    for (const int number : numbers)
        title += ' ' + std::to_string(number);
    return numbers.empty() ? "" : title;
}

} // namespace

GameServer::GameServer(
    Server& server, std::shared_ptr<GameLine> line, ToyGame::Player player,
    const ToyGame::Setup& setup, const GameRecording* replayed)
    : Line(std::move(line)),
      Game(NamesAt(Line->Handoff), replayed ? ToyGame::Player::Plays : player, setup),
      server_(server), is_replay_(player == ToyGame::Player::IsReplayed),
      is_recorded_(player == ToyGame::Player::Plays || replayed),
      recording_(replayed ? *replayed : GameRecording{.Table = Line->Handoff, .Setup = setup}),
      advice_(AdviceFor(Line->Handoff, player, setup))
{
    for (size_t seat = 0; seat < Game.Seats.size(); ++seat)
        Game.Seats[seat].Background = Line->Handoff.Seats[seat].Background;
    clocks_.Ticks.fill(time_for_a_game);
    Line->Joined = [this] { Joined(); };
    Line->Received = [this](ByteView packet) { Received(packet); };
}

void GameServer::Joined()
{
    slots_ = {};
    is_over_ = false; // he may have missed the results
    Line->Send(UsersAtTable(*Line, CHAT_DUEL));
    if (!advice_.empty())
        Line->Send(AdvicePacket({CHAT_DUEL, Line->Handoff.GameID}, std::exchange(advice_, {})));
    SendState();
}

void GameServer::Received(ByteView packet)
{
    ByteReader reader(packet);
    reader.At(PacketHeaderSize);
    const User& player = Line->Player;
    const Channel chat = {CHAT_DUEL, Line->Handoff.GameID};
    switch (PacketType(packet)) {
    case PacketPromptAnswer:
    case PacketCardAction:
    case PacketDamageAssignment:
    case PacketUndo:
    case PacketGamePreferences:
        // A state in reply to a stray click would count as a step of the tutorial's script.
        if (is_replay_)
            return;
        if (IsSecondClick(packet))
            return SendState();
        recording_.Moves.push_back({steps_, {packet.begin(), packet.end()}});
        return TakeMove(packet) ? SendState() : void();
    case PacketYield:
    case PacketReplayStep:
        return is_replay_ ? Step() : void();
    case PacketReplayNextTurn:
        return is_replay_ ? StepToNextTurn() : void();
    case PacketConcedeGame:
        return Concede();
    case PacketAdjourn:
        return TakeAdjournment(reader.At(16).I32() == 1);
    case PacketStopWatching:
    case PacketStopReplaying:
        is_over_ = true;
        return Line->Cut();
    case PacketFunctionKey:
        return Line->Send(ChatPacket(
            chat, player.ID, SpokenLine(player.Name, "F" + std::to_string(reader.U8()))));
    case PacketChat:
        Line->Send(ChatPacket(chat, player.ID, SpokenLine(player.Name, reader.At(24).Text())));
        return LetOpponentHear(reader.At(24).Text());
    case PacketChatMacro: {
        ByteWriter macro = Packet(PacketChatMacro);
        macro.At(16).U32(player.ID).U32(chat.ID).U32(chat.Type).U32(reader.At(28).U32());
        return Line->Send(macro.Text(SpokenLine(player.Name, "")));
    }
    }
}

// A double click on an attacker or blocker chooses it, and doesn't take it back.
bool GameServer::IsSecondClick(ByteView packet)
{
    const platform::nanoseconds now = platform::MonotonicTime();
    const bool is_quick = now - std::exchange(last_move_, now) < 500ms;
    return Game.ChoosesFighters() && is_quick && PacketType(packet) == PacketCardAction &&
           !recording_.Moves.empty() && std::ranges::equal(packet, recording_.Moves.back().Packet);
}

bool GameServer::TakeMove(ByteView packet)
{
    ByteReader reader(packet);
    reader.At(PacketHeaderSize);
    switch (PacketType(packet)) {
    case PacketPromptAnswer: {
        const uint32_t answer = reader.U32();
        Game.Answer(answer, reader.U32());
        return true;
    }
    case PacketCardAction:
        TakeAction(reader);
        return true;
    case PacketDamageAssignment:
        TakeDamage(reader);
        return false;
    case PacketUndo:
        Game.Undo();
        return true;
    default:
        return TakePreferences(reader);
    }
}

void GameServer::TakeAction(ByteReader packet)
{
    constexpr uint8_t with_amounts = 0x2;
    const int thing = packet.I32(), action = int(packet.U32() - ATTR_ACTION);
    const uint32_t targets = packet.U8(), mana = packet.U8();
    const uint32_t amounts = packet.U8() & with_amounts ? targets : 0;
    packet.U8();
    const ToyChoice choice = {
        ReadNumbers(packet, targets), ReadNumbers(packet, amounts), ReadNumbers(packet, mana)};
    server_.WriteLog(
        StringPrintF("action %d of thing %d", action, thing) + Listed(", targets", choice.Targets) +
        Listed(", amounts", choice.Amounts) + Listed(", mana", choice.Mana));
    Game.Act(thing, action, choice);
}

// The answer to the question follows it.
void GameServer::TakeDamage(ByteReader packet)
{
    std::string line = StringPrintF("damage of thing %d:", packet.I32());
    const uint32_t records = packet.U32();
    for (int left = packet.Count(records, 8); left > 0; --left) {
        const int recipient = packet.I32(), amount = packet.I32();
        line += StringPrintF(" %d to %d", amount, recipient);
        Game.AssignDamage(recipient, amount);
    }
    server_.WriteLog(line);
}

// Three words give him ideas. To all else he says something.
void GameServer::LetOpponentHear(const std::string& text)
{
    const uint32_t game_id = Line->Handoff.GameID;
    if (text == "adjourn") {
        adjournment_is_offered_ = true;
        Line->Send(Packet(PacketAdjourn).U32(game_id).U32(1));
    } else if (text == "draw") {
        server_.Send(Line->Player, Packet(PacketDrawOffer).U32(game_id));
    } else if (text == "hurry") {
        Line->Send(Packet(PacketInactionWarning));
    } else if (const Resident* const opponent = FindResident(Line->Handoff.Seats[1].UserID)) {
        server_.After(1s, [game = weak_from_this(), opponent] {
            if (const auto still_there = game.lock())
                still_there->LetOpponentSay(
                    opponent->Lines[still_there->lines_said_++ % opponent->Lines.size()]);
        });
    }
}

void GameServer::LetOpponentSay(std::string_view words)
{
    const auto& opponent = Line->Handoff.Seats[1];
    Line->Send(ChatPacket(
        {CHAT_DUEL, Line->Handoff.GameID}, opponent.UserID, SpokenLine(opponent.Name, words)));
}

bool GameServer::TakePreferences(ByteReader packet)
{
    const std::string background = packet.Text(16);
    Game.OwnTurnStops = packet.U32();
    Game.OthersTurnStops = packet.U32();
    return Line->Handoff.Seats[0].UserID == Line->Player.ID &&
           std::exchange(Game.Seats[0].Background, background) != background;
}

// An adjournment that the opponent has offered ends the game, so that its result can be seen.
void GameServer::TakeAdjournment(bool wants_it)
{
    const bool is_offered = std::exchange(adjournment_is_offered_, false);
    if (wants_it && is_offered)
        SendGameOver({GameEnd::Adjourned});
    else if (wants_it)
        server_.SendNotice(Line->Player, NoUnfinishedGames);
}

void GameServer::SendState()
{
    for (const ByteWriter& notice : std::exchange(Game.Outbox, {}))
        Line->Send(notice);
    StateWriter state;
    state.Clocks = RunClocks();
    state.Waits = is_replay_;
    Game.Write(state);
    for (const Bytes& packet : slots_.PacketsOf(state))
        Line->Send(ByteWriter().Raw(packet));
    PlanNextStep();
}

// The time since the last state is that of the seat whose clock ran. In a tutorial none does.
GameClocks GameServer::RunClocks()
{
    const platform::nanoseconds now = platform::MonotonicTime();
    const platform::nanoseconds passed = now - std::exchange(clocks_read_, now);
    if (clocks_.RunningSeat != no_seat)
        clocks_.Ticks[clocks_.RunningSeat] -= int(passed * ticks_a_second / 1s);
    clocks_.RunningSeat = Line->Handoff.ScriptNumber ? no_seat : Game.ThinkingSeat();
    return clocks_;
}

void GameServer::PlanNextStep()
{
    if (is_replay_ || Game.WaitsForPlayer() || std::exchange(step_is_planned_, true))
        return;
    server_.After(server_.StepTime, [game = weak_from_this()] {
        if (const auto still_there = game.lock()) {
            still_there->step_is_planned_ = false;
            still_there->Step();
        }
    });
}

void GameServer::Step()
{
    if (is_over_)
        return;
    if (const std::optional<GameEnd> end = End())
        return SendGameOver(*end);
    const int turn = Game.Turn();
    while (!GoOn() && !End())
        ;
    SendState();
    if (Game.Turn() != turn && Line->Handoff.ScriptNumber != 0)
        GreetTheTurn();
}

// The player's recorded moves come again after the step that they followed.
bool GameServer::GoOn()
{
    if (is_replay_ && is_recorded_ && moves_replayed_ < recording_.Moves.size() &&
        recording_.Moves[moves_replayed_].Step == steps_)
        return TakeMove(recording_.Moves[moves_replayed_++].Packet);
    ++steps_;
    Game.Advance();
    return true;
}

std::optional<GameEnd> GameServer::End() const
{
    if (is_replay_ && is_recorded_)
        return steps_ == recording_.Steps && moves_replayed_ == recording_.Moves.size()
                   ? std::optional(recording_.End)
                   : std::nullopt;
    const std::optional<int> winner = Game.Winner();
    return winner ? std::optional(GameEnd{GameEnd::Won, uint8_t(*winner)}) : std::nullopt;
}

// So that a script has a line to wait for.
void GameServer::GreetTheTurn()
{
    constexpr const char* lines[] = {
        "Welcome! Take all the time you need.",
        "My turn. Watch closely.",
        "Back to you. Be gentle with my clerk.",
        "Well played. My turn again.",
    };
    LetOpponentSay(lines[size_t(Game.Turn() - 1) % std::size(lines)]);
}

void GameServer::StepToNextTurn()
{
    const int turn = Game.Turn();
    while (Game.Turn() == turn && !End())
        GoOn();
    Game.Outbox.clear();
    SendState();
    if (const std::optional<GameEnd> end = End())
        SendGameOver(*end);
}

void GameServer::SendGameOver(GameEnd end)
{
    constexpr uint8_t adjourned = 2;
    if (std::exchange(is_over_, true))
        return;
    ByteWriter packet = Packet(PacketGameOver).U32(Line->Handoff.GameID);
    packet.At(20).U8(end.How == GameEnd::Adjourned ? adjourned : 0).Raw(end.Results());
    Line->Send(packet);
    if (is_replay_ || !is_recorded_ || end.How == GameEnd::Adjourned)
        return;
    recording_.Steps = steps_;
    recording_.End = end;
    server_.Get<Records>().Add(Line->Player, recording_);
}

} // namespace practice
