#pragma once

#include <array>
#include <cstdint>
#include <string_view>

namespace practice {

// The people who live on the practice server, so that a lone player has somebody to talk to and to
// play with.
struct Resident {
    std::string_view Name;
    uint32_t ID;
    uint16_t Avatar;
    uint16_t Constructed, Limited, Composite; // ratings
    uint16_t Privilege;
    bool IsPresent;
    std::string_view RealName, EMail, Comment;
    std::array<std::string_view, 3> Lines; // what he says, in turn
};

// clang-format off
inline constexpr Resident Residents[] = {
    {"Maribel", 901, 1, 1742, 1688, 1715, 0x0003, true,
     "Maribel Oakhollow", "maribel@valdrin.example",
     "Keeper of the hall. Ask me anything, but not while I am counting damage.",
     {"Pull up a chair, there is always room at my table.",
      "A good deck is one that you enjoy losing with.",
      "Mind the third step of the stairs. It bites."}},
    {"Torvald", 902, 2, 1811, 1590, 1700, 0, true,
     "", "torvald@valdrin.example",
     "Attack first, count afterwards.",
     {"Less talk, more attacking!",
      "I have never seen a turn that a dragon would not improve.",
      "Blocking is for people with time on their hands."}},
    {"Isaude", 903, 3, 1655, 1874, 1764, 0x8000, true,
     "Isaude of the Fens", "",
     "I judge the weekend drafts. Yes, the card does what it says.",
     {"Read the card. Then read it once more.",
      "The third pick tells you more than the first.",
      "No, you may not take that back. Well, just this once."}},
    {"Pemberly", 904, 4, 1523, 1561, 1542, 0, true,
     "Quill Pemberly", "quill@valdrin.example",
     "Collector of foils, teller of long stories, loser of short games.",
     {"Did I ever tell you how I traded a boat for a booster?",
      "It shines, so I want it.",
      "I would have won, if the game had lasted another hour."}},
    {"Nerissa", 905, 5, 1790, 1702, 1746, 0x0002, true,
     "Nerissa Vale", "nerissa@valdrin.example",
     "New here? I am glad to show you around.",
     {"Take your time. The cards are not going anywhere.",
      "Rest the pointer on anything that puzzles you.",
      "Everybody here lost their first ten games."}},
    {"Grumbold", 906, 6, 1604, 1498, 1551, 0x2000, true,
     "", "",
     "I do not trade. Stop asking.",
     {"Hmph.",
      "In my day we shuffled by hand, uphill.",
      "Seventeen lands, and I drew every one of them."}},
    {"Saffi", 907, 7, 1577, 1733, 1655, 0, true,
     "Saffi Underbough", "saffi@valdrin.example",
     "Small creatures, large numbers.",
     {"One squirrel is a joke. Twelve are an argument.",
      "Shall we draft? I always want to draft.",
      "I name all my tokens. It makes combat very sad."}},
    {"Oswin", 908, 8, 1902, 1845, 1873, 0x0005, false,
     "Oswin Marrowgate", "oswin@valdrin.example",
     "Champion of the winter league. Gone fishing.",
     {"The fish are biting.", "Leave me a note.", "Back in spring."}},
};
// clang-format on

// Null for another user.
constexpr const Resident* FindResident(uint32_t id)
{
    for (const Resident& resident : Residents)
        if (resident.ID == id)
            return &resident;
    return nullptr;
}

} // namespace practice
