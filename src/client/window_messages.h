#pragma once

// The messages between windows of different subjects: who sends them to whom, and what their values
// are. Those of the toolkit stand in gui/toolkit_messages.h.
enum WindowMessage {
    // The server's question to the main window: the player says yes. P1 the question's number.
    MessageServerQuestionYes = 0x400F430A,
};
