#pragma once

#include "client/player.h"

// The benchmarks of the client's windows share one process, and so one client. Each begins with
// SignInAnew, and then runs alone or after any other.

struct BenchSetting {
    int Cards = 0; // in the database: the practice cards, filled up with invented ones
    std::vector<std::string> Server; // its command line
    int Width = 1280, Height = 800;
};

// A new player at a new practice server, in front of new windows. The client's clocks stand still.
Player& SignInAnew(const BenchSetting& setting = {});

// The same, but he is still in front of the sign-in window.
Player& StartAnew(const BenchSetting& setting = {});
