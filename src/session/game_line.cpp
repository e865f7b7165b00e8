#include "session/game_line.h"

#include "base/ticks.h"
#include "net/packet_types.h"
#include "net/real_tcp_connection.h"
#include "platform/os_clock.h"

#include <utility>

namespace {

constexpr uint32_t longest_hold = 320;                              // ticks
constexpr int64_t keep_alive_period = 10, clock_report_period = 60; // seconds

} // namespace

GameLine::GameLine(std::unique_ptr<RealTCPConnection> connection)
    : connection_(std::move(connection)), last_packet_tick_(GetTimerCount()),
      last_keep_alive_(platform::WallTime()), last_clock_report_(last_keep_alive_)
{
}

GameLine::~GameLine() = default;

void GameLine::Close()
{
    connection_ = nullptr;
    held_.clear();
}

bool GameLine::IsLost() const
{
    return connection_ && connection_->Flags & ConnectionClosed && held_.empty();
}

void GameLine::Send(const ByteWriter& packet)
{
    if (connection_)
        connection_->SendDatagram(packet.Written());
}

void GameLine::SendPreferences(
    std::string_view background, uint32_t own_turn_stops, uint32_t others_turn_stops,
    uint32_t auto_yields)
{
    constexpr size_t background_field = 16;
    ByteWriter packet = Packet(PacketGamePreferences);
    packet.Text(background, background_field).U32(own_turn_stops).U32(others_turn_stops);
    Send(packet.U32(auto_yields));
}

bool GameLine::SendAnswer(const ByteWriter& packet)
{
    if (std::exchange(answered_, true))
        return false;
    Send(packet);
    return true;
}

void GameLine::SendWhatIsDue(bool clock_shows)
{
    const int64_t now = platform::WallTime();
    if (clock_shows && now > last_clock_report_ + clock_report_period) {
        Send(Packet(PacketClockReport));
        last_clock_report_ = now;
    }
    const bool encrypted = connection_ && connection_->Flags & ConnectionEncrypted;
    if (encrypted && now > last_keep_alive_ + keep_alive_period) {
        Send(Packet(PacketKeepAlive));
        last_keep_alive_ = now;
    }
}

std::optional<Bytes> GameLine::NextPacket(bool hold)
{
    if (!hold)
        last_packet_tick_ = GetTimerCount();
    if (!hold && !held_.empty()) {
        Bytes oldest = std::move(held_.front().Packet);
        held_.pop_front();
        return oldest;
    }
    if (!connection_)
        return {};

    // Only a line that is read to its end wakes the main loop again, or notices that it is closed.
    SelectSocket({connection_.get()}, {});
    for (ByteView packet; !(packet = connection_->ReceiveDatagram()).empty();) {
        Bytes copy(packet.begin(), packet.end());
        if (!hold || PacketType(packet) == PacketGameSound) {
            last_packet_tick_ = GetTimerCount();
            return copy;
        }
        held_.push_back({std::move(copy), GetTimerCount()});
    }
    return {};
}

bool GameLine::HasFlowedLately() const
{
    return GetTimerCount() - last_packet_tick_ < longest_hold;
}

bool GameLine::HasHeldTooLong() const
{
    return !held_.empty() && GetTimerCount() - held_.front().Since > longest_hold;
}
