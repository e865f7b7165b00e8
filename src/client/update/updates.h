#pragma once

class DownloadQueue;
struct GUIMessage;

// What the rest of the client asks of the updates. Main thread only.

// At a log-in: makes the download window, checks the player's files and asks for the pictures that
// are missing. Events are handled meanwhile; false when the session's windows are gone afterwards.
[[nodiscard]] bool BeginUpdates();

// Where to ask for a file. Null while nobody is signed in.
DownloadQueue* SessionDownloads();

// For each pass of the main loop.
void AdvanceDownloads();

// Messages to the outer window.
void ShowDownloadErrors(const GUIMessage& message);
void CloseDownloadErrors(const GUIMessage& message);
