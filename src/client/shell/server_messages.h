#pragma once

#include "base/bytes.h"

#include <string>

struct GUIMessage;

// The boxes in which the login server tells or asks the player something.

void HandleNoticePacket(ByteView packet);

// Only a yes is answered.
void HandleQuestionPacket(ByteView packet);
void AnswerQuestionWithYes(const GUIMessage& message);

// News that the player must not miss: a box with an OK button, and a chime.
void Announce(const std::string& text);
