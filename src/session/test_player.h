#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

// The automatic test player: a client that signs in by itself and asks for games, or only signs in
// again and again. Switches on the command line describe it (command_line.h). Main thread only.
struct RobotInfo {
    std::string UserName, Password;
    std::string PartnerName;
    uint32_t PartnerID = 0; // once a user list has shown him
    std::string Command;    // for the shell, run instead of each AttemptLimit-th sign-in

    enum : int { Joins = 1, HasPartner = 2, Plays = 4, OnlySignsIn = 8 };
    int Flags = 0;
    int GameNumber = 0;

    uint8_t AttemptLimit = 0, RetrySeconds = 0;
    uint8_t Attempts = 0;
    uint32_t AttemptTimer = 0; // ticks at the last attempt

    bool HasSignedIn = false; // or has tried to
    bool Joined = false;      // it has challenged its partner

    // The switches have named a player and given him something to do. No later one takes that back.
    bool Valid = false;
    void Validate(); // after each switch

    bool SignsInAgainAndAgain() const { return Flags & OnlySignsIn; }
    void StartWaiting(); // for the first attempt of a row
    int SecondsToNextSignIn() const;

    // Runs the command when it is due, which it is instead of every last attempt.
    bool NextSignInIsDue();

    void AskForGame() const;

    // Looks for its partner among the users of a chat.
    void SeeUser(std::string_view name, uint32_t user_id);

    // What it answers to a private line. Nothing to one that may be another test player's answer.
    static std::optional<std::string_view> ReplyTo(std::string_view line);
};

// Null for a player of flesh and blood.
extern std::unique_ptr<RobotInfo> Autobot;
extern int NAutoBotGames; // that it asks for
