#pragma once

#include <string>

// What the program asks of the player's desktop beside its window. Main thread only.
namespace platform {

// Shows a message and waits until the player has read it. Needs no window and no font of ours.
// Writes to standard error when nothing can be shown, or when VALDRIN_MESSAGES is "stderr".
void ShowMessage(const char* title, const char* text);

// Plain text on the clipboard, in the program's code page.
void SetClipboard(const std::string& text);
std::string GetClipboard(); // empty when there is no text

// Opens a web address or a file with the player's program for it, without waiting for that. False
// when there is none.
[[nodiscard]] bool OpenPage(const std::string& address);

// Starts a program that runs in this folder, without waiting for it. A relative path counts from
// that folder; no shell and no search path have a say. False when it could not be started.
[[nodiscard]] bool StartProgram(const std::string& path, const std::string& folder);

// A setting of the player, from a text file with a line "Name=value" for each: the file that
// VALDRIN_SETTINGS names, or valdrin/settings in the player's configuration folder.
std::string ReadSetting(const std::string& name, const std::string& otherwise);
int ReadSetting(const std::string& name, int otherwise);

} // namespace platform
