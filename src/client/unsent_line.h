#pragma once

#include <string>

// What the player had begun to type in a chat. When a chat closes by itself, the one that takes its
// place goes on with it (GUIUnFramedChatBox::GoOnWith).
struct UnsentLine {
    std::string Text; // empty for nothing
    bool HadKeyboard = false;
};
