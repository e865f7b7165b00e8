#include "client/lobby/room_history.h"

#include <algorithm>

bool RoomHistory::LeadsAwayFrom(uint16_t room) const
{
    return std::ranges::any_of(rooms_, [=](uint16_t other) { return other != room; });
}

void RoomHistory::RoomChanged(uint16_t from, uint16_t to)
{
    if (to == from || to == pending_back_)
        return;
    pending_back_ = 0;
    rooms_.push_back(from);
}

void RoomHistory::GoHome(uint16_t from)
{
    if (from != 0)
        rooms_.push_back(from);
}

std::optional<uint16_t> RoomHistory::GoBack(uint16_t from)
{
    while (!rooms_.empty() && rooms_.back() == from)
        rooms_.pop_back();
    if (rooms_.empty())
        return std::nullopt;
    pending_back_ = rooms_.back();
    rooms_.pop_back();
    return pending_back_;
}
