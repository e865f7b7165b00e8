#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace practice {

// What a player is told about himself when he signs in.
struct Account {
    uint8_t Avatar = 1;
    std::vector<uint8_t> Avatars = {1}; // to choose from
    uint16_t Room = 100;                // where he begins
    uint32_t Flags = 0;
    std::string DownloadUrl;

    std::string RealName = "Robin Newcomer";
    std::string EMail = "robin@valdrin.example";
    std::string Comment = "Cards and tea";
    std::string Digits = "4711";
    uint32_t PrivacyBits = 0x18; // only his buddies see his real name and e-mail
};

// A name that has signed in. It keeps its id and its place in memory while the server runs. What
// else a subject knows of a user, it keeps itself, by the id.
struct User {
    const uint32_t ID; // from 1 on
    const std::string Name;
    bool IsSignedIn = false; // also while his line is cut

    std::string Password;         // the digest that he last signed in with
    bool PasswordIsFixed = false; // no other will do

    practice::Account Account;
};

} // namespace practice
