#pragma once

#include <optional>
#include <string>
#include <vector>

// Which files the player sees: "Valdrin Decks (*.dec)" and "*.dec". Several patterns stand with a
// semicolon between them.
struct FileFilter {
    std::string Description, Pattern;
};

struct FileRequest {
    std::string Title;
    std::vector<FileFilter> Filters; // the first one holds until the player takes another
    std::string Folder;              // where he starts, or the running folder if there is none
    bool Save = false;               // a new name will do
};

// Lets the player choose a file, and returns only when he has: its name, from the running folder on
// if it lies in there, or nothing when he has cancelled.
//
// Meanwhile the program draws and the window takes events, but no other window ticks and no packet
// is handled. The window that called may be gone afterwards: keep a GUIRef to it.
std::string GUIFileRequestor(const FileRequest& request);

// The answer to the next request, which then shows nothing. For tests.
extern std::optional<std::string> PresetFileAnswer;
