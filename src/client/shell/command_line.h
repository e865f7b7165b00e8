#pragma once

#include <span>

// Carries out the switches with which the program was started:
//     -M HOST        signs in to this server
//     -X HOST:PORT   connects through this SOCKS5 proxy; without a port 1080
//     -L             spells all texts backwards that have a translation
//     -F             writes the glyphs of all fonts into the folder fdump, if there is one
//     -s -S          reads the server without a thread, or as slowly as over a slow line
//     -z             saves a picture of the screen after each state of a duel
// and those of the automatic test player (test_player.h):
//     -U NAME -P PASSWORD -R GAME    signs in and asks for this game, -N COUNT times
//     -n COUNT -w SECONDS -c COMMAND signs in every few seconds, and after so many runs a command
//     -T GAME -A PARTNER             joins a game, or plays against a partner
// -q and -o are known and do nothing yet. Other letters are passed over.
void ReadCommandLine(std::span<char* const> arguments);
