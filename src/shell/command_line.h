#pragma once

#include <span>

// Carries out the switches with which the program was started:
//     -M HOST        signs in to this server
//     -X HOST:PORT   connects through this SOCKS5 proxy; without a port 1080
//     -L             spells all texts backwards that the file template.cat translates
//     -F             writes the glyphs of all fonts into the folder fdump
//     -s -S          reads the server without a thread, or as slowly as over a slow line
//     -z             saves a picture of the screen after each state of a duel
//     -o             sends each packet to a game or draft server at once, without gathering
//     -q             counts the bytes of the rooms' texts into freq.out
// and those of the automatic test player (test_player.h):
//     -U NAME -P PASSWORD -R GAME    signs in and asks for this game, -N COUNT times
//     -n COUNT -w SECONDS -c COMMAND signs in every so many seconds; while no server answers, it
//                                    runs the command instead of each COUNTth attempt
//     -T GAME -A PARTNER             joins a game, or plays against a partner
// Other letters are passed over.
void ReadCommandLine(std::span<char* const> arguments);
