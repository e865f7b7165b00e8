#pragma once

#include "base/bytes.h"

struct GUIMessage;

// The boxes in which the login server tells or asks the player something.

void HandleNoticePacket(ByteView packet);

// Only a yes is answered.
void HandleQuestionPacket(ByteView packet);
void AnswerQuestionWithYes(const GUIMessage& message);
