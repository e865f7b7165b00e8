#pragma once

#include <string>

// What the player was typing in a chat. When a chat closes by itself, the one that takes its place
// goes on with it (GUIUnFramedChatBox::GoOnWith).
struct UnsentLine {
    std::string Text;
    bool HasKeyboard = false; // else he was typing elsewhere
    explicit operator bool() const { return !Text.empty() || HasKeyboard; }
};
