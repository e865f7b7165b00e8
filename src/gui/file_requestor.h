#pragma once

#include <functional>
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

    // Gets the file's name, from the running folder on if it lies in there, or nothing when he has
    // cancelled. Isn't called when the window is destroyed, as at the end of a session.
    std::function<void(const std::string& file)> Answer;
};

// Lets the player choose a file, in a window that must be answered first.
void GUIFileRequestor(FileRequest request);

// The answer to the next request, which then shows nothing. For tests.
extern std::optional<std::string> PresetFileAnswer;
