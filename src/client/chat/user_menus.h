#pragma once

#include <cstdint>

// Which entries the menu of a user offers, as a mask of UserMenuBit (client/chat/user_actions.h).

// How the player stands to a user.
struct UserStanding {
    uint32_t AccountFlags = 0; // the player's
    bool PlayerIsCaptain = false;
    bool IsPlayer = false, IsBuddy = false, IsBlocked = false, IsInPlayersClan = false;
    bool PlayerIsTrading = false;
};

// As things are now. Main thread only.
UserStanding StandingOf(uint32_t user_id);

// In a chat panel, with the flags and the privilege word that its list has for him.
uint32_t
ChatUserMenu(const UserStanding& user, uint32_t channel_type, uint8_t flags, uint16_t privilege);

// In the buddy list, with his status word.
uint32_t BuddyMenu(const UserStanding& user, uint16_t status);

// In the administrator's list of all who are logged in.
uint32_t AdministratorsMenu(const UserStanding& user);
