#include "practice/server/game_server.h"

#include "base/text_format.h"
#include "practice/server/practice_server.h"
#include "practice/server/serve_channels.h"

using namespace std::chrono_literals;

namespace practice {

namespace {

constexpr int ticks_a_second = 64, time_for_a_game = 25 * 60 * ticks_a_second;

std::vector<std::string> NamesAt(const GameServerHandoffPacket& table)
{
    std::vector<std::string> names;
    for (int seat = 0; seat < table.NSeats; ++seat)
        names.push_back(table.Seats[seat].Name);
    return names;
}

// Who brings his own cards may think that they do what they say.
std::string
AdviceFor(const GameServerHandoffPacket& table, ToyGame::Player player, const ToyGame::Cards& cards)
{
    if (!cards.Deck.empty())
        return "House rules: three Forests to begin with, three cards a turn, any spell for one "
               "mana, and printed texts don't count. Right-click the table for a menu.";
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
    const ToyGame::Cards& cards)
    : Line(std::move(line)), Game(NamesAt(Line->Handoff), player, cards), server_(server),
      is_replay_(player == ToyGame::Player::IsReplayed),
      advice_(AdviceFor(Line->Handoff, player, cards))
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
    // A state in reply to a stray click would count as a step of the tutorial's script.
    const int type = PacketType(packet);
    if (is_replay_ && (type == PacketPromptAnswer || type == PacketCardAction))
        return;
    switch (type) {
    case PacketPromptAnswer: {
        const uint32_t answer = reader.U32();
        Game.Answer(answer, reader.U32());
        return SendState();
    }
    case PacketCardAction:
        return TakeAction(reader);
    case PacketDamageAssignment:
        return TakeDamage(reader);
    case PacketYield:
    case PacketReplayStep:
        return is_replay_ ? Step() : void();
    case PacketGamePreferences:
        return TakePreferences(reader);
    case PacketReplayNextTurn:
        return is_replay_ ? StepToNextTurn() : void();
    case PacketUndo:
        Game.Undo();
        return SendState();
    case PacketConcedeGame:
        return Concede();
    case PacketAdjourn:
        return reader.At(16).I32() == 1 ? SendGameOver(Ending::Adjourned) : void();
    case PacketStopWatching:
    case PacketStopReplaying:
        is_over_ = true;
        return Line->Cut();
    case PacketFunctionKey:
        return Line->Send(ChatPacket(
            chat, player.ID, SpokenLine(player.Name, "F" + std::to_string(reader.U8()))));
    case PacketChat:
        EchoChatLine(*Line, CHAT_DUEL, packet);
        return LetOpponentHear(reader.At(24).Text());
    case PacketChatMacro: {
        ByteWriter macro = Packet(PacketChatMacro);
        macro.At(16).U32(player.ID).U32(chat.ID).U32(chat.Type).U32(reader.At(28).U32());
        return Line->Send(macro.Text(SpokenLine(player.Name, "")));
    }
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
    SendState();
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

// Three words give him ideas.
void GameServer::LetOpponentHear(const std::string& text)
{
    const uint32_t game_id = Line->Handoff.GameID;
    if (text == "adjourn")
        Line->Send(Packet(PacketAdjourn).U32(game_id).U32(1));
    else if (text == "draw")
        server_.Send(Line->Player, Packet(PacketDrawOffer).U32(game_id));
    else if (text == "hurry")
        Line->Send(Packet(PacketInactionWarning));
}

// A replay sends no state unasked.
void GameServer::TakePreferences(ByteReader packet)
{
    const std::string background = packet.Text(16);
    Game.OwnTurnStops = packet.U32();
    Game.OthersTurnStops = packet.U32();
    if (Line->Handoff.Seats[0].UserID != Line->Player.ID)
        return;
    if (std::exchange(Game.Seats[0].Background, background) != background && !is_replay_)
        SendState();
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

// The time since the last state is that of the seat whose clock ran.
GameClocks GameServer::RunClocks()
{
    const platform::nanoseconds now = platform::MonotonicTime();
    const platform::nanoseconds passed = now - std::exchange(clocks_read_, now);
    if (clocks_.RunningSeat != -1)
        clocks_.Ticks[clocks_.RunningSeat] -= int(passed * ticks_a_second / 1s);
    clocks_.RunningSeat = Game.ThinkingSeat();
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
    if (const std::optional<int> winner = Game.Winner())
        return SendGameOver(Ending::Won, *winner);
    const int turn = Game.Turn();
    Game.Advance();
    SendState();
    if (Game.Turn() != turn && Line->Handoff.ScriptNumber != 0)
        GreetTheTurn();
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
    const GameServerHandoffPacket& table = Line->Handoff;
    Line->Send(ChatPacket(
        {CHAT_DUEL, table.GameID}, table.Seats[1].UserID,
        SpokenLine(table.Seats[1].Name, lines[size_t(Game.Turn() - 1) % std::size(lines)])));
}

void GameServer::StepToNextTurn()
{
    const int turn = Game.Turn();
    if (Game.Winner())
        return Step();
    while (Game.Turn() == turn && !Game.Winner())
        Game.Advance();
    Game.Outbox.clear();
    SendState();
}

void GameServer::SendGameOver(Ending ending, int winner)
{
    constexpr uint8_t won = 2, adjourned = 2;
    if (std::exchange(is_over_, true))
        return;
    ByteWriter packet = Packet(PacketGameOver).U32(Line->Handoff.GameID);
    packet.At(20).U8(ending == Ending::Adjourned ? adjourned : 0);
    for (int seat = 0; seat < MostSeats; ++seat)
        packet.U8(ending == Ending::Drawn || (ending == Ending::Won && seat == winner) ? won : 0);
    Line->Send(packet);
}

} // namespace practice
