#pragma once

#include "base/bytes.h"

struct GUIMessage;

// What the login server says about games that have not begun, and the answers from the boxes that
// this opens, which come to the main window (client/window_messages.h). Main thread only.

// A challenge. Its question is only hidden while the player names a deck, and comes back unless he
// joins.
void HandleChallengePacket(ByteView packet);
void AcceptChallenge(const GUIMessage& answer);
void JoinWithChosenDeck(const GUIMessage& choice);
void ReturnToChallenge(const GUIMessage& closing);
void RejectGame(const GUIMessage& answer);

// The opponent wants to go on with an adjourned game. RejectGame says no.
void HandleResumeQuestionPacket(ByteView packet);
void AcceptResume(const GUIMessage& answer);

// The server has refused a deck. The player brings another one (client/lobby/lobby_games.h).
void HandleDeckNotLegalPacket(ByteView packet);
