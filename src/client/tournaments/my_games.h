#pragma once

#include "client/tournaments/game_info.h"

// The list of the player's games. It is kept in a file of his, so that the next session can show it
// at once, and the server only sends it when that is out of date. Main thread only.

// In the order of their arrival. The first look in a session reads the file.
const std::vector<GameInfo>& MyGames();

// Asks for what is new. The ratings come with the answer.
void RequestMyGames();

void HandleGameListPart(ByteView packet);
void HandleGameListComplete(ByteView packet);
void HandleGameListChange(ByteView packet);
void HandleRatingsPacket(ByteView packet);

// A file that has not been read stays as it is.
void WriteGamesList();

// At the end of a session: writes the list and forgets it.
void CloseGamesList();
