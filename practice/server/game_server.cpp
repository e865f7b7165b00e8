#include "practice/server/game_server.h"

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

} // namespace

GameServer::GameServer(
    Server& server, std::shared_ptr<GameLine> line, ToyGame::Player player,
    const std::vector<int>& first_hand)
    : Line(std::move(line)), Game(NamesAt(Line->Handoff), player, first_hand), server_(server),
      is_replay_(player == ToyGame::Player::IsReplayed)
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
    SendState();
}

void GameServer::Received(ByteView packet)
{
    ByteReader reader(packet);
    reader.At(PacketHeaderSize);
    const User& player = Line->Player;
    const Channel chat = {CHAT_DUEL, Line->Handoff.GameID};
    switch (PacketType(packet)) {
    case PacketPromptAnswer: {
        const uint32_t answer = reader.U32();
        Game.Answer(answer, reader.U32());
        return SendState();
    }
    case PacketCardAction: {
        const int thing = reader.I32();
        Game.Act(thing, int(reader.U32() - ATTR_ACTION));
        return SendState();
    }
    case PacketYield:
    case PacketReplayStep:
        return is_replay_ ? Step() : void();
    case PacketGamePreferences:
        return TakeBackground(reader);
    case PacketChat:
        return EchoChatLine(*Line, CHAT_DUEL, packet);
    case PacketChatMacro: {
        ByteWriter macro = Packet(PacketChatMacro);
        macro.At(16).U32(player.ID).U32(chat.ID).U32(chat.Type).U32(reader.At(28).U32());
        return Line->Send(macro.Text(SpokenLine(player.Name, "")));
    }
    }
}

// A replay sends no state unasked.
void GameServer::TakeBackground(ByteReader packet)
{
    const std::string background = packet.Text(16);
    if (Line->Handoff.Seats[0].UserID != Line->Player.ID)
        return;
    if (std::exchange(Game.Seats[0].Background, background) != background && !is_replay_)
        SendState();
}

void GameServer::SendState()
{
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
        return SendGameOver(*winner);
    Game.Advance();
    SendState();
}

void GameServer::SendGameOver(int winner)
{
    constexpr uint8_t won = 2;
    is_over_ = true;
    ByteWriter packet = Packet(PacketGameOver).U32(Line->Handoff.GameID).At(21 + MostSeats);
    Line->Send(packet.At(21 + size_t(winner)).U8(won));
}

} // namespace practice
