#pragma once

#include "base/bytes.h"

#include <vector>

class GUIObject;
struct GUIMessage;

// The boxes in which the login server tells or asks the player something, and those about the
// line to it.

void HandleNoticePacket(ByteView packet);

// Only a yes is answered.
void HandleQuestionPacket(ByteView packet);
void AnswerQuestionWithYes(const GUIMessage& message);

// There is no server to sign in to, or the session with it is lost.
void ShowNoConnectionNotice();
void ShowDisconnectNotice();

// Those that the server is too busy outlive the windows of the session: the caller gives them a
// new parent.
std::vector<GUIObject*> TakeOutUnreadNotices();
