#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// What lists show of a user beside the name. Names are markup: a colour, the name, then pictures.

constexpr std::string_view BuddyMark = "{s}", BlockedMark = "{f}";

// A privilege word has the layout of the lower half of the player's own account flags.
constexpr uint16_t PrivilegeLevelBits = 0x7;

// Adds the pictures of a privilege word.
void UpdateNameStringPrivilege(std::string& name, uint16_t privilege);

// Adds the id, if the player's account may see ids.
std::string NameWithID(std::string_view name, uint32_t user_id);

// Lists print ids in blue and some names in dark yellow, which cannot be read on stone.
std::string WithPaleColours(std::string_view name);

// Without the pictures at its end whose letter is one of these: at first "away" and "buddy".
std::string KillEndSymbols(std::string_view name, std::string_view letters = "zs");

// Like "Sat Dec 26 11:56:06 2026", by the computer's own time zone.
std::string LogInTimeText(uint32_t time);
