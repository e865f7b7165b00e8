#pragma once

#include "base/bytes.h"
#include "client/unsent_line.h"

class GameEditorWindow;
struct GUIMessage;

// The deck editors of games, MainWindow->DraftEditors: how they come and go, and their packets. A
// game has one at most. Main thread only.

// Or null.
GameEditorWindow* FindDraftEditor(uint32_t game_id);

// The editor for the next game of a match has no tab while a game of that match is being played.
GameEditorWindow* WhichPendingDeckEditor(uint32_t game_id); // or null

// Opens its tab. Its chat, if it has one, goes on with the line.
void ShowDeckEditor(GameEditorWindow& editor, const UnsentLine& line);

// Closes the game's editor and its dialog boxes. True when there was an editor.
bool SeekAndDestroyDeckEditor(uint32_t game_id);

// A game begins: closes its editor, or else that of its tournament. Gives what the player was
// typing there.
UnsentLine CloseDeckEditorForGame(uint32_t game_id, uint32_t tournament_id);

// The preferences have changed how cards look: shows them anew, also in the editor for decks
// without a game.
void RefreshDeckEditors(const GUIMessage&);

// From the login server
void HandleLimitedCardsPacket(ByteView packet);
void HandleAdjournmentQuestion(ByteView packet);
void HandleCloseDeckEditorPacket(ByteView packet);
void HandleDeckTimeUpPacket(ByteView packet);
void HandleTeamInformationPacket(ByteView packet);
void HandleTeamStatePacket(ByteView packet);
void HandleTeamLandsPacket(ByteView packet);
