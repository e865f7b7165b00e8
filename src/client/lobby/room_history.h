#pragma once

#include <cstdint>
#include <optional>
#include <vector>

// The rooms that the player has been in, to which Back leads.
class RoomHistory {
public:
    bool LeadsAwayFrom(uint16_t room) const;

    // The server has moved the player.
    void RoomChanged(uint16_t from, uint16_t to);

    // The player asks for the way home from a room.
    void GoHome(uint16_t from);

    // The room to ask for, if there is one.
    std::optional<uint16_t> GoBack(uint16_t from);

private:
    std::vector<uint16_t> rooms_;
    uint16_t pending_back_ = 0; // what the last Back has asked for
};

constexpr uint16_t HomeRoom = 100;
